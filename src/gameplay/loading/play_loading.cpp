/*
 * Runs the loading screen of a run: it starts the song's load and the themes' load side by side,
 * shows their joint progress and lets the player retry or leave. Success of either loader ends in
 * UpdateComplete, which passes once song, themes and the rest are there, and raises OnReady.
 * SetUpField, the step after that, dresses the field and fades the screen out. songLdState tells
 * how the song stands, and isSetUp_ shuts out errors, taps and late results once set-up has begun.
 */
#include "gameplay/loading/play_loading.h"

#include "audio/audio_effect_manager.h"
#include "catalogue/files/pre_download_song_manager.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/abtest_controller.h"
#include "config/framework/game_config_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/scoring/set_up_run.h"
#include "navigation/scene_manager.h"
#include "session/global_service.h"
#include "session/theme_list.h"
#include "ui/effects/fade_group.h"

DESCRIBE(PlayLoading) {
  field("_Cosmetic", &PlayLoading::_Cosmetic);
  field("songShare", &PlayLoading::songShare);
  field("fadeTime", &PlayLoading::fadeTime);
  field("levelLoader", &PlayLoading::levelLoader).Required();
  field("canvasGroup", &PlayLoading::canvasGroup).Required();
  field("_textMessage", &PlayLoading::_textMessage).Required();
  field("_textPercent", &PlayLoading::_textPercent).Required();
  field("_newLoadingSlider", &PlayLoading::_newLoadingSlider);
  field("panelButtons", &PlayLoading::panelButtons).Required();
  method("OnClick_Retry", &PlayLoading::OnClick_Retry);
  method("OnClick_Home", &PlayLoading::OnClick_Home);
}

namespace {

struct LoadingNews {
  Event<> initialized;
  Event<float, std::string, bool> info;
};

bool IsPredownloadTested() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_PREDOWNLOAD_SONG) >= 0;
}

// One that nobody knows gives way to the usual one.
void CheckTheme() {
  const auto& game = Norq::GameConfig::GameConfigManager::Shared();
  const auto& seasonal = game.FeatureConfig->SeasonalUIConfig;
  // While a seasonal look is on, the theme's name is left unchecked.
  if (seasonal.IsEnabled() && seasonal.Config()->EnableSeasonalUI) return;
  std::string& theme = GlobalService::Instance()->actionPhaseThemes;
  if (!ThemeList::HasTheme(theme)) theme = game.GameInfo->DefaultTheme();
}

}  // namespace

Event<>& PlayLoading::OnInitialized() {
  return PerRun<LoadingNews>().initialized;
}
Event<float, std::string, bool>& PlayLoading::OnLoadingInfoUpdated() {
  return PerRun<LoadingNews>().info;
}

void PlayLoading::OnEnabled() {
  levelLoader->OnSongParsed.Add(this, &PlayLoading::LoadSong_OnComplete);
  levelLoader->OnDownloadSongError.Add(this, &PlayLoading::LoadSong_OnError);
  levelLoader->OnUpdateStatus.Add(this, &PlayLoading::LoadSong_UpdateStatus);
  levelLoader->OnDownloadSongProgress.Add(this, &PlayLoading::LoadSong_OnProgress);
  levelLoader->OnMidiParsed.Add(_Cosmetic.Get(), &PlayCosmetics::OnParsedMidiCompleted);
  _Cosmetic->OnError.Add(this, &PlayLoading::UpdateError);
  _Cosmetic->OnProgress.Add(this, &PlayLoading::UpdateProgress);
  _Cosmetic->OnFinish.Add(this, &PlayLoading::UpdateComplete);
  _Cosmetic->OnLoadedSliceAnim.Add(this, &PlayLoading::SetAnimSlice);
}

void PlayLoading::OnDisabled() {
  if (levelLoader) {
    levelLoader->OnSongParsed.Remove(this, &PlayLoading::LoadSong_OnComplete);
    levelLoader->OnDownloadSongError.Remove(this, &PlayLoading::LoadSong_OnError);
    levelLoader->OnUpdateStatus.Remove(this, &PlayLoading::LoadSong_UpdateStatus);
    levelLoader->OnDownloadSongProgress.Remove(this, &PlayLoading::LoadSong_OnProgress);
    if (_Cosmetic) levelLoader->OnMidiParsed.Remove(_Cosmetic.Get(), &PlayCosmetics::OnParsedMidiCompleted);
  }
  if (!_Cosmetic) return;
  _Cosmetic->OnError.Remove(this, &PlayLoading::UpdateError);
  _Cosmetic->OnProgress.Remove(this, &PlayLoading::UpdateProgress);
  _Cosmetic->OnFinish.Remove(this, &PlayLoading::UpdateComplete);
  // Set-up ends with this screen switched off, yet a background that comes later must still reach
  // SetAnimSlice, so this link stays then.
  if (!isSetUp_) _Cosmetic->OnLoadedSliceAnim.Remove(this, &PlayLoading::SetAnimSlice);
}

void PlayLoading::Load(SongRow song) {
  wanted_ = std::move(song);
  _songProgress = 0;
  songRetryLoadCount = 0;
  // LoadSong refuses while the state is Loading, so a fresh Load has to set it back first.
  songLdState = LoadingState::Idle;
  panelButtons->SetActive(false);
  LoadSong();
  CheckTheme();
  _Cosmetic->StartLoadCosmetic();
  OnInitialized()();
}

void PlayLoading::Stop() {
  levelLoader->StopAllRoutines();
  SetEnabled(false);
}

// ---- The song

void PlayLoading::LoadSong() {
  if (songLdState == LoadingState::Loading) return LogWarning("Invalid song loading state!");
  _songProgress = 0;
  songLdState = LoadingState::Loading;
  startLoadingTime = Time().RealTime();
  // No song goes the way of a failed load; UpdateError replaces the empty text with the one under
  // key "122".
  if (!wanted_) return LoadSong_OnError("");
  levelLoader->DownLoadAndCacheSongData(wanted_, songRetryLoadCount);
}

void PlayLoading::LoadSong_OnComplete(const Cantrel::NoteList& notes, const SongRow& song,
                                      const Ref<AudioClip>& sound) {
  if (isSetUp_) return;
  // Moves the notes so that the song's startTime becomes 0: with a start at 30, a note at 35
  // appears at 5. The shared notes themselves are changed.
  if (song->IsHaveStartEndTime()) {
    for (const auto& note : notes) {
      note->timeAppear -= song->startTime;
      note->timeAppearScaleApplied -= song->startTime;
    }
  }
  notesData = notes;
  clip = sound;
  songItem = song;
  // Has to be set before UpdateComplete, which turns back unless the song is Loaded.
  songLdState = LoadingState::Loaded;
  _songProgress = 1;
  UpdateComplete();
  OnSongLoaded(true);
}

void PlayLoading::LoadSong_OnError(const std::string& error) {
  if (isSetUp_) return;
  _songProgress = 0;
  // Comes for the loader's patience message too. That load goes on, and if it succeeds
  // LoadSong_OnComplete replaces Error with Loaded; a retry in between starts the load anew.
  songLdState = LoadingState::Error;
  UpdateError(error);
  OnSongLoaded(false);
}

void PlayLoading::LoadSong_UpdateStatus(bool isProcessing, const std::string& text) {
  // Texts of the other kind come through LoadSong_OnError as well, which shows them with the
  // buttons.
  if (!isProcessing) return;
  _currentMessage = text;
  ShowLoadingInfo(false);
}

void PlayLoading::LoadSong_OnProgress(float progress) {
  _songProgress = progress;
  UpdateProgress();
}

// ---- What the player sees of it

void PlayLoading::ShowLoadingInfo(bool isError) {
  _textMessage->SetPlainText(_currentMessage);
  _textPercent->SetText(isError ? "" : ToText(double(_currentPercent), 0) + "%");
  if (_newLoadingSlider) _newLoadingSlider->SetSilently(_currentPercent / 100);
  OnLoadingInfoUpdated()(_currentPercent, _currentMessage, isError);
}

void PlayLoading::UpdateProgress() {
  // Two weighted shares: with songShare 0.7, the song at 0.5 and the themes at 0.2, that is 0.35 +
  // 0.06 = 0.41, shown as 41. The percentage is rounded to two decimals.
  const float all = songShare * _songProgress + (1 - songShare) * _Cosmetic->_themeProgress;
  // With 100 the cover over the field leaves: that is told once the song can be played.
  _currentPercent = std::min(std::nearbyint(all * 10000) / 100, 99.0f);
  ShowLoadingInfo(false);
}

void PlayLoading::UpdateError(const std::string& error) {
  if (isSetUp_) return;
  _currentMessage = error.empty() ? Localization::Get("122") : error;
  panelButtons->SetActive(true);
  ShowLoadingInfo(true);
}

void PlayLoading::OnClick_Retry() {
  if (isSetUp_) return;
  _currentMessage.clear();
  panelButtons->SetActive(false);
  ShowLoadingInfo(false);
  // A song that is loaded or still loading is kept, so a failed theme costs no second download of
  // it.
  if (songLdState == LoadingState::Error) {
    ++songRetryLoadCount;
    LoadSong();
  }
  _Cosmetic->StartLoadCosmetic();
}

void PlayLoading::OnClick_Home() {
  if (isSetUp_) return;
  panelButtons->SetActive(false);
  OnGoingHome();
  LazyConfigLoader::TellCalmMoment();
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
}

void PlayLoading::SetAnimSlice(PlayBackground& background) {
  sliceAnim = background;
  background.FillView(*GamePlayCore::Instance()->cam);
  if (!background.bInitialized) background.Init();
}

// ---- Setting up, once everything is there

void PlayLoading::UpdateComplete() {
  if (isSetUp_) return;
  // Song and themes finish in either order and both call this; the earlier one turns back here or
  // at the next line, the later one goes through.
  if (songLdState != LoadingState::Loaded) return LogInfo("Failed to load theme 1.");
  if (!_Cosmetic->IsThemesReady()) return LogInfo("Failed to load theme 2.");
  if (!isRestThere()) return;
  // Set before the listeners are told, so a call of UpdateComplete from within them returns at
  // once and the run isn't readied twice.
  isSetUp_ = true;
  if (IsPredownloadTested())
    PreDownloadSongManager::Instance()->UpdateSongState(*songItem, PreDownloadState::DONE);
  _currentPercent = 100;
  _currentMessage = Localization::Get("InitializingGame");
  panelButtons->SetActive(false);
  ShowLoadingInfo(false);
  OnReady();
}

void PlayLoading::SetUpField(const std::function<void(const TileSet&)>& dress) {
  // Themes come first, then their tiles; dress, which may be empty, sees the set before the field
  // takes it, and the run is set up with the templates already in place.
  _Cosmetic->ApplyThemes();
  const TileSet tiles = _Cosmetic->GetTileSet();
  if (dress) dress(tiles);
  TakeTiles(tiles);
  LogInfo("OnFinished_PrepareData");
  SetUpRun(*songItem, notesData, clip);
  if (const auto sounds = AudioEffectManager::Instance()) sounds->ForgetPreviewSong();
  StartRoutine(HideLoading());
}

void PlayLoading::TakeTiles(const TileSet& tiles) {
  // A theme may have no tileLose; the sprite is then left as it is.
  if (tiles.tileLose) GamePlayLoseLogic::Instance()->SetSpriteLose(Instantiate(*tiles.tileLose));
  GamePlayCore::Instance()->SetTileTemplates(tiles.tiles);
}

Routine PlayLoading::HideLoading() {
  canvasGroup->blocksTouches = false;  // the first tap may come at once
  co_await EndOfFrame();
  LogInfo("waitHide");
  FadeGroup(*canvasGroup, 0, fadeTime);
  co_await Seconds(fadeTime);
  // Waits for the fade, which would not be seen on an inactive object.
  object().SetActive(false);
}
