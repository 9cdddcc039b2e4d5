/*
 * Gives the start tile other looks and puts a theme offer on the same line. The skins let the
 * class they derive from act first and then change what it left, so the order of those calls
 * matters. The theme tile takes its size from the field and its place from its lane, and passes a
 * tap to one callback.
 */
#include "gameplay/tiles/start/tile_start_skins.h"

#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "ui/buttons.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(TileStartCustom) {
  base<TileStart>();
  field("_startIdleFxLocalPosition", &TileStartCustom::_startIdleFxLocalPosition);
}
DESCRIBE(TileStartCustomMeow) {
  base<TileStartCustom>();
}
DESCRIBE(TileUnlockTheme) {
  field("sprite", &TileUnlockTheme::sprite).Required();
}

void TileStartCustom::InitIdleFx(StartTileIdle& idle) {
  TileStart::InitIdleFx(idle);
  idle.object().SetLocalPosition(_startIdleFxLocalPosition);
  if (!SprStart) return;
  // Only the object is hidden; its sprite is still read below, so the idle effect shows the label
  // in its place.
  SprStart->SetActive(false);
  if (const auto* const label = SprStart->Get<SpriteRenderer>()) idle.SetStartTextSprite(label->sprite);
}

void TileStartCustomMeow::HideText() {
  if (textStart) textStart->object().SetActive(false);
}
void TileStartCustomMeow::OnEnabled() {
  TileStartCustom::OnEnabled();
  HideText();
}
void TileStartCustomMeow::HideAdsStateUnlock() {
  TileStartCustom::HideAdsStateUnlock();
  HideText();
}

void TileUnlockTheme::OnCreated() {
  object().GetOrAdd<SpriteButton>();
}

void TileUnlockTheme::OnEnabled() {
  if (sprite) sprite->SetAlpha(1);
}

void TileUnlockTheme::SetLane(int newLane) {
  lane = newLane;
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  OrvHelpers::SetSize(sprite.Get(), {field->tileSizeX, field->tileSizeY});
  object().SetPosition(TileStart::PlaceOnLine(lane));
}

void TileUnlockTheme::OnPointerClick(const Touch&) {
  // Calling an empty std::function throws, so a tile without a receiver ignores the tap.
  if (OnTapUnlockTheme) OnTapUnlockTheme();
}
