#include "ads/ad_helper.h"
#include "ads/ads_helper_v2.h"
#include "analytics/analytics_helper.h"
#include "analytics/song_starts.h"
#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "catalogue/files/pre_download_song_manager.h"
#include "catalogue/lazy_config_loader.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/input/touch.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "gameplay/perfect_area/perfect_area_popups.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/scoring/set_up_run.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "gameplay/tiles/start/tile_start.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/play_rules.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/own_best.h"
#include "session/run_news.h"
#include "session/theme_list.h"

using Orvane::Utils::AnalyticsHelper;

// From the opening of the screen until the song can be started.

DESCRIBE(GamePlaySceneController) {
  using Scene = GamePlaySceneController;
  base<SSController>();
  field("coreGamePlay", &Scene::coreGamePlay).Required();
  field("_Cosmetic", &Scene::_Cosmetic).Required();
  field("sliceAnim", &Scene::sliceAnim);
  field("levelLoader", &Scene::levelLoader).Required();
  field("canvasGroup", &Scene::canvasGroup).Required();
  field("_textMessage", &Scene::_textMessage).Required();
  field("_textPercent", &Scene::_textPercent).Required();
  field("_newLoadingSlider", &Scene::_newLoadingSlider);
  field("panelButtons", &Scene::panelButtons).Required();
  field("backButton", &Scene::backButton).Required();
  field("uiEndLessModePopup", &Scene::uiEndLessModePopup).Required();
  field("startPresentation", &Scene::startPresentation);
  field("lesson", &Scene::lesson);
  field("musicTut", &Scene::musicTut);
  field("trialCtrl", &Scene::trialCtrl);
  field("themeShop", &Scene::themeShop);
  field("tutImprov", &Scene::tutImprov);
  field("reviveParent", &Scene::reviveParent).Required();
  field("reviveTile", &Scene::reviveTile).Required();
  field("freeReviveTile", &Scene::freeReviveTile).Required();
  field("heartGroup", &Scene::heartGroup).Required();
  field("extraRevivePackageManager", &Scene::extraRevivePackageManager).Required();
  field("nextRankCanvas", &Scene::nextRankCanvas).Required();
  field("textNextScore", &Scene::textNextScore).Required();
  field("_tileSets", &Scene::_tileSets);
  field("tileSetButton", &Scene::tileSetButton);
  field("panelSelectTileSet", &Scene::panelSelectTileSet);
  field("contentSelection", &Scene::contentSelection);
  field("tileSetItem", &Scene::tileSetItem);
  field("panelSelectTileScrollRect", &Scene::panelSelectTileScrollRect);
  method("OnClick_Retry", &Scene::OnClick_Retry);
  method("OnClick_Home", &Scene::OnClick_Home);
  method("OnKeyBack", &Scene::OnKeyBack);
  method("HandleRestartGame", &Scene::HandleRestartGame);
  method("ShowTileSetSelection", &Scene::ShowTileSetSelection);
}

namespace {

struct SceneNews {
  Event<> initialized;
  Event<float, std::string, bool> loadingInfo;
};

bool IsPredownloadTested() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_PREDOWNLOAD_SONG) >= 0;
}

}  // namespace

Event<>& GamePlaySceneController::OnInitialized() {
  return PerRun<SceneNews>().initialized;
}
Event<float, std::string, bool>& GamePlaySceneController::OnLoadingInfoUpdated() {
  return PerRun<SceneNews>().loadingInfo;
}

// ---- Opening

void GamePlaySceneController::OnEnabled() {
  Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::gameplay);
  SSController::OnEnabled();
  UnRegisterEvents();
  RegisterEvents();
  GlobalService::Instance()->isGamePlay = true;
  if (ConfigManager::Instance()->configs->USING_CODE_ONOFF_MULTI_TOUCH) SetMultiTouch(true);
}

void GamePlaySceneController::RegisterEvents() {
  coreGamePlay->OnGameStart.Add(this, &GamePlaySceneController::OnGameStarted);
  coreGamePlay->OnAudioResume.Add(this, &GamePlaySceneController::OnGameResumed);
  GamePlayLoseLogic::OnGameLose().Add(this, &GamePlaySceneController::ProgressWhenGameLose);
  coreGamePlay->OnEndlessOffered.Add(this, &GamePlaySceneController::ShowEndlessPopup);
  StarCrownManager::onStarChange().Add(this, &GamePlaySceneController::onStarChanged);
  TileStart::onBeginStartInCheckpoint().Add(this, &GamePlaySceneController::OnStartFromCheckPoint);
  MessageBus::Hear(MessageBusType::SkipCheckPointOnboardingTooltip, this,
                   &GamePlaySceneController::OnSkipCheckPointOnboardingTooltip);
  MessageBus::Hear(MessageBusType::FeverModeColor, this, &GamePlaySceneController::OnFeverModeActivate);
  MessageBus::Hear(MessageBusType::EndGame, this, &GamePlaySceneController::OnEndGame);

  levelLoader->OnSongParsed.Add(this, &GamePlaySceneController::LoadSong_OnComplete);
  levelLoader->OnDownloadSongError.Add(this, &GamePlaySceneController::LoadSong_OnError);
  levelLoader->OnUpdateStatus.Add(this, &GamePlaySceneController::LoadSong_UpdateStatus);
  levelLoader->OnDownloadSongProgress.Add(this, &GamePlaySceneController::LoadSong_OnProgress);
  levelLoader->OnMidiParsed.Add(_Cosmetic.Get(), &PlayCosmetics::OnParsedMidiCompleted);
  _Cosmetic->OnError.Add(this, &GamePlaySceneController::UpdateError);
  _Cosmetic->OnProgress.Add(this, &GamePlaySceneController::UpdateProgress);
  _Cosmetic->OnFinish.Add(this, &GamePlaySceneController::UpdateComplete);
  _Cosmetic->OnLoadedSliceAnim.Add(this, &GamePlaySceneController::SetAnimSlice);
  if (lesson) lesson->OnReady.Add(this, &GamePlaySceneController::UpdateComplete);
}

void GamePlaySceneController::UnRegisterEvents() {
  GamePlayLoseLogic::OnGameLose().Remove(this, &GamePlaySceneController::ProgressWhenGameLose);
  StarCrownManager::onStarChange().Remove(this, &GamePlaySceneController::onStarChanged);
  TileStart::onBeginStartInCheckpoint().Remove(this, &GamePlaySceneController::OnStartFromCheckPoint);
  if (lesson) lesson->OnReady.Remove(this, &GamePlaySceneController::UpdateComplete);
  if (coreGamePlay) {
    coreGamePlay->OnGameStart.Remove(this, &GamePlaySceneController::OnGameStarted);
    coreGamePlay->OnAudioResume.Remove(this, &GamePlaySceneController::OnGameResumed);
    coreGamePlay->OnEndlessOffered.Remove(this, &GamePlaySceneController::ShowEndlessPopup);
  }
  if (levelLoader) {
    levelLoader->OnSongParsed.Remove(this, &GamePlaySceneController::LoadSong_OnComplete);
    levelLoader->OnDownloadSongError.Remove(this, &GamePlaySceneController::LoadSong_OnError);
    levelLoader->OnUpdateStatus.Remove(this, &GamePlaySceneController::LoadSong_UpdateStatus);
    levelLoader->OnDownloadSongProgress.Remove(this, &GamePlaySceneController::LoadSong_OnProgress);
    if (_Cosmetic) levelLoader->OnMidiParsed.Remove(_Cosmetic.Get(), &PlayCosmetics::OnParsedMidiCompleted);
  }
  if (_Cosmetic) {
    _Cosmetic->OnError.Remove(this, &GamePlaySceneController::UpdateError);
    _Cosmetic->OnProgress.Remove(this, &GamePlaySceneController::UpdateProgress);
    _Cosmetic->OnFinish.Remove(this, &GamePlaySceneController::UpdateComplete);
    _Cosmetic->OnLoadedSliceAnim.Remove(this, &GamePlaySceneController::SetAnimSlice);
  }
}

void GamePlaySceneController::OnSet(const Any& data) {
  request_ = data.Or(PlayRequest());
  if (request_.song) {
    GlobalService& session = *GlobalService::Instance();
    session.SetCurrentSongPlay(request_.song);
    session.playmode = request_.mode;
  } else {
    LogError("The field was opened without a song: StartPlay is the way into one");
  }
  if (!isSetUp_) Init();
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(false, 0.2f);
  if (const auto stack = SSSceneManager::Instance()) stack->DestroyInactiveScenes({object().name()});
  if (SV_Root::IsInstanceValid() && SV_Root::Instance()->CurrentPopup() == "RewardSongPopup2")
    SV_Root::Instance()->Close();
}

void GamePlaySceneController::Init() {
  _songProgress = 0;
  songRetryLoadCount = 0;
  songLdState = LoadingState::Idle;
  panelButtons->SetActive(false);
  LoadSong();
  if (lesson) lesson->Load();
  CheckTheme();
  _Cosmetic->StartLoadCosmetic();
  const bool isPackageShown = SetUpRevive();
  AnalyticsHelper::Instance().LogEventSongAP(request_.song, isPackageShown);
  OnInitialized()();
}

void GamePlaySceneController::OnDisabled() {
  SSController::OnDisabled();
  runNews().isReviveShown = false;
  UnRegisterEvents();
  if (const Ref<GlobalService> session = GlobalService::Instance()) session->isGamePlay = false;
}

// ---- The song

void GamePlaySceneController::LoadSong() {
  if (songLdState == LoadingState::Loading) return LogWarning("Invalid song loading state!");
  _songProgress = 0;
  songLdState = LoadingState::Loading;
  startLoadingTime = Time().RealTime();
  if (!request_.song) return LoadSong_OnError("");
  levelLoader->DownLoadAndCacheSongData(request_.song, songRetryLoadCount);
}

void GamePlaySceneController::LoadSong_OnComplete(const Cantrel::NoteList& notes, const SongRow& song,
                                                  const Ref<AudioClip>& sound) {
  if (isSetUp_) return;
  if (song->IsHaveStartEndTime()) {
    for (const auto& note : notes) {
      note->timeAppear -= song->startTime;
      note->timeAppearScaleApplied -= song->startTime;
    }
  }
  notesData = notes;
  clip = sound;
  songItem = song;
  songLdState = LoadingState::Loaded;
  _songProgress = 1;
  UpdateComplete();
  LogLoadingResult("success");
}

void GamePlaySceneController::LoadSong_OnError(const std::string& error) {
  if (isSetUp_) return;
  _songProgress = 0;
  songLdState = LoadingState::Error;
  UpdateError(error);
  LogLoadingResult("fail");
}

void GamePlaySceneController::LogLoadingResult(const char* result) const {
  const SongRow& song = request_.song;
  if (!song) return;
  AnalyticsHelper::Instance().LogLoadingResult(AnalyticsHelper::LoadingType::song_select_loading,
                                               std::to_string(song->id), song->NameForEvents(),
                                               Time().RealTime() - startLoadingTime, result);
}

void GamePlaySceneController::LoadSong_UpdateStatus(bool isProcessing, const std::string& text) {
  if (!isProcessing) return;
  _currentMessage = text;
  ShowLoadingInfo(false);
}

void GamePlaySceneController::LoadSong_OnProgress(float progress) {
  _songProgress = progress;
  UpdateProgress();
}

// ---- What the player sees of it

void GamePlaySceneController::ShowLoadingInfo(bool isError) {
  _textMessage->SetPlainText(_currentMessage);
  _textPercent->SetText(isError ? "" : ToText(double(_currentPercent), 0) + "%");
  if (_newLoadingSlider) _newLoadingSlider->SetSilently(_currentPercent / 100);
  OnLoadingInfoUpdated()(_currentPercent, _currentMessage, isError);
}

void GamePlaySceneController::UpdateProgress() {
  const bool hasChoice =
      ConfigABThemeSelection::RunSelectionThemeTiles() || ConfigABThemeSelection::RunSelectionTheme();
  const float songWeight = hasChoice ? 0.5f : _loadSongWeight;
  const float all = songWeight * _songProgress + (1 - songWeight) * _Cosmetic->_themeProgress;
  // With 100 the cover over the field leaves: that is told once the song can be played.
  _currentPercent = std::min(std::nearbyint(all * 10000) / 100, 99.0f);
  ShowLoadingInfo(false);
}

void GamePlaySceneController::UpdateError(const std::string& error) {
  if (isSetUp_) return;
  _currentMessage = error.empty() ? Localization::Get("122") : error;
  panelButtons->SetActive(true);
  ShowLoadingInfo(true);
}

void GamePlaySceneController::OnClick_Retry() {
  if (isSetUp_) return;
  _currentMessage.clear();
  panelButtons->SetActive(false);
  ShowLoadingInfo(false);
  if (songLdState == LoadingState::Error) {
    ++songRetryLoadCount;
    LoadSong();
  }
  _Cosmetic->StartLoadCosmetic();
}

void GamePlaySceneController::OnClick_Home() {
  if (isSetUp_) return;
  panelButtons->SetActive(false);
  LazyConfigLoader::TellCalmMoment();
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
}

void GamePlaySceneController::SetAnimSlice(PlayBackground& background) {
  sliceAnim = background;
  background.FillView(*coreGamePlay->cam);
  if (!background.bInitialized) background.Init();
}

// ---- Setting up, once everything is there

void GamePlaySceneController::UpdateComplete() {
  if (isSetUp_) return;
  if (songLdState != LoadingState::Loaded) return LogInfo("Failed to load theme 1.");
  if (!_Cosmetic->IsThemesReady()) return LogInfo("Failed to load theme 2.");
  if (lesson && !lesson->IsReady()) return;
  isSetUp_ = true;
  if (IsPredownloadTested())
    PreDownloadSongManager::Instance()->UpdateSongState(*songItem, PreDownloadState::DONE);
  _currentPercent = 100;
  _currentMessage = Localization::Get("InitializingGame");
  panelButtons->SetActive(false);
  ShowLoadingInfo(false);
  SetupGame();
}

void GamePlaySceneController::SetupGame() {
  PlayerDataService& player = *PlayerDataService::Instance();
  if (player.IsLearning()) AnalyticsHelper::Instance().LogNormalAnalytic("FN Tutorial Start");
  _Cosmetic->ApplyThemes();
  const TileSet tiles = _Cosmetic->GetTileSet();
  CreateStartTile(tiles);
  CreateCheckpointTile(tiles);
  if (tiles.tileLose) GamePlayLoseLogic::Instance()->SetSpriteLose(Instantiate(*tiles.tileLose));
  coreGamePlay->SetTileTemplates(tiles.tiles);
  LogInfo("OnFinished_PrepareData");

  SetUpRun(*songItem, notesData, clip);
  if (const auto sounds = AudioEffectManager::Instance()) sounds->ForgetPreviewSong();
  StartRoutine(HideLoading());
  CheckAndShowCheckpoint();
  setLaneDefault();
  if (IsTrial()) BeginTrial();
  KeepUnlocked();
  backButton->SetActive(CanGoBack());
  OfferTileSets();
  OfferPerfectAreaSetting();
  if (sliceAnim) sliceAnim->Init();
  if (lesson) lesson->Begin();
  ExplainTiles();
  ShowThemeShop();
  if (!startPresentation) startTile->ToggleInteractableState(true);
}

Routine GamePlaySceneController::HideLoading() {
  canvasGroup->blocksTouches = false;  // the first tap may come at once
  co_await EndOfFrame();
  LogInfo("waitHide");
  TweenNumber(*canvasGroup, 1, 0, 1, [group = canvasGroup.Get()](float alpha) { group->alpha = alpha; });
  co_await Seconds(1);
  levelLoader->object().SetActive(false);
}

// What an ad has paid for stays the player's, even if the song isn't played now.
void GamePlaySceneController::KeepUnlocked() {
  const auto record = PlayerDataService::Instance()->GetSongData(songItem.get());
  const auto& [unlocked, unlockedQrd] = AdHelper::Instance()->songIdToUnlock;
  const bool isUnlocked = (!Trim(songItem->qrdID).empty() && songItem->qrdID == unlockedQrd) ||
                          (songItem->id >= 1 && songItem->id == unlocked);
  if (isUnlocked && !(record && record->isWatchRewarded)) BeginRecord(*songItem, true);
}

// ---- Before the first tap

// Someone new has nothing to go back to yet. The lesson forgives all mistakes: who repeats it needs a way out.
bool GamePlaySceneController::CanGoBack() const {
  PlayerDataService& player = *PlayerDataService::Instance();
  return !isOver_ && (player.forceTutorial || (!hasBegun_ && player.isTutorialDone()));
}

void GamePlaySceneController::OnKeyBack() {
  if (IsTrial() && isSetUp_) return trialCtrl->ReturnSongList();
  if (!CanGoBack()) return;
  if (hasBegun_) return EndGame("leave_lesson");
  isOver_ = true;
  backButton->SetActive(false);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
}

// ---- The first tap

void GamePlaySceneController::OnGameStarted(int loop) {
  if (!std::exchange(hasBegun_, true)) {
    runNews().songBegins(*songItem);
    CountPlay();
  }
  if (loop > 0) return;
  extraRevivePackageManager->object().SetActive(false);
  EventSongStart();
  if (themeShop && themeShop->object().IsActive()) {
    GlobalService::Instance()->actionPhaseThemes = ThemeList::themeSelected();  // a replay keeps it
    themeShop->Hide();
  }
  AdsHelperV2::HideBanner(true);
}

void GamePlaySceneController::CountPlay() {
  backButton->SetActive(CanGoBack());
  SongStarts::AddPlayedInDay();
  if (RulesOf(request_.mode).countsAsPlayed) BeginRecord(*songItem, false);
}

void GamePlaySceneController::EventSongStart() {
  _startPlayTime = Time().RealTime();
  const GlobalService& session = *GlobalService::Instance();
  const bool isNew = IsNewUser();
  if (isNew && !PlayerDataService::Instance()->isTutorialDone()) {
    songPlayTime = 0;
    timeEventQueue = {15, 30, 45, 60, 90};
  } else if (isNew && (session.isInChartList || session.playmode != GAME_PLAY_MODE::TRIALTHEMES)) {
    AnalyticsHelper::Instance().LogNormalAnalytic("FN Song Start All", "From",
                                                  session.isInChartList ? "ChartList" : "Single");
  }
  if (!ConfigABThemeSelection::RunSelectionThemeTiles() && !ConfigABThemeSelection::RunSelectionTheme())
    return;
  const std::string chosen = _previousTileSet ? ToLower(_previousTileSet->tileSet()->name) : "default";
  AnalyticsHelper::Instance().LogNormalAnalytic("theme_start", "name", chosen);
}

void GamePlaySceneController::OnFrame() {
  if (songPlayTime < 0 || timeEventQueue.empty()) return;
  songPlayTime += Time().DeltaTime();
  if (songPlayTime < float(timeEventQueue.front())) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("FN_Song_" + std::to_string(timeEventQueue.front()) + "s");
  timeEventQueue.pop_front();
}

void GamePlaySceneController::OnFeverModeActivate(Message& message) {
  if (ABTestManager::Instance()->IsFeverBehindTiles() == false) return;
  const Colour* const colour = message.data.As<Colour>();
  if (colour && sliceAnim) sliceAnim->RunBgFeverMode(*colour != Colour());
}

void GamePlaySceneController::OnPaused(bool paused) {
  if (!paused && isSetUp_ && !coreGamePlay->isEnded) coreGamePlay->Continue();
}
