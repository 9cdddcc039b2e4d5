#pragma once

#include "engine/draw/text_renderer.h"
#include "gameplay/tiles/short/tile_short.h"

// Two lanes wide, and tapped as often as it says.
class BigTile : public TileShort {
  DESCRIBED;

 public:
  TileKind Kind() const override { return TileKind::Big; }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void OnHit(const Touch& touch) override;
  void Hit(Vec3 worldPosition) override;
  void DoHitEffect(Vec3 worldPosition) override;

 private:
  void ShowTaps();

  Ref<SpriteRenderer> fillSprite;
  Ref<ParticleSystem> particle;
  Ref<TextRenderer> textTapCount;  // the taps that are left
  int tapTime = 0;                 // so far
};
