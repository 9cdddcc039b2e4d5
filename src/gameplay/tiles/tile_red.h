#pragma once

#include "gameplay/tiles/short/tile_short.h"

// A red tile needn't be played, and breaks when it is touched. A fever hides it.
class TileShortRed : public TileShort {
  DESCRIBED;

 public:
  TileKind Kind() const override { return TileKind::ShortRed; }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void Hit(Vec3 worldPosition) override;
  void DoHitEffect(Vec3 worldPosition) override;
  void ShieldHit(Vec3 worldPos) override;
  bool IsTouchableAreaOutOfScreen(float) const override { return false; }
  bool IsYInsideTouchableRange(Vec3 point) const override {
    return !isFeverMode && TileShort::IsYInsideTouchableRange(point);
  }
  void OnFeverModeActivate(Message& message) override;
  void OnCreated() override;

 private:
  void SetCorrectState();

  Ref<SceneObject> particle;
  bool isFeverMode = false;
};

// One as long as its note.
class TileLongRed : public TileShortRed {
  DESCRIBED;

 public:
  TileKind Kind() const override { return TileKind::LongRed; }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void SetBoxSize(float sizeX, float sizeY, float offsetY) override;
  void SetNewLength(float length) override;
};
