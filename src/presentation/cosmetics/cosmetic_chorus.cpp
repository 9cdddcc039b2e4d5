/*
 * Shows a theme's chorus effect while the song is in its chorus mood, and overrides the tiles in
 * those stretches. Applying a theme asks for an effect by id; it is taken from those already
 * loaded, or a loader is started whose end calls LoadChorus again if that id is still wanted. A
 * failed id is mapped to the default effect, so InitChorus has to run before the first request.
 * `_status` follows the mood even while no effect is there, so one that arrives late starts in the
 * right state.
 */
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "gameplay/field/game_play_core.h"
#include "presentation/cosmetics/cosmetic_controller.h"

// The chorus of a song: what its theme shows then, and the tiles that come with it.

using Orvane::ChorusVFX;

namespace {
// The same number is compared with the mood messages and used to find the tile ranges, so effect
// and tiles agree.
constexpr int kChorusMood = 4;
}

void CosmeticController::InitChorus() {
  // Without a default in the scene nothing is entered here, and a failed load then has no
  // substitute.
  if (!_chorusDefault) return;
  _chorusDefault->object().SetActive(false);
  _chorusLoaded[ChorusVFXId::Default] = _chorusDefault;
}

void CosmeticController::OnEnabled() {
  MessageBus::Hear(MessageBusType::MoodChange, this, &CosmeticController::OnMoodChange);
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnGameStart.Add(this, &CosmeticController::SetUpTile);
}
void CosmeticController::OnDisabled() {
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnGameStart.Remove(this, &CosmeticController::SetUpTile);
}

void CosmeticController::OnMoodChange(Message& message) {
  if (const int* const mood = message.data.As<int>()) ChorusProgress(*mood);
}

void CosmeticController::ChorusProgress(int mood) {
  const bool isChorus = mood == kChorusMood;
  // The new state is stored even without an effect, and the object is touched just on a change.
  // Moods 2, 4, 4, 1 switch it on at the first 4 and off at 1.
  if (std::exchange(_status, isChorus) != isChorus && _currentChorus)
    _currentChorus->object().SetActive(isChorus);
}

void CosmeticController::LoadChorus(const ThemeController* themeController) {
  ClearCurrentChorus();
  // An effect still loading for the theme before is then kept when it lands, but not shown.
  chorusWanted_.reset();
  if (themeController && themeController->IsFullBackground()) LoadChorus(themeController->chorusId);
}

void CosmeticController::LoadChorus(ChorusVFXId chorusId) {
  ClearCurrentChorus();
  if (!ConfigManager::Instance()->configsFrb->enable_chorus_moodchange) return;
  chorusWanted_ = chorusId;
  for (const auto& [id, chorus] : _chorusLoaded) chorus->object().SetActive(false);
  if (chorusId == ChorusVFXId::None) return;

  if (const auto loaded = _chorusLoaded.find(chorusId); loaded != _chorusLoaded.end()) {
    _currentChorus = loaded->second;
    if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
      _currentChorus->SetPerfectLineRoot(field->perfectLine.Get());
    // The chorus may already be running when the effect arrives, so it can't simply start hidden.
    _currentChorus->object().SetActive(_status);
    return;
  }
  // Entries stay after their load has ended, so each id is loaded at most once. A repeated request
  // needs nothing more, as `chorusWanted_` is already set.
  const auto [loader, isNew] = chorusLoaders_.try_emplace(chorusId);
  if (!isNew) return;  // it is on its way
  const std::string_view name = EnumName(chorusId);
  loader->second.OnError([this, chorusId](const std::string& error) { OnLoadChorusError(chorusId, error); })
      .OnLoaded([this, chorusId](const Ref<Template>& loaded) { OnLoadChorusComplete(chorusId, loaded); })
      .StartLoad(name.empty() ? std::to_string(int(chorusId)) : ToLower(name));
}

// Its place is taken by the default one, for the rest of the play.
void CosmeticController::OnLoadChorusError(ChorusVFXId chorusId, const std::string& error) {
  const std::string_view name = EnumName(chorusId);
  LogWarning("Chorus " + (name.empty() ? std::to_string(int(chorusId)) : std::string(name)) +
             " load error : " + error + " => using default");
  if (!_chorusDefault) return;
  // Later requests for this id now find the default in the map and start no load.
  _chorusLoaded[chorusId] = _chorusDefault;
  if (chorusWanted_ == chorusId) LoadChorus(ChorusVFXId::Default);
}

void CosmeticController::OnLoadChorusComplete(ChorusVFXId chorusId, const Ref<Template>& loaded) {
  if (!loaded || !loaded->root().Get<ChorusVFX>())
    return OnLoadChorusError(chorusId, "no chorus component founded");
  ChorusVFX& chorus = *Show(loaded).Get<ChorusVFX>();
  // Hidden first; LoadChorus turns it on if it is still wanted and the chorus is running.
  chorus.object().SetActive(false);
  _chorusLoaded[chorusId] = chorus;
  if (chorusWanted_ == chorusId) LoadChorus(chorusId);
}

void CosmeticController::ClearCurrentChorus() {
  if (_currentChorus) _currentChorus->object().SetActive(false);
  _currentChorus = nullptr;
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (tileOverrideAdded && field && field->TileProvider_)
    field->TileProvider_->RemoveOverride(tileOverrideAdded);
  tileOverrideAdded.reset();
}

// With each round: until the song begins, another theme throws all tiles away.
void CosmeticController::SetUpTile(int) {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!_currentChorus || !_dataTheme || !_dataTheme->usingChorusTile || !field) return;
  std::vector<TileOverridedData::Range> ranges = field->FindMoodRange(kChorusMood);
  if (ranges.empty()) return;
  // The override from an earlier round just gets the new ranges; adding another would leave two in
  // the provider.
  if (tileOverrideAdded) return tileOverrideAdded->SetRanges(std::move(ranges));
  tileOverrideAdded = std::make_shared<TileOverridedData>(std::move(ranges), _currentChorus->GetTiles());
  field->TileProvider_->AddTileOverride(tileOverrideAdded);
}
