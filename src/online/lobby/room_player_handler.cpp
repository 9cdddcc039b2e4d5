/*
 * Sends the player's requests for the room list, for a new room and for entering one, and sees
 * them through to an answer, a refusal or silence. Creating and joining share one path: Begin
 * locks out a second request and starts a clock, AnswerTo makes the callback, and OnAnswer or
 * OnNoAnswer calls End before going on to the lobby or a message. The list has a clock of its own
 * and doesn't take the lock.
 */
#include "online/lobby/room_player_handler.h"

#include "analytics/analytics_helper.h"
#include "config/text/localization.h"
#include "navigation/scene_manager.h"
#include "online/lobby/join_and_create_controller.h"
#include "online/lobby/lobby_message.h"
#include "online/lobby/online_analytic_helper.h"
#include "online/net/battle_session.h"
#include "session/developer_values.h"

using namespace Mutiplayer;
using Orvane::Utils::AnalyticsHelper;
using Online = OnlineAnalyticHelper;

DESCRIBE(RoomPlayerHandler) {
  field("modeLogin", &RoomPlayerHandler::modeLogin).Required();
  // May be missing, so RequestRoomList tests it before use.
  field("roomNum", &RoomPlayerHandler::roomNum);
}

namespace {

constexpr double kServerMayTake = 10;  // seconds

}  // namespace

const char* WhyNoRoom(ResponseType code) {
  switch (code) {
    case ResponseType::Room_Not_Exist: return "437";
    case ResponseType::Room_Playing: return "433";
    case ResponseType::Room_Full: return "432";
    case ResponseType::Wrong_Password: return "819";
    default: return "438";
  }
}

void TellNoRoom(ClientHandler& asked, ResponseType code) {
  // Relies on the order of the enumerators: codes from Room_Not_Exist to Wrong_Password are
  // reported as they are, others as Unknow.
  const bool isKnown = code >= ResponseType::Room_Not_Exist && code <= ResponseType::Wrong_Password;
  // The request type is copied now, as another request may have replaced it when the check comes
  // back.
  asked.CheckInternet([known = isKnown ? code : ResponseType::Unknow, request = asked.currentRequestType](
                          bool isOnline) { Online::LogEventOnlineError(known, request, "", isOnline); });
}

void OpenRoomLobby(const RoomServerData& room, const char* event) {
  Online::SetCurrentLocation(Online::LOCATION::in_room_cm);
  if (room.list_player_view.size() == 1) AnalyticsHelper::Instance().LogOnline("MP Room");
  Online::LogEventOnlineWithResult(event, Online::STATE_EVENT::successful);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::Lobby, ROOM_TYPE::NORMAL);
}

// ---- The list

void RoomPlayerHandler::RequestRoomList(bool saysFailure) {
  const auto tell = [this, saysFailure](const std::shared_ptr<ListServerRoom>& rooms) {
    listPatience_.Stop();
    // Silent while the player creates or joins a room, since that request brings its own message.
    if (!rooms && saysFailure && !userAction) ShowBattleMessage(Localization::Get("438"));
    if (roomNum) roomNum->object().SetActive(developerValues().isShowDebugLine);
    if (rooms && roomNum) roomNum->SetText(std::to_string(rooms->room_list.size()));
    listed(rooms);
  };
  listPatience_.Stop();
  listPatience_ = CallLater(kServerMayTake, [tell] { tell(nullptr); }, {.owner = this});
  GetAvailableRoomList([self = Ref(this), tell](const std::shared_ptr<ListServerRoom>& rooms) {
    // tell stops the clock, so an answer that comes after the 10 seconds finds it dead and is
    // dropped. Testing self here, and owning the clock above, is what lets tell hold a bare
    // pointer.
    if (self && self->listPatience_.IsAlive())
      tell(ResponseType(rooms->result_code) == ResponseType::Ok ? rooms : nullptr);
  });
}

// ---- Into a room

void RoomPlayerHandler::CreateGameRoom(const std::string& name, const std::string& password) {
  // Begin has to come first, because AnswerTo copies the number that Begin raises.
  if (Begin(Way::Create)) CreateRoom(name, password, AnswerTo(Way::Create, password));
}
void RoomPlayerHandler::JoinGameRoom(const std::string& id, const std::string& password) {
  if (!Begin(Way::Join)) return;
  // Set only once Begin agrees, or a call that is turned away would change the room AskPassword
  // asks for.
  joining_ = id;
  JoinRoom(id, password, AnswerTo(Way::Join, password));
}

bool RoomPlayerHandler::Begin(Way way) {
  if (userAction) return false;
  userAction = true;
  ++asked_;
  patience_ = CallLater(kServerMayTake, [this, way] { OnNoAnswer(way); }, {.owner = this});
  waiting(true);
  return true;
}
void RoomPlayerHandler::End() {
  patience_.Stop();
  // Also called with no request under way; listeners then hear nothing.
  if (std::exchange(userAction, false)) waiting(false);
}

ClientHandler::Answered RoomPlayerHandler::AnswerTo(Way way, const std::string& password) {
  return [self = Ref(this), way, password, asked = asked_](ResponseType code) {
    if (!self) return;
    // Say request 1 is ended by OnNoAnswer after 10 seconds. An Ok at 12 seconds isn't heard, and
    // the room is left again. If request 2 is under way by then, the numbers differ and the late
    // answer does nothing.
    const bool isHeard = self->userAction && self->asked_ == asked;
    if (isHeard) return self->OnAnswer(way, code, password);
    // The player was told that it failed, and doesn't want to sit there.
    if (code == ResponseType::Ok && !self->userAction) self->LeaveRoom({});
  };
}

void RoomPlayerHandler::OnAnswer(Way way, ResponseType code, const std::string& password) {
  // Comes before the rest, so that the waiting is over and a new request is let through.
  End();
  // Ok without a room is a refusal too; for a join, WhyNoRoom then gives its general text.
  if (code != ResponseType::Ok || !Room()) return OnRefused(way, code);
  if (way == Way::Join) battleSession().CurrentRoomBattlePass = password;
  EnterLobby(way);
}

void RoomPlayerHandler::EnterLobby(Way way) {
  const auto scenes = Cantrels::SceneManager::Instance();
  if (scenes->HasPopup()) scenes->CloseScene();  // opened meanwhile
  OpenRoomLobby(*Room(),
                way == Way::Join ? Online::ONLINEMODE_CM_JOINROOM : Online::ONLINEMODE_CM_CREATEROOM);
}

void RoomPlayerHandler::OnRefused(Way way, ResponseType code) {
  if (way == Way::Create) {
    ShowBattleMessage(Localization::Get("850") + "\n{0}");
    return Online::LogEventOnlineWithResult(Online::ONLINEMODE_CM_CREATEROOM, Online::STATE_EVENT::fail);
  }
  TellNoRoom(*this, code);
  const auto askAgain = [self = Ref(this)] {
    if (self) self->AskPassword();
  };
  // Only a wrong password leads to another try; other refusals end with the message.
  ShowBattleMessage(Localization::Get(WhyNoRoom(code)),
                    code == ResponseType::Wrong_Password ? std::function<void()>(askAgain) : nullptr);
  Online::LogEventOnlineWithResult(Online::ONLINEMODE_CM_JOINROOM, Online::STATE_EVENT::fail);
}

void RoomPlayerHandler::AskPassword() {
  // Keeps its own copy of the id, so the password goes to the room it was asked for.
  JoinAndCreateController::AskPassword([self = Ref(this), id = joining_](const std::string& password) {
    if (self) self->JoinGameRoom(id, password);
  });
}

void RoomPlayerHandler::OnNoAnswer(Way way) {
  End();
  ShowBattleMessage(Localization::Get("438"));
  Online::LogEventOnlineWithResult(
      way == Way::Join ? Online::ONLINEMODE_CM_JOINROOM : Online::ONLINEMODE_CM_CREATEROOM,
      Online::STATE_EVENT::fail);
  RequestRoomList(false);  // one message is enough
}

// ---- The end of the connection

void RoomPlayerHandler::OnDisabled() {
  ClientHandler::OnDisabled();
  listPatience_.Stop();
  End();
}

void RoomPlayerHandler::OnDisconnected() {
  listPatience_.Stop();
  End();
  if (!isLogin()) return;  // the login says it
  UnregisterEvent();
  modeLogin->TellLost();
}

// Unlike a lost connection, this is passed on to modeLogin whether or not the player is logged in.
void RoomPlayerHandler::OnServerMaintain() {
  listPatience_.Stop();
  End();
  UnregisterEvent();
  modeLogin->GiveUp("193");
}
