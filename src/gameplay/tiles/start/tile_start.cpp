/*
 * Runs the tile whose tap starts a song, or unlocks a theme while it serves as the shop's button.
 * Start tiles share one state per run, which names the tile that can be tapped and the picture in
 * use. ShowAtLane places a tile and listens for the game's start, and ToggleInteractableState then
 * claims the shared place and fades the tile in. A tap asks the field to start; when the field
 * reports the start, OnGameStart hides the tile and gives the place free.
 */
#include "gameplay/tiles/start/tile_start.h"

#include "analytics/analytics_helper.h"
#include "analytics/fps_tracker.h"
#include "analytics/song_starts.h"
#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "gameplay/extras/word_hunt_letters.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/set_up_run.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/learning.h"
#include "session/run_news.h"
#include "ui/buttons.h"
#include "ui/fitting/orv_helpers.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(TileStart) {
  field("sprite", &TileStart::sprite).Required();
  field("sign", &TileStart::sign);
  field("UI", &TileStart::UI);
  field("textStart", &TileStart::textStart);
  field("stateTypeSelectionTheme", &TileStart::stateTypeSelectionTheme);
  field("snowObj", &TileStart::snowObj);
  field("SprStart", &TileStart::SprStart);
  field("bottomDot", &TileStart::bottomDot);
  method("ShowRandomLane", &TileStart::ShowRandomLane);
  method("ToggleInteractableState", &TileStart::ToggleInteractableState);
}

namespace {

constexpr float kFadeTime = 0.3f;

struct StartTiles {
  Event<int, int> beginCheckpoint, checkpoint;
  Ref<SpriteRenderer> picture;
  Ref<TileStart> visible;  // the one that can be tapped
};
StartTiles& tiles() {
  return PerRun<StartTiles>();
}

// How far a new player has come.
void TellLesson() {
  // A new player sends the tap event, and also the two song start events unless learning runs in
  // phases. With phases, phases_start is sent instead, for players who are no longer new as well.
  if (PlayerDataService::Instance()->isTutorialDone()) return;
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  const bool hasPhases = IsLearningInPhases();
  if (IsNewUser()) {
    events.LogNormalAnalytic("FN Tutorial_tap_successfully");
    if (!hasPhases) {
      events.LogNormalAnalytic("FN Song Start Tutorial", "From", "Origin");
      events.LogNormalAnalytic("FN Song Start All", "From", "Tutorial");
    }
  }
  if (hasPhases) events.LogNormalAnalytic("phases_start");
}

}  // namespace

Event<int, int>& TileStart::onBeginStartInCheckpoint() {
  return tiles().beginCheckpoint;
}
Event<int, int>& TileStart::onStartInCheckPoint() {
  return tiles().checkpoint;
}
Event<>& TileStart::onStartNormal() {
  return runNews().startsFromTile;
}

Ref<SpriteRenderer>& TileStart::Picture() {
  return tiles().picture;
}

void TileStart::SetAlpha(float alpha) {
  for (const Ref<SpriteRenderer>& part : {sprite, sign}) {
    if (part) part->SetAlpha(alpha);
  }
  if (textStart) OrvHelpers::SetAlpha(textStart->style, alpha);
}

void TileStart::OnCreated() {
  tiles().picture = sprite;
  object().GetOrAdd<SpriteButton>();
}

void TileStart::OnEnabled() {
  // A tile that was faded out before it was switched off would otherwise come back unseen.
  SetAlpha(1);
  MessageBus::Hear(MessageBusType::SyncLineChanged, this, &TileStart::OnSyncLineChanged);
  if (ConfigABThemeSelection::RunSelectionThemeV2())
    MessageBus::Hear(MessageBusType::UnlockSelectionThemeV2, this, &TileStart::UnlockSelectionThemeV2);
  if (snowObj) snowObj->SetActive(ConfigManager::Instance()->configsFrb->showXmasHat2);
  if (!textStart && UI) textStart = UI->GetInChildren<TextRenderer>(true);
  SwitchStateTile(bIsTileForPreviewUnlock);
}

void TileStart::OnDisabled() {
  if (SprStart) KillTweens(*SprStart);
}

void TileStart::OnFirstFrame() {
  SpriteRenderer* const picture = UI ? UI->GetInChildren<SpriteRenderer>(true) : nullptr;
  if (!picture || !ConfigManager::Instance()->configsFrb->IconPlayAdsWithoutAdsLabel) return;
  const Ref<Sprite> icon = LoadResource<Sprite>("new_ad_icon");
  // Without the icon the badge keeps the picture it had.
  if (!icon) return LogWarning("Failed to load sprite with file name new_ad_icon in Resources directory");
  picture->sprite = icon;
}

void TileStart::SwitchStateTile(bool isAdsState) {
  if (_idleFx) _idleFx->object().SetActive(!isAdsState);  // its sign gives way to the badge
  // Played only after its object is switched on, and only while some start tile can be tapped.
  if (!isAdsState && tiles().visible && _idleFx) _idleFx->Play();
  if (adsGo) adsGo->SetActive(isAdsState);
}

void TileStart::InitIdleFx(StartTileIdle& idle) {
  constexpr Vec3 kPlace{0, 2.5f};
  // The idle look takes the place of the plain label and the dot, so both are hidden.
  if (textStart) textStart->object().SetActive(false);
  if (bottomDot) bottomDot->SetActive(false);
  _idleFx = idle;
  // The parent is set first, because the place below is meant relative to this tile.
  idle.object().SetParent(&object());
  idle.object().SetActive(true);
  idle.object().SetLocalPosition(kPlace);
}

// ---- Its place

void TileStart::ShowAtLane(int laneIndex) {
  object().SetActive(true);
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  // Removed before it is added, so that showing a tile twice leaves one listener. With two, a
  // single start would hide the tile and raise onStartNormal twice.
  field->OnGameStart.Remove(this, &TileStart::OnGameStart);
  field->OnGameStart.Add(this, &TileStart::OnGameStart);
  if (sprite) OrvHelpers::SetSize(sprite.Get(), {field->tileSizeX, field->tileSizeY});
  SetLane(laneIndex);
}

void TileStart::ShowRandomLane() {
  LogInfo("ShowRandomLane: " + object().name());
  ShowAtLane(Dice().Range(0, GamePlayCore::MAX_LANE));
}

Vec3 TileStart::PlaceOnLine(int lane) {
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  // Half a tile below the line: with the line at 1 and a tile 4 high, y is -1.
  return {field->LaneCentre(lane), field->perfectLine->Position().y - field->tileSizeY / 2};
}

void TileStart::SetLane(int newLane) {
  // Remembered because SyncLineChanged places the tile anew in the same lane, and TakeOver passes
  // the lane on.
  lane = newLane;
  object().SetPosition(PlaceOnLine(lane));
}

void TileStart::Hide() {
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnGameStart.Remove(this, &TileStart::OnGameStart);
  object().SetActive(false);
  // Raised by each call of Hide, also by one that doesn't come from the game's start.
  onStartNormal()();
}

// ---- The tap

void TileStart::OnGameStart(int) {
  Hide();
  // Until this is cleared, ToggleInteractableState returns at once and no start tile can be
  // claimed for the next game.
  tiles().visible = nullptr;
}

void TileStart::ToggleInteractableState(bool state) {
  if (tiles().visible) return;
  if (state) tiles().visible = this;
  if (!sprite) return;
  // An older fade is stopped so that two don't set the alpha in turns. The new one begins at the
  // present alpha: a tile caught at 0.4 goes on from there.
  KillTweens(*this);
  TweenNumber(*this, sprite->colour.a, state ? 1 : 0, kFadeTime, [this](float alpha) { SetAlpha(alpha); });
}

bool TileStart::CheckConditionToStart() const {
  return tiles().visible && !GlobalService::Instance()->isSkipCheckPointOnboarding;
}

void TileStart::OnPointerClick(const Touch&) {
  // As the shop's button the tile never reaches the start of a song, even if no callback is set.
  if (bIsTileForPreviewUnlock) {
    if (OnTapUnlockTheme) OnTapUnlockTheme();
    return;
  }
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  // StartGame comes last in the test because it acts. If it refuses, nothing below is logged or
  // counted.
  if (!CheckConditionToStart() || !field->StartGame()) return;

  TellLesson();
  TellFirstStart();
  LogEventSongPlayed(true);
  CountPreference("CountSongStart");
  preferences().Save();
  if (WordHuntLetters::isWordHuntGame()) CountPreference("WordHunt_SongStartCount");
  FPSTracker::EnableTracker("Action Phase");
  PlayAfterClickFX();
}

void TileStart::LogEventSongPlayed(bool isNormal) {
  AnalyticsHelper::Instance().LogSongTapStart(GlobalService::Instance()->CurrentSongPlay(), "normal");
  // The tap is logged for both kinds of start, song_start_first only for one from the beginning.
  if (isNormal) GamePlayCore::Instance()->TellStart("song_start_first");
}

void TileStart::PlayAfterClickFX() {
  TileBase::Haptic();
  AudioEffectManager::Instance()->PlayStartBtnSound();
}

void TileStart::TakeOver(const TileStart& before) {
  // The right to be tapped passes on only if `before` held it. `before` itself is neither hidden
  // nor taken off the field's event here.
  if (tiles().visible == &before) tiles().visible = this;
  tiles().picture = sprite;
  ShowAtLane(before.lane);
}

// ---- Themes

void TileStart::SetTextColor(Colour colour) {
  if (textStart) textStart->style.colour = colour;
}

void TileStart::UpdateUIThemeSelectionV2() {
  if (!stateTypeSelectionTheme || !ConfigABThemeSelection::RunSelectionThemeV2()) return;
  // A rewarded theme keeps the state it has; any other type goes to state 0.
  if (selectionThemeV2Data.type != TypeSelectionThemeV2Data::REWARDED) stateTypeSelectionTheme->SetState(0);
}

void TileStart::UnlockSelectionThemeV2(Message& message) {
  const std::string* const name = message.data.As<std::string>();
  // The message reaches each start tile that listens, so the name picks the right one. Case
  // doesn't count: "Dawn" matches "dawn". Data that isn't a string, or an empty name, is ignored.
  if (name && !name->empty() && ToLower(*name) == ToLower(selectionThemeV2Data.name))
    UpdateUIThemeSelectionV2();
}

void TileStart::InitForUnlockTheme(std::function<void()> onClick, const SceneObject& adsBadge) {
  constexpr Vec3 kBadgePlace{0, 2.4f};
  OnTapUnlockTheme = std::move(onClick);
  bIsTileForPreviewUnlock = true;
  // The badge is copied once. A later call replaces the callback but keeps the first copy,
  // whatever badge it is given.
  if (!adsGo) {
    adsGo = Instantiate(adsBadge, &object());
    adsGo->SetLocalPosition(kBadgePlace);
    adsGo->SetLocalScale(1);
  }
  SwitchStateTile(true);
}

void TileStart::HideAdsStateUnlock() {
  // From here on a tap starts the song again. The badge is only hidden, ready for another
  // InitForUnlockTheme.
  bIsTileForPreviewUnlock = false;
  SwitchStateTile(false);
}
