/*
 * Brings the screen from its opening to a song that can be tapped, and handles the first tap, the
 * way back and pauses. OnEnabled connects the events, OnSet stores the request and starts the load
 * through Init, and once loading reports OnReady, SetupGame builds the start tiles and the rest.
 * The first start then sets hasBegun_, which together with isOver_ decides whether the player may
 * still go back. New players in the tutorial also get a clock, songPlayTime, that OnFrame moves on
 * to log how far they came.
 */
#include "ads/ad_helper.h"
#include "ads/ads_helper_v2.h"
#include "analytics/analytics_helper.h"
#include "analytics/song_starts.h"
#include "base/preference_keys.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/input/touch.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/perfect_area/perfect_area_popups.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/scoring/game_play_lose_logic.h"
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
  field("loading", &Scene::loading).Required();
  field("backButton", &Scene::backButton).Required();
  field("uiEndLessModePopup", &Scene::uiEndLessModePopup).Required();
  // Parts that aren't Required can be missing from a scene, which is why startPresentation,
  // lesson, musicTut and themeShop are tested where they are used.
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
  field("nextRank", &Scene::nextRank).Required();
  field("_tileSets", &Scene::_tileSets);
  field("tileSetButton", &Scene::tileSetButton);
  field("panelSelectTileSet", &Scene::panelSelectTileSet);
  field("contentSelection", &Scene::contentSelection);
  field("tileSetItem", &Scene::tileSetItem);
  field("panelSelectTileScrollRect", &Scene::panelSelectTileScrollRect);
  method("OnKeyBack", &Scene::OnKeyBack);
  method("HandleRestartGame", &Scene::HandleRestartGame);
  method("ShowTileSetSelection", &Scene::ShowTileSetSelection);
}

// ---- Opening

void GamePlaySceneController::OnEnabled() {
  Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::gameplay);
  SSController::OnEnabled();
  // Disconnecting first keeps these handlers from being added twice when the screen is enabled
  // again.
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

  loading->OnSongLoaded.Add(this, &GamePlaySceneController::LogLoadingResult);
  loading->OnReady.Add(this, &GamePlaySceneController::SetupGame);
  // The lesson reports to loading and not to this controller: it is one more thing loading waits
  // for, and SetupGame still has OnReady of loading as its one signal.
  if (lesson) lesson->OnReady.Add(loading.Get(), &PlayLoading::UpdateComplete);
}

void GamePlaySceneController::UnRegisterEvents() {
  // These events are reached through static functions and don't go away with this screen, so a
  // handler left on them would be called for a controller that is gone.
  GamePlayLoseLogic::OnGameLose().Remove(this, &GamePlaySceneController::ProgressWhenGameLose);
  StarCrownManager::onStarChange().Remove(this, &GamePlaySceneController::onStarChanged);
  TileStart::onBeginStartInCheckpoint().Remove(this, &GamePlaySceneController::OnStartFromCheckPoint);
  if (lesson) lesson->OnReady.Remove(loading.Get(), &PlayLoading::UpdateComplete);
  // The field and the loader may already be gone when the screen is taken down, hence the tests.
  if (coreGamePlay) {
    coreGamePlay->OnGameStart.Remove(this, &GamePlaySceneController::OnGameStarted);
    coreGamePlay->OnAudioResume.Remove(this, &GamePlaySceneController::OnGameResumed);
    coreGamePlay->OnEndlessOffered.Remove(this, &GamePlaySceneController::ShowEndlessPopup);
  }
  if (loading) {
    loading->OnSongLoaded.Remove(this, &GamePlaySceneController::LogLoadingResult);
    loading->OnReady.Remove(this, &GamePlaySceneController::SetupGame);
  }
}

void GamePlaySceneController::OnSet(const Any& data) {
  // Opened without data, the screen plays the same song again. Data of another type falls back to
  // a default PlayRequest.
  request_ = data.IsEmpty() ? SameSongAgain() : data.Or(PlayRequest());
  if (request_.song) {
    GlobalService& session = *GlobalService::Instance();
    // Song and mode must be in the session before Init, as other code asks there:
    // IsShowCheckPointHaveData and LogFail take the song from it.
    session.SetCurrentSongPlay(request_.song);
    session.playmode = request_.mode;
  } else {
    LogError("The field was opened without a song: StartPlay is the way into one");
  }
  // A field that is already set up isn't loaded again when OnSet comes once more.
  if (!loading->IsSetUp()) Init();
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(false, 0.2f);
  if (const auto stack = SSSceneManager::Instance()) stack->DestroyInactiveScenes({object().name()});
  if (SV_Root::IsInstanceValid() && SV_Root::Instance()->CurrentPopup() == "RewardSongPopup2")
    SV_Root::Instance()->Close();
}

void GamePlaySceneController::Init() {
  const bool hasChoice =
      ConfigABThemeSelection::RunSelectionThemeTiles() || ConfigABThemeSelection::RunSelectionTheme();
  if (hasChoice) loading->songShare = 0.5f;
  if (lesson) {
    // Set before either load starts, so that loading can't report itself complete without having
    // asked for the lesson.
    loading->isRestThere = [this] { return lesson->IsReady(); };
    lesson->Load();
  }
  loading->Load(request_.song);
  const bool isPackageShown = SetUpRevive();
  AnalyticsHelper::Instance().LogEventSongAP(request_.song, isPackageShown);
}

void GamePlaySceneController::OnDisabled() {
  SSController::OnDisabled();
  // The screen may close while a revive offer is open, and then OnCallBackWhenContinueGame may not
  // get to clear this flag.
  runNews().isReviveShown = false;
  UnRegisterEvents();
  if (const Ref<GlobalService> session = GlobalService::Instance()) session->isGamePlay = false;
}

void GamePlaySceneController::LogLoadingResult(bool hasCome) const {
  const SongRow& song = request_.song;
  if (!song) return;
  AnalyticsHelper::Instance().LogLoadingResult(
      AnalyticsHelper::LoadingType::song_select_loading, std::to_string(song->id), song->NameForEvents(),
      Time().RealTime() - loading->startLoadingTime, hasCome ? "success" : "fail");
}

// ---- Setting up, once everything is there

void GamePlaySceneController::SetupGame() {
  PlayerDataService& player = *PlayerDataService::Instance();
  if (player.IsLearning()) AnalyticsHelper::Instance().LogNormalAnalytic("FN Tutorial Start");
  // Has to come before the steps below: CheckAndShowCheckpoint and KeepUnlocked dereference
  // songItem.
  songItem = loading->song();
  // The start tiles are made inside the set-up, from the tile set it hands over.
  // CheckAndShowCheckpoint follows because it needs the field's speed and tile height.
  loading->SetUpField([this](const TileSet& tiles) {
    CreateStartTile(tiles);
    CreateCheckpointTile(tiles);
  });
  CheckAndShowCheckpoint();
  setLaneDefault();
  if (IsTrial()) BeginTrial();
  KeepUnlocked(*songItem);
  backButton->SetActive(CanGoBack());
  OfferTileSets();
  OfferPerfectAreaSetting();
  if (loading->sliceAnim) loading->sliceAnim->Init();
  if (lesson) lesson->Begin();
  ExplainTiles();
  ShowThemeShop();
  // Comes last, so that a tap can't start the song halfway through the set-up. Where there is a
  // startPresentation the tile isn't switched on here.
  if (!startPresentation) startTile->ToggleInteractableState(true);
}

void GamePlaySceneController::KeepUnlocked(const ConfigSongDataItem& song) {
  const auto record = PlayerDataService::Instance()->GetSongData(&song);
  const auto& [unlocked, unlockedQrd] = AdHelper::Instance()->songIdToUnlock;
  // A song matches by qrdID or by id. The guards keep two unset values from matching each other: a
  // blank qrdID and an id below 1 are left out of the comparison.
  const bool isUnlocked =
      (!Trim(song.qrdID).empty() && song.qrdID == unlockedQrd) || (song.id >= 1 && song.id == unlocked);
  // A record that already has isWatchRewarded is left alone, so the unlocking isn't booked again
  // on the next visit.
  if (isUnlocked && !(record && record->isWatchRewarded)) BeginRecord(song, true);
}

// ---- Before the first tap

// Someone new has nothing to go back to yet. The lesson forgives all mistakes: who repeats it needs a way
// out.
bool GamePlaySceneController::CanGoBack() const {
  PlayerDataService& player = *PlayerDataService::Instance();
  // A forced lesson can be left until it is over; another song only before its first tap, and only
  // once the tutorial is done.
  return !isOver_ && (player.forceTutorial || (!hasBegun_ && player.isTutorialDone()));
}

void GamePlaySceneController::OnKeyBack() {
  // A trial that isn't set up yet falls through to the rules for other songs.
  if (IsTrial() && loading->IsSetUp()) return trialCtrl->ReturnSongList();
  if (!CanGoBack()) return;
  // With hasBegun_ set, CanGoBack has let just a forced lesson through, and EndGame has its own
  // way out for that.
  if (hasBegun_) return EndGame("leave_lesson");
  // Nothing has been played, so EndGame is passed over and nothing is booked. The flag makes an
  // EndGame that still comes in return at once.
  isOver_ = true;
  backButton->SetActive(false);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
}

// ---- The first tap

void GamePlaySceneController::OnGameStarted(int loop) {
  // The start can be reported again for later rounds. The exchange lets the song be counted the
  // first time only, and a loop above 0 stops at the return below.
  if (!std::exchange(hasBegun_, true)) {
    runNews().songBegins(*songItem);
    CountPlay();
  }
  if (loop > 0) return;
  extraRevivePackageManager->object().SetActive(false);
  EventSongStart();
  if (themeShop && themeShop->object().IsActive()) themeShop->Hide();
  AdsHelperV2::HideBanner(true);
}

void GamePlaySceneController::CountPlay() {
  // hasBegun_ is true by now, so the button goes away except in a forced lesson.
  backButton->SetActive(CanGoBack());
  SongStarts::AddPlayedInDay();
  if (RulesOf(request_.mode).countsAsPlayed) BeginRecord(*songItem, false);
}

void GamePlaySceneController::EventSongStart() {
  // HasAdAfterLoss measures from here, in real time, so a loss soon after the start brings no ad.
  _startPlayTime = Time().RealTime();
  const GlobalService& session = *GlobalService::Instance();
  const bool isNew = IsNewUser();
  if (isNew && !PlayerDataService::Instance()->isTutorialDone()) {
    songPlayTime = 0;
    // Seconds at which OnFrame logs. They must rise, since it compares the front of the queue
    // alone.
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
  // A negative time means that the clock isn't running.
  if (songPlayTime < 0 || timeEventQueue.empty()) return;
  songPlayTime += Time().DeltaTime();
  // At most one entry is logged in a frame: if a stall takes the time from 14 to 31, the event for
  // 15 goes out now and the one for 30 in the next frame.
  if (songPlayTime < float(timeEventQueue.front())) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("FN_Song_" + std::to_string(timeEventQueue.front()) + "s");
  timeEventQueue.pop_front();
}

void GamePlaySceneController::OnFeverModeActivate(Message& message) {
  if (ABTestManager::Instance()->IsFeverBehindTiles() == false) return;
  const Colour* const colour = message.data.As<Colour>();
  // A default Colour means that the mode is off, and another one that it is on. A message without
  // a Colour changes nothing.
  if (colour && loading->sliceAnim) loading->sliceAnim->RunBgFeverMode(*colour != Colour());
}

void GamePlaySceneController::OnPaused(bool paused) {
  // Only the return is handled here, and it continues a field that is set up and not ended.
  if (!paused && loading->IsSetUp() && !coreGamePlay->isEnded) coreGamePlay->Continue();
}

// The keys go to another window now, so the song waits, as it does while this one is hidden.
void GamePlaySceneController::OnFocused(bool focused) {
  // The field hears of the change first; OnPaused then continues the song if the focus has come
  // back.
  coreGamePlay->OnPaused(!focused);
  OnPaused(!focused);
}
