#pragma once

#include "gameplay/tiles/short/object_effect_tile.h"
#include "gameplay/tiles/tile_base.h"

// One tile high, tapped once.
class TileShort : public TileBase {
  DESCRIBED;

 public:
  Ref<SpriteRenderer> avtRer;  // a friend's picture, for their markers
  Ref<SceneObject> objTileLine;
  ObjectEffectTile greatAnim, perfectAnim;

  TileKind Kind() const override { return TileKind::Short; }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void SetSize(float sizeX, float sizeY) override;
  void Hit(Vec3 worldPosition) override;
  void DoHitEffect(Vec3 worldPosition) override;
  bool IsTotallyOutOfScreen(float bottomY) const override { return GetYTop() < bottomY; }
  bool IsTouchableAreaOutOfScreen(float bottomY) const override { return GetYTop() < bottomY; }
  bool IsYInsideTouchableRange(Vec3 point) const override;
  float GetYTop() const override { return Bottom() + height_; }
  void LoseEffect() override;
  Vec2 GetSizeRender() const override;
  float GetCompletePercent() const override { return isHit ? 1 : 0; }
  void OnFeverModeActivate(Message& message) override;
  Look GetLook() const override { return {sprite.Get()}; }
  void OnCreated() override;

 protected:
  void OnTap();
  void SetHeight(float height);
  void Vanish();  // in a fever, too
  // Where hit effects stand: half a lane's width above the lower edge.
  Vec3 EffectPlace() const;

  float scaleTileY = 1;
  Vec2 paddingTile{0.9896544f, 0.995f};  // leaves a thin gap between tiles
  bool isUsePadding = true;

 private:
  float height_ = 0;  // as drawn
};
