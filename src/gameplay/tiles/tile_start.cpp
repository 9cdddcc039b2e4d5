/*
 * Shows the start tile on a lane, fades it in and turns a tap on it into the start of the game.
 * Whether it can be tapped is kept per run and not per tile, together with the events and the
 * picture. A tap only asks the field to start; the tile is hidden when the field's OnGameStart
 * comes back, and that also raises onStartNormal.
 */
#include "gameplay/tiles/tile_start.h"

#include "core/ui/fitting/orv_helpers.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "gameplay/play_session.h"

DESCRIBE(TileStart) {
  field("UI", &TileStart::UI);
  field("sprite", &TileStart::sprite).Required();
  field("sign", &TileStart::sign);
  method("ShowRandomLane", &TileStart::ShowRandomLane);
  method("ToggleInteractableState", &TileStart::ToggleInteractableState);
}

namespace {

constexpr float kFadeTime = 0.3f;
constexpr const char* kCountSongStart = "CountSongStart";

struct StartTiles {
  Event<int, int> beginCheckpoint, checkpoint;
  Event<> normal;
  bool isVisible = false;  // one is there to be tapped
  Ref<SpriteRenderer> picture;
};
StartTiles& tiles() {
  return PerRun<StartTiles>();
}

}  // namespace

Event<int, int>& TileStart::onBeginStartInCheckpoint() {
  return tiles().beginCheckpoint;
}
Event<int, int>& TileStart::onStartInCheckPoint() {
  return tiles().checkpoint;
}
Event<>& TileStart::onStartNormal() {
  return tiles().normal;
}

const Ref<SpriteRenderer>& TileStart::Picture() {
  return tiles().picture;
}

// A scene that was left before the first tap leaves nothing behind.
void TileStart::OnCreated() {
  // This state outlives the component. Left true by an earlier scene, it would make
  // ToggleInteractableState return at once and the new tile would not fade in.
  tiles().isVisible = false;
  tiles().picture = sprite;
}

void TileStart::OnEnabled() {
  SetAlpha(1);
}

void TileStart::SetAlpha(float alpha) {
  for (const Ref<SpriteRenderer>& part : {sprite, sign}) {
    if (part) part->SetAlpha(alpha);
  }
}

void TileStart::ShowAtLane(int laneIndex) {
  object().SetActive(true);
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  // Removing first keeps it to one subscription when the tile is shown again without having been
  // hidden.
  field->OnGameStart.Remove(this, &TileStart::OnGameStart);
  field->OnGameStart.Add(this, &TileStart::OnGameStart);
  if (sprite) OrvHelpers::SetSize(sprite.Get(), {field->tileSizeX, field->tileSizeY});
  SetLane(laneIndex);
}

void TileStart::ShowRandomLane() {
  LogInfo("ShowRandomLane: " + object().name());
  ShowAtLane(Dice().Range(0, GamePlayCore::MAX_LANE));
}

void TileStart::SetLane(int newLane) {
  lane = newLane;
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  // With the line at y = -2 and a tile 3 high, the tile is placed at y = -3.5.
  object().SetPosition({field->LaneCentre(lane), field->perfectLine->Position().y - field->tileSizeY / 2});
}

void TileStart::Hide() {
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnGameStart.Remove(this, &TileStart::OnGameStart);
  object().SetActive(false);
  onStartNormal()();
}

void TileStart::OnGameStart(int) {
  // Cleared only after Hide, so listeners of onStartNormal still find it true.
  Hide();
  tiles().isVisible = false;
}

void TileStart::ToggleInteractableState(bool state) {
  if (tiles().isVisible) return;
  // Set before the fade begins, so the tile can be tapped while it is still fading in.
  tiles().isVisible = state;
  if (!sprite) return;
  // A fade still running would go on writing its own alpha. The new one starts from wherever that
  // one had got to.
  KillTweens(*this);
  TweenNumber(*this, sprite->colour.a, state ? 1 : 0, kFadeTime, [this](float alpha) { SetAlpha(alpha); });
}

bool TileStart::CheckConditionToStart() const {
  return tiles().isVisible;
}

void TileStart::OnPointerClick(const Touch&) {
  // The order matters: the field is not asked to start while the tile is not ready, and a start it
  // refuses is not counted.
  if (!CheckConditionToStart() || !GamePlayCore::Instance()->StartGame()) return;
  preferences().SetInt(kCountSongStart, preferences().GetInt(kCountSongStart) + 1);
  PlayAfterClickFX();
}

void TileStart::PlayAfterClickFX() {
  TileBase::Haptic();
}
