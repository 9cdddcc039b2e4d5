/*
 * Gives a tile of one row its size, place, hit and looks, as a base for other short tiles. Setup
 * undoes what an earlier use left behind, then sizes and places the tile. Hit leaves it to
 * TileBase whether a hit counts, and only then shows the effect for its grade and completes it.
 * The height kept by SetSize and SetHeight decides the upper edge, the touchable range and the
 * size reported to others.
 */
#include "gameplay/tiles/short/tile_short.h"

#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "ui/fitting/orv_helpers.h"

using Norq::GameConfig::GameConfigManager;

DESCRIBE(TileShort) {
  base<TileBase>();
  field("avtRer", &TileShort::avtRer);
  field("objTileLine", &TileShort::objTileLine);
  field("greatAnim", &TileShort::greatAnim);
  field("perfectAnim", &TileShort::perfectAnim);
  field("scaleTileY", &TileShort::scaleTileY);
  field("paddingTile", &TileShort::paddingTile);
  field("isUsePadding", &TileShort::isUsePadding);
}

namespace {
constexpr float kPlayedAlpha = 0.2f;
}

void TileShort::OnCreated() {
  TileBase::OnCreated();
  // The sprite stays hidden until Setup has given it a size and a place.
  if (sprite) sprite->SetEnabled(false);
}

void TileShort::SetSize(float sizeX, float sizeY) {
  TileBase::SetSize(sizeX, sizeY);
  if (sprite) {
    OrvHelpers::SetSize(sprite.Get(), {sizeX, scaleTileY * sizeY});
    if (isUsePadding) sprite->object().SetLocalScale(sprite->object().LocalScale() * paddingTile);
  }
  if (feverSprite) OrvHelpers::SetSize(feverSprite.Get(), {sizeX, scaleTileY * sizeY});
  if (centerEffectWhenHit)
    centerEffectWhenHit->object().SetPosition(object().Position() + Vec3(0, sizeY / 2));
  // This has to match the sprite as drawn: a row of 4 with the default scale and padding is 3.98
  // high.
  height_ = scaleTileY * sizeY * (isUsePadding ? paddingTile.y : 1);
}

// Takes the height as it is, without scale or padding. The upper edge and the touchable range
// follow it.
void TileShort::SetHeight(float height) {
  if (sprite) OrvHelpers::SetSizeY(sprite.Get(), height);
  height_ = height;
}

void TileShort::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileBase::Setup(std::move(note), setup);
  // The size comes first and the place second, because the upper edge, used for endHitEffect
  // below, depends on both.
  SetSize(setup.sizeX, setup.sizeY);
  PlaceAtStart();
  if (sprite) {
    // A tween still running from the last use would go on changing the look that is set here.
    KillTweens(*sprite);
    sprite->SetAlpha(1);
    ShowUnlessFever(*sprite);
  }
  if (avtRer) avtRer->object().SetActive(false);
  if (objTileLine) objTileLine->SetActive(true);
  if (endHitEffect) endHitEffect->SetPosition({endHitEffect->Position().x, GetYTop()});
  perfectAnim.Setup(CameraObject());
  greatAnim.Setup(CameraObject());
}

void TileShort::Hit(Vec3 worldPosition) {
  if (isHit) return;
  TileBase::Hit(worldPosition);
  // TileBase may turn the hit down, and isHit tells whether it did. With the check above, a tile
  // completes its hit only once per use.
  if (!isHit) return;
  OnTap();
  OnHitCompleted();
}

Vec3 TileShort::EffectPlace() const {
  return object().Position() + Vec3(0, tileSizeX / 2);
}

void TileShort::OnTap() {
  // The tile's own effects are left out while the DefaultTextEffect feature is on, and without a
  // field there is no one to judge the hit.
  if (!Field() || GameConfigManager::Shared().FeatureConfig->DefaultTextEffect.IsEnabled()) return;
  const HitPrecision grade = Field()->Judge(*this);
  // Other grades show nothing here.
  if (grade == HitPrecision::PERFECT) perfectAnim.Hit(EffectPlace());
  if (grade == HitPrecision::GREAT) greatAnim.Hit(EffectPlace());
}

void TileShort::DoHitEffect(Vec3 worldPosition) {
  TileBase::DoHitEffect(worldPosition);
  if (feverSprite) feverSprite->SetAlpha(kPlayedAlpha);
  if (sprite) sprite->SetAlpha(kPlayedAlpha);
}

void TileShort::Vanish() {
  for (const Ref<SpriteRenderer>& look : {sprite, feverSprite}) {
    if (look) look->SetAlpha(0);
  }
}

bool TileShort::IsYInsideTouchableRange(Vec3 point) const {
  // Both edges belong to the range. Only the height is tested, not the lane.
  return Bottom() <= point.y && point.y <= GetYTop();
}

void TileShort::LoseEffect() {
  if (sprite) Blink(*sprite);
}

Vec2 TileShort::GetSizeRender() const {
  // The width gets its padding here, while height_ already includes it.
  return {tileSizeX * (isUsePadding ? paddingTile.x : 1), height_};
}

void TileShort::OnFeverModeActivate(Message& message) {
  TileBase::OnFeverModeActivate(message);
  if (HasFeverLook() && sprite) ShowUnlessFever(*sprite);
}
