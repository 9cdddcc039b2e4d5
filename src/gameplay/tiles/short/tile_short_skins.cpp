/*
 * Gives short tiles their various effects for a hit. Each Setup runs the base's first and then
 * brings back what the last hit changed or hid. In DoHitEffect some skins add to the base's
 * dimming, while TileShortCustom and TileShortCustomMeow replace it. The effects stand at
 * EffectPlace, not where the finger was.
 */
#include "gameplay/tiles/short/tile_short_skins.h"

#include "engine/data/describe.h"
#include "gameplay/tiles/moods/lane_flash.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(TileShortCustom) {
  base<TileShort>();
  field("effectObjects", &TileShortCustom::effectObjects);
  field("resizeWithMainSprite", &TileShortCustom::resizeWithMainSprite);
  field("isSetalphaTile", &TileShortCustom::isSetalphaTile);
  field("moodIcons", &TileShortCustom::moodIcons);
}
DESCRIBE(TileShortCustomMeow) {
  base<TileShort>();
  field("FxHitTile", &TileShortCustomMeow::FxHitTile);
  field("spriteEffectOverLay", &TileShortCustomMeow::spriteEffectOverLay);
}
using Orvane::TileShortBoy;
DESCRIBE(TileShortBoy) {
  base<TileShort>();
  field("TapVFX", &TileShortBoy::TapVFX);
}
using Orvane::TileShortCircular;
DESCRIBE(TileShortCircular) {
  base<TileShortBoy>();
  field("dotLine", &TileShortCircular::dotLine).Required();
}
using Orvane::TileShortNGE;
DESCRIBE(TileShortNGE) {
  base<TileShortCircular>();
}
using Orvane::TileShortCapybara;
DESCRIBE(TileShortCapybara) {
  base<TileShort>();
  field("_capyBaraIconDecor", &TileShortCapybara::_capyBaraIconDecor).Required();
}

namespace {
constexpr float kPlayedSkinAlpha = 0.25f;
}

void TileShortCustom::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileShort::Setup(std::move(note), setup);
  for (ObjectEffectTile& effect : effectObjects) effect.Setup(CameraObject());
  for (const Ref<SpriteRenderer>& picture : resizeWithMainSprite) {
    // These pictures get the full size without the padding: for a row of 4 at scale 1 they are 4
    // high, while the main sprite is 3.98 by default.
    if (picture) OrvHelpers::SetSize(picture.Get(), {setup.sizeX, scaleTileY * setup.sizeY});
  }
  if (moodIcons) moodIcons->Show(true);
}

// The base isn't called, so the tile doesn't grow dim by itself. What becomes of it is up to the
// effects and isSetalphaTile.
void TileShortCustom::DoHitEffect(Vec3) {
  if (moodIcons) moodIcons->Show(false);
  for (ObjectEffectTile& effect : effectObjects) effect.Hit(EffectPlace());
  if (!isSetalphaTile || !sprite) return;
  // An effect may have just switched this very sprite off, so this has to come after the loop.
  sprite->SetEnabled(true);
  sprite->SetAlpha(kPlayedSkinAlpha);
}

void TileShortCustomMeow::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileShort::Setup(std::move(note), setup);
  // Under the camera the particles stay in place on the screen while the tile moves on or goes
  // back to be used again.
  if (FxHitTile && CameraObject()) FxHitTile->object().SetParent(CameraObject());
}

void TileShortCustomMeow::OnDestroyed() {
  // Particles that hang under the camera would not go with the tile, so they are destroyed by
  // hand.
  if (FxHitTile) Destroy(FxHitTile->object());
}

void TileShortCustomMeow::SetBoxSize(float sizeX, float sizeY, float offsetY) {
  TileShort::SetBoxSize(sizeX, sizeY, offsetY);
  // The flash is fitted to the width of the tile, not to that of the touch box. The base is called
  // first, before tileSizeX is read.
  if (spriteEffectOverLay) LaneFlash::Prepare(*spriteEffectOverLay, tileSizeX);
}

void TileShortCustomMeow::DoHitEffect(Vec3) {
  if (spriteEffectOverLay) LaneFlash::Flash(*spriteEffectOverLay);
  if (FxHitTile) {
    // The particles are moved before they play, so that they start at the new place.
    FxHitTile->object().SetPosition(EffectPlace());
    FxHitTile->Play();
  }
  Vanish();
}

void TileShortBoy::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileShort::Setup(std::move(note), setup);
  TapVFX.Setup(CameraObject());
}

void TileShortBoy::DoHitEffect(Vec3 worldPosition) {
  TileShort::DoHitEffect(worldPosition);
  // The base has just set the alpha to 0.2, so this must follow it; the other way round the tile
  // would still show faintly.
  Vanish();
  TapVFX.Hit(EffectPlace());
}

void TileShortCircular::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileShortBoy::Setup(std::move(note), setup);
  // The last hit switched the line off, so each new use switches it on again.
  dotLine->SetActive(true);
}

void TileShortCircular::DoHitEffect(Vec3 worldPosition) {
  TileShortBoy::DoHitEffect(worldPosition);
  dotLine->SetActive(false);
}

void TileShortCapybara::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileShort::Setup(std::move(note), setup);
  _capyBaraIconDecor->SetAlpha(1);
}

void TileShortCapybara::DoHitEffect(Vec3 worldPosition) {
  TileShort::DoHitEffect(worldPosition);
  // The same alpha as TileShort gives a played tile, so that icon and tile look equally dim.
  _capyBaraIconDecor->SetAlpha(0.2f);
}
