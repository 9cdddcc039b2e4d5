/*
 * Runs the lobby of a custom room and of a quick match. SetupUI resets the screen, then shows the
 * room that was joined or connects and searches for one. Afterwards the room's events and a
 * refresh once a second redraw seats, button and message from Room(). Pressing play, or the
 * countdown, only calls Move2GamePlay; the scene changes when OnRoomMove2GamePlay arrives, at once
 * for a custom room and after the lights for a quick match. Failures that end the lobby go through
 * LeadAway, which stops events and routines before a message takes over.
 */
#include "online/lobby/lobby_scene_handler.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "online/lobby/choose_table.h"
#include "online/lobby/lobby_message.h"
#include "online/lobby/mute_list.h"
#include "online/lobby/online_analytic_helper.h"
#include "online/net/battle_session.h"
#include "session/global_service.h"
#include "session/song_location.h"
#include "ui/text/fill_text.h"

using namespace Mutiplayer;
using Analytics = OnlineAnalyticHelper;

DESCRIBE(LobbySceneHandler) {
  using Lobby = LobbySceneHandler;
  field("customBaner", &Lobby::customBaner).Required();
  field("normalBaner", &Lobby::normalBaner).Required();
  field("layOut", &Lobby::layOut).Required();
  field("listItemView", &Lobby::listItemView).Required();
  field("lights", &Lobby::lights).Required();
  field("back", &Lobby::back).Required();
  field("connecting", &Lobby::connecting).Required();
  field("playOnlineBtn", &Lobby::playOnlineBtn).Required();
  field("playOnlineStyle", &Lobby::playOnlineStyle).Required();
  field("startTxt", &Lobby::startTxt).Required();
  field("lbRoomId", &Lobby::lbRoomId).Required();
  field("lbMessage", &Lobby::lbMessage).Required();
  field("lbCountDownTour", &Lobby::lbCountDownTour).Required();
  field("lbSearching", &Lobby::lbSearching).Required();
  field("lbShowRubyForOnline", &Lobby::lbShowRubyForOnline).Required();
  field("modeLogin", &Lobby::modeLogin).Required();
  field("autoModeController", &Lobby::autoModeController).Required();
  field("autoMode", &Lobby::autoMode).Required();
  field("chatCharacter", &Lobby::chatCharacter).Required();
  field("songItem", &Lobby::songItem).Required();
  field("page", &Lobby::page).Required();
  method("HideChat", &Lobby::HideChat);
  method("OnChatMoved", &Lobby::OnChatMoved);
  method("OnPlayBtnClicked", &Lobby::OnPlayBtnClicked);
  method("SetAutoPlayGame", &Lobby::SetAutoPlayGame);
  method("OnBackKeyAndroid", &Lobby::OnBackKeyAndroid);
  method("ShowSample", &Lobby::ShowSample);
  method("ShowSampleFound", &Lobby::ShowSampleFound);
  method("ShowSampleRoom", &Lobby::ShowSampleRoom);
  method("ShowSampleLong", &Lobby::ShowSampleLong);
  method("ShowSampleEmpty", &Lobby::ShowSampleEmpty);
}

namespace {

constexpr int TIME_TO_OFF_AUTO_MODE = 3;  // seconds
constexpr const char *activeID = "playonlineactive", *deActiveID = "playonlinedeactive";
constexpr double kSongCheckAfter = 0.5, kSongListAfter = 0.25;
// The lock outlasts the time for a found match: the scene changes after 3.1 seconds, before the
// back button would return after 5.
constexpr double kPlayLock = 5, kFoundTime = 3.1, kLeavePatience = 10;

void Tell(const std::string& event) {
  Orvane::Utils::AnalyticsHelper::Instance().LogOnline(event);
}
void TellPlain(const std::string& event) {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic(event);
}
void Open(Scenes scene) {
  Cantrels::SceneManager::Instance()->OpenScene(scene);
}

// 75 seconds give "01:15". Minutes don't roll over into hours, so 3700 seconds give "61:40".
std::string ClockText(int seconds) {
  const auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  return two(seconds / 60) + ":" + two(seconds % 60);
}

}  // namespace

// ---- Opening

void LobbySceneHandler::SetupUI(ROOM_TYPE kind) {
  type = kind;
  ResetUIData();
  // A custom room must have been joined before the lobby opens; there is nothing to draw without
  // it.
  if (IsRoomLobby()) return Room() ? ShowNormalLobby() : Fail("Room null setup");
  Tell("MP Open Online");
  connecting->SetActive(true);
  // The connection may be ready only after the lobby is gone or no longer active, so both are
  // checked before the search begins.
  modeLogin->ConnectBattleMode(MutiplayerMode::QuickMatch, [self = Ref(this)] {
    if (self && self->IsActing()) self->Search();
  });
}

void LobbySceneHandler::ResetUIData() {
  // A stopped routine doesn't reach the lines that reset its flag, such as isStarting_ in
  // StartByItself, so the flags are cleared by hand below.
  StopAllRoutines();
  lights->Rest();
  _isPlay = isSearching_ = isStarting_ = false;
  openedAt_ = Time().RealTime();
  // No elapsed second equals -1, so the next OnFrame refreshes the texts without waiting for a
  // second to pass.
  shownSecond_ = -1;
  lbCountDownTour->SetText("");
  lbShowRubyForOnline->SetText("");
  startTxt->SetText(Localization::Get("Start"));
  customBaner->SetActive(IsRoomLobby());
  normalBaner->SetActive(!IsRoomLobby());
  layOut->SetActive(false);
  connecting->SetActive(false);
  back->SetActive(true);
  chatCharacter->object().SetActive(IsRoomLobby() && ABTestManager::Instance()->IsInCustomMatchChat());
  // Comes after the flags are cleared, because the switch stays hidden while isStarting_ is set.
  SetOnOffAutoMode();
}

void LobbySceneHandler::Search() {
  connecting->SetActive(false);
  if (ConfigManager::Instance()->configs->isEnableMakingOnline) {
    TellPlain("MP_quickmatch_Click");
    isSearching_ = true;
    layOut->SetActive(true);
    const auto& me = battleSession().CurrentBattleUser;
    for (size_t i = 0; i < listItemView.size(); ++i) {
      // Only the first seat gets the current user. The others are emptied here, before the lights
      // start to look for empty seats.
      listItemView[i]->RefeshUI(Sid(), i == 0 ? me : nullptr, false, int(i));
    }
    lights->Search();
  } else {
    ShowReward();
  }
  lbSearching->SetText(Localization::Get("LookingForPlayers"));
  JoinQuickMatch();
}

void LobbySceneHandler::ShowNormalLobby() {
  lbRoomId->SetPlainText(Room()->unique_id);
  // The reward is announced in a custom room only if the configuration has no automatic start.
  if (!ConfigManager::Instance()->configs->onAutoModeOnline) ShowReward();
  UpdatePlayerLobbyStatus();
  songItem->CheckCurrentSong();
}

void LobbySceneHandler::ShowReward() {
  lbShowRubyForOnline->SetText(Localization::Get("182") + " " +
                               std::to_string(ConfigManager::Instance()->configsFrb->rubyForOnline) + " " +
                               Localization::Get("183"));
}

// ---- What the room says

void LobbySceneHandler::OnRoomInfoStatus(RoomServerData&) {
  if (!IsRoomLobby()) isSearching_ = false;  // the lights still look for who is missing
  UpdatePlayerLobbyStatus();
}

void LobbySceneHandler::OnRoomChangedMode(RoomServerData&) {
  SetOnOffAutoMode();
  ShowStart();
}

void LobbySceneHandler::UpdatePlayerLobbyStatus() {
  if (!Room()) return Fail("Room null updating");
  layOut->SetActive(true);
  const auto& players = Room()->list_player_view;
  const bool isCustomRoom = Room()->RoomType() == ROOM_TYPE::NORMAL;
  for (size_t i = 0; i < listItemView.size(); ++i) {
    // Players sit in the order of the list. With three players, the fourth seat gets null and is
    // emptied, which also clears somebody who has left.
    listItemView[i]->RefeshUI(Sid(), i < players.size() ? players[i] : nullptr, isCustomRoom, int(i));
  }
  if (isCustomRoom) battleSession().SetRecentRoomNum(Room()->unique_id);  // no other is joined by number
  SetOnOffAutoMode();
  ShowStart();
}

void LobbySceneHandler::OnRoomChat(const std::string& sid, const std::string& text) {
  const auto seat = std::ranges::find(listItemView, sid, [](const auto& one) { return one->M_idPlayer(); });
  // The order of the checks matters: the seat may be read only once the search has found one.
  // Messages of muted players are dropped before they reach either the seat or the box.
  if (text.empty() || sid.empty() || seat == listItemView.end() || IsMuted(*(*seat)->itemPlayer)) return;
  // The text appears at the seat only if this returns false, but it is added to the box in both
  // cases.
  if (!chatCharacter->onShowChatBox()) (*seat)->ShowChat(text);
  chatCharacter->AddChatItemToBox(Sid(), *(*seat)->itemPlayer, text);
}

void LobbySceneHandler::OnRoomResetSong() {
  if (Room()) Room()->songData = nullptr;
  songItem->CheckCurrentSong();
}

// Checks the room's song against its players. If it doesn't suit them, it is taken out both here
// and through ResetRoomSong, and a popup offers to choose another.
Routine LobbySceneHandler::CheckSong() {
  co_await Seconds(kSongCheckAfter);
  // Room and song are read after the wait, since either may have gone in the meantime.
  if (!Room() || !Room()->songData || !BattleSongs()) co_return;
  const auto song = BattleSongs()->GetSongDataItemById(Room()->songData->songId, Room()->songData->qrdId);
  if (!song || song->IsSongApplicableForCustomMatch(Room()->list_player_view)) co_return;
  OnRoomResetSong();
  ResetRoomSong();
  const auto chooseAnother = [box = songItem] {
    CallLater(kSongListAfter, [box] { box->OpenSelectOnlineSongPopup(); }, {.owner = box});
  };
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessagePopup, MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Confirm,
                                                           .title = Localization::Get("323"),
                                                           .content = Localization::Get("972"),
                                                           .OnConfirm = chooseAnother});
}

void LobbySceneHandler::OnChatMoved(bool isShown) {
  page->SetState(isShown ? 1 : 0);
}

// ---- The start

void LobbySceneHandler::ShowStart() {
  if (!IsRoomLobby() || !Room()) return;
  // A host who is alone sees the button but can't press it; other players don't see it at all.
  const bool canStart = IsOwner() && Members() > 1;
  playOnlineBtn->object().SetActive(IsOwner());
  // This runs every second, so the style is set only on a change. The empty id lets the first call
  // through even if interactable already has the right value.
  if (playOnlineBtn->interactable != canStart || playOnlineStyle->id().empty()) {
    playOnlineBtn->interactable = canStart;
    playOnlineStyle->SetId(canStart ? activeID : deActiveID);
  }
  ShowWaitingLine();
}

void LobbySceneHandler::ShowWaitingLine() {
  // Rounded up, so 4.2 seconds are shown as "00:05" and zero appears only when the time is over.
  const int left = int(std::ceil(Room()->SecondsToStart()));
  std::string line;
  // The first case that fits wins. The countdown comes last because it means something only with
  // two or more players, automatic mode on and no match beginning.
  if (_isPlay) {
    line = Localization::Get("MatchBegins");
  } else if (Members() < 2) {
    line = Localization::Get("WaitingForPlayers");
  } else if (!Room()->auto_mode) {
    line = Localization::Get(IsOwner() ? "504" : "505");
  } else {
    line = FillText(IsOwner() ? "185" : "186", "[time]", ClockText(left));
  }
  lbMessage->SetText(line);
}

void LobbySceneHandler::OnPlayBtnClicked() {
  if (_isPlay) return;
  Tell("MP Play Click");
  if (!Room()) return Fail("Room null click play");
  // Locks the button and hides the way back before the match is asked for, so a second press
  // returns at the top.
  SetIsPlay(true);
  Move2GamePlay();
}

void LobbySceneHandler::SetIsPlay(bool isPlay) {
  // Repeating the same value changes nothing; in particular, a second true doesn't prolong the
  // running lock.
  if (std::exchange(_isPlay, isPlay) == isPlay) return;
  back->SetActive(!isPlay);
  ShowStart();
  StopRoutine(unlock_);
  if (isPlay) unlock_ = StartRoutine(UnlockPlay());
}

Routine LobbySceneHandler::UnlockPlay() {
  // If no match has begun within five seconds, the button and the way back are given back.
  co_await Seconds(kPlayLock);
  SetIsPlay(false);
}

void LobbySceneHandler::SetOnOffAutoMode() {
  const bool isThere =
      IsRoomLobby() && Room() && !isStarting_ && ConfigManager::Instance()->configs->onAutoModeOnline;
  autoMode->SetActive(isThere);
  // While a change is on its way the switch is left alone, since InitMode would end the wait with
  // the old value.
  if (isThere && !autoModeController->IsProgressing()) autoModeController->InitMode(Room()->auto_mode);
}

void LobbySceneHandler::SetAutoPlayGame() {
  if (!IsOwner()) return ShowBattleMessage(Localization::Get("506"));
  if (autoModeController->IsProgressing()) return;
  autoModeController->LoadingWhenSwitchMode();
  ChangeAutoMode(!Room()->auto_mode, [self = Ref(this)](ResponseType code) {
    // On any other answer the switch goes on waiting, and its own limit of ten seconds brings the
    // old value back.
    if (!self || code != ResponseType::Ok || !self->Room()) return;
    self->autoModeController->InitMode(self->Room()->auto_mode);
    self->UpdatePlayerLobbyStatus();
  });
}

// Everybody sees it, and the host's game asks for it. Where no match begins, it goes on trying.
Routine LobbySceneHandler::StartByItself() {
  isStarting_ = true;
  // With isStarting_ set this hides autoMode, and OnFrame begins a start only while autoMode is
  // active. Without it, each frame of the countdown would start another of these routines.
  SetOnOffAutoMode();
  co_await RealSeconds(TIME_TO_OFF_AUTO_MODE);
  // Checked again, because players may have left during the three seconds.
  if (Room() && Members() > 1) Move2GamePlay();
  // Leaves time for the match to begin. If the countdown is still due afterwards, OnFrame starts
  // the next try, so they follow each other about every eight seconds.
  co_await RealSeconds(kPlayLock);
  isStarting_ = false;
  SetOnOffAutoMode();
}

void LobbySceneHandler::OnFrame() {
  const bool isDue = autoMode->IsActive() && Room() && Room()->auto_mode && Members() > 1 && !_isPlay &&
                     Room()->RoomStatus() != ROOM_STATUS::WAIT_SYNC &&
                     Room()->SecondsToStart() <= TIME_TO_OFF_AUTO_MODE;
  if (isDue) StartRoutine(StartByItself());
  // The exchange clears the request as it is read, so one request starts one check and not one in
  // each frame.
  if (std::exchange(needCheckSongApplicable, false)) StartRoutine(CheckSong());
  // Passes once for each whole second since the opening. The clock of a search therefore counts up
  // from the moment the lobby was reset, including the time it took to connect.
  if (const int second = int(Time().RealTime() - openedAt_); std::exchange(shownSecond_, second) != second) {
    if (isSearching_) lbCountDownTour->SetText(ClockText(second));
    ShowStart();
  }
}

// ---- To the match

void LobbySceneHandler::OnRoomMove2GamePlay(RoomServerData& room) {
  // Hides the back button and makes both ways of leaving return early, so nobody walks out while
  // the match is being opened.
  SetIsPlay(true);
  if (room.RoomType() == ROOM_TYPE::NORMAL) {
    Tell("MP start " + std::to_string(Members()));
    return GoToGameplayScene();
  }
  Analytics::SetCurrentLocation(Analytics::LOCATION::in_room_qm);
  // Cleared before the text is set, or OnFrame would write the clock over it with the next second.
  isSearching_ = false;
  UpdatePlayerLobbyStatus();
  lbCountDownTour->SetText(Localization::Get("502"));
  lbSearching->SetText("");
  Analytics::LogEventOnlineWithResult(Analytics::ONLINEMODE_QM_SEARCHINGPLAYER,
                                      Analytics::STATE_EVENT::successful);
  lights->Found();
  toMatch_ = StartRoutine(GoToFoundMatch());
}

Routine LobbySceneHandler::GoToFoundMatch() {
  // As long as the night of LobbyLights needs, 2.3 seconds of delay and 0.8 of fading, so the
  // scene changes once it is dark.
  co_await Seconds(kFoundTime);
  GoToGameplayScene();
  TellPlain("MP_quickmatch_start");
}

void LobbySceneHandler::GoToGameplayScene() {
  // Checked here and not only on the event, since a found match arrives 3.1 seconds later and
  // connection or room may be lost by then.
  if (!IsConnected()) return Fail("lost connection GoToGameplayScene", "871");
  if (!Room()) return Fail("Room null GoToGameplayScene1");
  songLocation().detailedSongLocation =
      songLocation().GetDetailSongLoc(IsRoomLobby() ? songItem->CheckPosSong() : -1, "");
  // Without song data an empty item stands in, because the next line reads ActionPhase through the
  // pointer.
  const auto song = Room()->songData ? Room()->songData->ToSong() : std::make_shared<ConfigSongDataItem>();
  GlobalService::Instance()->SetSongToPlay(song, song->ActionPhase, GAME_PLAY_MODE::ONLINE, "");
  Open(Scenes::GamePlayOnline);
  Tell("MP MoveTo Gameplay");
  Analytics::SetTimer();
  Orvane::Utils::AnalyticsHelper::Instance().LogTimeBeginToMovetoGP();
}

// ---- Leaving

void LobbySceneHandler::OnBackKeyAndroid() {
  IsRoomLobby() ? GoBackToRoomList() : GoBackToMainMenu();
}

void LobbySceneHandler::GoBackToRoomList() {
  if (_isPlay) return;
  Tell("MP Player Leave Room");
  // Without a room there is nothing to leave and no answer to wait for.
  if (!Room()) return Open(Scenes::RoomPlayer);
  const Ref self = this;
  // The loading screen covers the wait for the answer. If it lasts ten seconds, leaving counts as
  // failed and a message leads home.
  Cantrels::SceneManager::Instance()->SetLoadingVisible("lobby", true, kLeavePatience, [self] {
    if (self) self->FailToLeave();
  });
  LeaveRoom([self](ResponseType code) {
    // The answer can come after the lobby is gone or no longer active; then it must not open
    // another scene.
    if (!self || !self->IsActing()) return;
    Cantrels::SceneManager::Instance()->SetLoadingVisible("lobby", false);
    code == ResponseType::Ok ? Open(Scenes::RoomPlayer) : self->FailToLeave();
  });
}

void LobbySceneHandler::FailToLeave() {
  LeadAway();
  ShowBattleMessage(Localization::Get("868"), modeLogin->WayHome());
}

void LobbySceneHandler::GoBackToMainMenu() {
  if (_isPlay) return;
  Tell("MP Player Leave Room");
  modeLogin->SwitchSceneWithAB_MoveOnlineTo_MM();
}

// A message leads on from here: the first is the only one, and no match begins behind it.
void LobbySceneHandler::LeadAway() {
  UnregisterEvent();
  StopAllRoutines();
  lights->Rest();
  // Clearing _isPlay is needed for the way out: the message after a kick calls OnBackKeyAndroid,
  // which does nothing while _isPlay is set, and the routine that would unlock it has just been
  // stopped.
  isSearching_ = _isPlay = false;
  Cantrels::SceneManager::Instance()->SetLoadingVisible("lobby", false);
}

void LobbySceneHandler::Fail(const char* reason, const char* text) {
  // The reason goes to the log only; what the player reads comes from the text key.
  Analytics::LogUnknownError(reason);
  LeadAway();
  ShowBattleMessage(Localization::Get(text), modeLogin->WayHome());
}

void LobbySceneHandler::OnPlayerWasKicked(ReasonKickOut reason) {
  LeadAway();
  if (reason == ReasonKickOut::RoomClosed) Analytics::LogUnknownError("Room closed msg, lobby scene");
  constexpr const char* kTexts[] = {"869", "871", "870", "872"};
  // Reasons count from 1, so 1 takes "869" and 4 takes "872". A reason of 0 wraps round to the
  // largest size_t, fails the bound like any number above 4, and gives an empty text.
  const size_t index = size_t(reason) - 1;
  ShowBattleMessage(index < std::size(kTexts) ? Localization::Get(kTexts[index]) : "", [self = Ref(this)] {
    if (self) self->OnBackKeyAndroid();
  });
}

// Until somebody is logged in, the login says it.
void LobbySceneHandler::OnDisconnected() {
  if (!isLogin()) return;
  // Done before the login shows its own message, so that events and routines of the lobby don't
  // add another.
  LeadAway();
  modeLogin->TellLost();
}

void LobbySceneHandler::OnServerMaintain() {
  LeadAway();
  modeLogin->GiveUp("193");
}

void LobbySceneHandler::OnDisabled() {
  ClientHandler::OnDisabled();
  // StartByItself clears isStarting_ only if it runs to its end, so a lobby disabled halfway is
  // reset here.
  isSearching_ = _isPlay = isStarting_ = false;
}
