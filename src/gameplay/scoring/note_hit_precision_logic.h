#pragma once

#include "gameplay/field/game_play_core.h"

// Judges every touch by how far the tile's middle is from the line, counts the grades and the streak, and
// tells whoever listens.
class NoteHitPrecisionLogic : public Component {
 public:
  static Event<const OnTileHit_PointerDownArgs&>& OnTileHit_PointerDown();
  static Event<TileBase&, Vec3, float>& OnTileHit_PointerUp();  // and how far it was played
  static Event<TileBase&, Vec3, HitPrecision>& OnShieldHit_FakeScore();

  Ref<GamePlayCore> field;

  void OnEnabled() override;
  void OnDisabled() override;

  void OnHit_Begin(TileBase& tile, Vec3 place);
  void OnHit_End(TileBase& tile, Vec3 place);
  void OnShieldHit_Fake(TileBase& tile, Vec3 place);
  void OnMiss();
  void OnStart(int loop) {
    if (loop == 0) OnMiss();  // a lesson before the song counts for nothing
  }
  void PerfectStreak(HitPrecision grade);
  static bool CheckIsPassStreak(HitPrecision grade) {
    return grade == HitPrecision::PERFECT || grade == HitPrecision::GREAT;
  }

 private:
  HitPrecision hitBefore = HitPrecision::NONE;
};
