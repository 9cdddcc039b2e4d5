// The screen "RoomPlayer": the rooms of the battle server, and the ways into one.

#include "analytics/analytics_helper.h"
#include "navigation/scene_manager.h"
#include "online/lobby/join_and_create_controller.h"
#include "online/lobby/online_analytic_helper.h"
#include "online/lobby/room_list_controller.h"
#include "online/lobby/room_player_handler.h"

using Orvane::Utils::AnalyticsHelper;
using Online = OnlineAnalyticHelper;

// Ties the parts of the screen together: the list draws rooms and reports taps, waitingRoomHandler
// talks to the server, and modeLogin connects before the first list is asked for. A room tapped in
// the list and a number typed in the popup both end in OnJoinCustomRoom.
class MultiPlayerJoinRoomHandler : public SSController {
 public:
  Ref<RoomListController> roomlist;
  Ref<RoomPlayerHandler> waitingRoomHandler;
  Ref<BattleModeLogin> modeLogin;
  Ref<SceneObject> loading;  // over the list, while a door is being opened

  void OnCreated() override;
  void OnSet(const Any& data) override;
  void OnKeyBack() override;
  void OnRequestRoomList();
  void CreatRoom();  // the buttons
  void JoinRoom();
  void GoExitBtnTap();
  bool IsLogined() const { return waitingRoomHandler->IsLogined(); }

 private:
  void OnCreateRoom(const std::string& name, const std::string& password);
  void OnJoinCustomRoom(const std::string& id, const std::string& password);

  // Lets the back key leave once for each opening; OnSet clears it.
  bool isBackClicked = false;
};

// Takes no touches while the button of a new room appears.
class CreateRoomButton : public Component {
 public:
  Ref<SceneObject> btnRect, blockScreen;
  // Runs at each enabling, so the touches are blocked anew whenever the button comes back.
  void OnEnabled() override { StartRoutine(Appear()); }

 private:
  Routine Appear();
};

// A way home for a screen of battles that has none.
class SearchController : public Component {
 public:
  void OnBackMenu() { Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3); }
};

DESCRIBE(SearchController) {
  method("OnBackMenu", &SearchController::OnBackMenu);
}
DESCRIBE(MultiPlayerJoinRoomHandler) {
  using Screen = MultiPlayerJoinRoomHandler;
  base<SSController>();
  field("roomlist", &Screen::roomlist).Required();
  field("waitingRoomHandler", &Screen::waitingRoomHandler).Required();
  field("modeLogin", &Screen::modeLogin).Required();
  field("loading", &Screen::loading).Required();
  method("OnRequestRoomList", &Screen::OnRequestRoomList);
  method("CreatRoom", &Screen::CreatRoom);
  method("JoinRoom", &Screen::JoinRoom);
  method("GoExitBtnTap", &Screen::GoExitBtnTap);
}
DESCRIBE(CreateRoomButton) {
  field("btnRect", &CreateRoomButton::btnRect).Required();
  field("blockScreen", &CreateRoomButton::blockScreen).Required();
}

void MultiPlayerJoinRoomHandler::OnCreated() {
  SSController::OnCreated();
  // The list doesn't know the handler: a tap, with the password if one was asked for, passes
  // through here.
  roomlist->onJoinRoom = [this](const std::string& id, const std::string& password) {
    OnJoinCustomRoom(id, password);
  };
  // Goes straight to the list, null included, which is shown there as no rooms.
  waitingRoomHandler->listed.Add(roomlist.Get(), &RoomListController::EventRoomList);
  // Follows Begin and End of the handler, so the sign covers creating and joining but not a
  // request for the list.
  waitingRoomHandler->waiting.Add(this, [this](bool isWaiting) { loading->SetActive(isWaiting); });
}

void MultiPlayerJoinRoomHandler::OnSet(const Any&) {
  isBackClicked = false;
  AnalyticsHelper::Instance().LogOnline("MP Open Online");
  Online::SetCurrentLocation(Online::LOCATION::room_list);
  // Comes before connecting, so that rooms from an earlier opening aren't seen meanwhile.
  // OnRequestRoomList repeats the call with the login state of its own moment, which is when the
  // buttons can appear after a fresh login.
  roomlist->WaittingForLogin(IsLogined());
  // The connection may be ready only after the screen has gone, hence the tested reference.
  modeLogin->ConnectBattleMode(Mutiplayer::MutiplayerMode::CustomMatch, [self = Ref(this)] {
    if (self) self->OnRequestRoomList();
  });
}

void MultiPlayerJoinRoomHandler::OnRequestRoomList() {
  // Hides the refresh button too, which returns when the handler reports a list or, after its 10
  // seconds, none.
  roomlist->WaittingForLogin(IsLogined());
  waitingRoomHandler->RequestRoomList();
}

void MultiPlayerJoinRoomHandler::CreatRoom() {
  // Called when the popup is filled in, long after this method has returned, so the screen is
  // tested again.
  const auto create = [self = Ref(this)](const std::string& name, const std::string& password) {
    if (self) self->OnCreateRoom(name, password);
  };
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::JoinAndCreateRoomPopUp,
      RequestJoinAndCreate(RequestJoinAndCreate::Create(create), JoinAndCreateController::TYPE::CREATE));
  Online::LogEventOnlineNormal(Online::ONLINEMODE_CM_CREATEROOM_CLICK);
}

void MultiPlayerJoinRoomHandler::JoinRoom() {
  const auto join = [self = Ref(this)](int number, const std::string& password) {
    if (!self) return;
    // The popup gives a number and the handler takes text: 1001 becomes "1001".
    self->OnJoinCustomRoom(std::to_string(number), password);
    AnalyticsHelper::Instance().LogNormalAnalytic("MP_Custom_Joinroom");
  };
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::JoinAndCreateRoomPopUp,
      RequestJoinAndCreate(RequestJoinAndCreate::Join(join), JoinAndCreateController::TYPE::JOIN));
  Online::LogEventOnlineNormal(Online::ONLINEMODE_CM_JOINROOM_CLICK);
}

void MultiPlayerJoinRoomHandler::OnCreateRoom(const std::string& name, const std::string& password) {
  // If the room opens, OpenRoomLobby moves the location on to in_room_cm; a refusal leaves it as
  // set here.
  Online::SetCurrentLocation(Online::LOCATION::create_room_cm);
  waitingRoomHandler->CreateGameRoom(name, password);
}
void MultiPlayerJoinRoomHandler::OnJoinCustomRoom(const std::string& id, const std::string& password) {
  Online::SetCurrentLocation(Online::LOCATION::join_room_cm);
  // Does nothing while an earlier request is still open, so a second tap on a row doesn't start a
  // second join.
  waitingRoomHandler->JoinGameRoom(id, password);
}

void MultiPlayerJoinRoomHandler::GoExitBtnTap() {
  AnalyticsHelper::Instance().LogOnline("MP Player Leave Room");
  modeLogin->SwitchSceneWithAB_MoveOnlineTo_MM();
  Online::LogEventOnlineWithResult(Online::ONLINEMODE_CM_SEARCHINGPLAYER, Online::STATE_EVENT::exit);
}

void MultiPlayerJoinRoomHandler::OnKeyBack() {
  // A press during IsWaiting is ignored without setting the flag, so the key still works
  // afterwards.
  if (isBackClicked || Cantrels::SceneManager::Instance()->IsWaiting()) return;
  isBackClicked = true;
  GoExitBtnTap();
}

Routine CreateRoomButton::Appear() {
  constexpr float kAppears = 0.5f;  // seconds
  // Up before the first wait, or touches would get through until the button is seen.
  blockScreen->SetActive(true);
  const auto isSeen = [this] { return btnRect->IsActiveInHierarchy(); };
  // The half second counts from the moment the button is active together with its parents. If that
  // is 2 seconds after enabling, the block lasts 2.5 seconds.
  co_await Until(isSeen);
  co_await Seconds(kAppears);
  blockScreen->SetActive(false);
}
