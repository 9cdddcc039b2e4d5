#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/particles.h"
#include "gameplay/tiles/tile_base.h"

// After a continue, marks the tiles with which the song goes on: the lowest row, or the slide that is held.
class EffectTouchStart : public Component {
  DESCRIBED;

 public:
  void ShowEffectTouch(bool play);
  void ShowEffectTouchOnContinue();
  void ShowOn(const TileBase& tile);
  void Stop();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void GetTileLowest();
  void Play(size_t count);
  void SetPos(const std::vector<Vec2>& places, bool world);
  void GameEndClickWrong(TileBase& tile, Vec3 place);
  void GameEndTileGoOutOfScreen(TileBase&) { GetTileLowest(); }
  void OnTileHit_PointerDown(TileBase&, Vec3) { Stop(); }
  void GameStarted(int) { Stop(); }
  void OnGameContinue();
  void ShowVideoRewardSuccess(Message&) { ShowEffectTouch(true); }

  std::vector<Ref<ParticleSystem>>
      listEffectTouch;                      // under a parent that stands where that of the tiles does
  std::vector<Ref<TileBase>> listTileLose;  // the lowest row
  std::vector<Vec2> listPos;                // where each is to be touched
};
