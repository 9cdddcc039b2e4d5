/*
 * Takes an online match from a chosen song to a field that is ready, then leaves the play to
 * olnManager. OnSet wires the loader and the manager to each other and starts the load; the
 * loader's events come back as OnSongLoaded, which only reports, and SetupGame, which builds the
 * field and tells the manager. Bus messages, heard once OnEnabled has run, switch between result
 * and field, cover the change of a watched player, or give the field up.
 */
#include "online/match/game_play_online_ctrl.h"

#include "ads/ads_helper_v2.h"
#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "cards/song_cover.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "online/lobby/online_analytic_helper.h"
#include "session/global_service.h"
#include "ui/text/fill_text.h"

using Analytics = OnlineAnalyticHelper;

DESCRIBE(GamePlayOnlineCtrl) {
  using Screen = GamePlayOnlineCtrl;
  base<SSController>();
  field("loading", &Screen::loading).Required();
  field("olnManager", &Screen::olnManager).Required();
  field("coreGamePlay", &Screen::coreGamePlay).Required();
  field("cover", &Screen::cover).Required();
  field("songName", &Screen::songName).Required();
  field("author", &Screen::author).Required();
  field("watchedName", &Screen::watchedName).Required();
  field("fakeLoadingObj", &Screen::fakeLoadingObj).Required();
  method("ShowSample", &Screen::ShowSample);
}

void GamePlayOnlineCtrl::OnEnabled() {
  Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::gameplay);
  SSController::OnEnabled();
  GlobalService::Instance()->isGamePlay = true;
  MessageBus::Hear(MessageBusType::HideOnlineResult, this, &GamePlayOnlineCtrl::OnHideOnlineResult);
  MessageBus::Hear(MessageBusType::FakeLoadingSpectator, this, &GamePlayOnlineCtrl::OnFakeLoading);
  MessageBus::Hear(MessageBusType::ReleaseGameplayCore, this, &GamePlayOnlineCtrl::OnReleaseGameplay);
  if (ConfigManager::Instance()->configs->USING_CODE_ONOFF_MULTI_TOUCH) SetMultiTouch(true);
}

void GamePlayOnlineCtrl::OnDisabled() {
  SSController::OnDisabled();
  // Its song may be there already, to be played alone.
  if (const Ref<GlobalService> session = GlobalService::Instance())
    session->isGamePlay = bool(FindOfType<GamePlaySceneController>());
  if (song_) Mutiplayer::DataSongInfor::ForgetFiles(*song_);
}

// Each match has a screen of its own.
void GamePlayOnlineCtrl::OnSet(const Any&) {
  if (const auto stack = SSSceneManager::Instance())
    stack->DestroyInactiveScenes({"GamePlay", object().name()});
  Analytics::SetCurrentLocation(Analytics::LOCATION::loading_song);
  Analytics::LogChangeScene();
  // All four links are made before Load, so an event raised during that call finds its listener.
  // Going home from the loader closes the connection, and a message that leads away stops the
  // loader.
  loading->OnSongLoaded.Add(this, &GamePlayOnlineCtrl::OnSongLoaded);
  loading->OnReady.Add(this, &GamePlayOnlineCtrl::SetupGame);
  loading->OnGoingHome.Add(olnManager.Get(), &OnlineHandleManager::CloseConnection);
  olnManager->leavingAway.Add(loading.Get(), &PlayLoading::Stop);
  // Kept in a field because the session's current song may be another one by the time OnDisabled
  // forgets the files.
  song_ = GlobalService::Instance()->CurrentSongPlay();
  ShowSong(song_);
  loading->Load(song_);
}

void GamePlayOnlineCtrl::ShowSong(const SongRow& song) {
  if (!song) return;
  cover->Show(song);
  songName->SetPlainText(song->songName);
  author->SetPlainText(ArtistLine(song->singerName));
}

void GamePlayOnlineCtrl::OnSongLoaded(bool hasCome) {
  const bool isQuick = olnManager->GetRoomType() == Mutiplayer::ROOM_TYPE::RANK;
  Analytics::LogEventOnlineWithResult(
      isQuick ? Analytics::ONLINEMODE_QM_LOADINGSONG : Analytics::ONLINEMODE_CM_LOADINGSONG,
      hasCome ? Analytics::STATE_EVENT::successful : Analytics::STATE_EVENT::fail);
}

void GamePlayOnlineCtrl::SetupGame() {
  // The field has to stand before OnSongParsed, which reports this player as ready through
  // Ready2Play.
  loading->SetUpField();
  olnManager->room = loading->sliceAnim;
  AdsHelperV2::HideBanner(true);
  olnManager->OnSongParsed();
  if (IsNewUser())
    Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("FN Song Start All", "From", "Online");
}

void GamePlayOnlineCtrl::OnHideOnlineResult(Message& message) {
  // The flag says hidden while ShowResult wants shown, so it is turned round: false from
  // BackToResult becomes ShowResult(true). Data of another type is ignored.
  if (const bool* const isHidden = message.data.As<bool>()) olnManager->ShowResult(!*isHidden);
}

void GamePlayOnlineCtrl::OnFakeLoading(Message& message) {
  const auto* const name = message.data.As<std::string>();
  if (!name) return;
  // An empty name ends the cover; any other shows it with the name filled in.
  fakeLoadingObj->SetActive(!name->empty());
  if (!name->empty()) watchedName->SetPlainText(FillText("1138", {*name}));
}

// A song is started from here, alone.
void GamePlayOnlineCtrl::OnReleaseGameplay(Message&) {
  // Closing also unsubscribes the manager from score and loss, so it comes before the field is
  // destroyed.
  olnManager->CloseConnection();
  Destroy(coreGamePlay->object());
}

void GamePlayOnlineCtrl::OnPaused(bool paused) {
  // Only the return from a pause is handled. Before the field is set up there is nothing to
  // continue, and an ended one has to stay ended.
  if (!paused && loading->IsSetUp() && !coreGamePlay->isEnded) coreGamePlay->Continue();
}
