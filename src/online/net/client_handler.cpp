/*
 * Turns the wishes of a screen into JSON requests and writes their answers into the state that
 * SocketIOManager holds for all screens. Requests that expect no answer go through Send, and those
 * of the host first pass MayAsHost. The others hand the manager a callback that reaches the shared
 * state through the static manager() and doesn't capture the handler. Pushes of the server take
 * another way: ForEachEvent pairs events of the manager with virtual methods, and registering and
 * unregistering walk that same list.
 */
#include "online/net/client_handler.h"

#include "config/country/geo_location_manager.h"
#include "playerdata/player_data_service.h"
#include "rankings/seasons/api_ranking_controller.h"

namespace Mutiplayer {
namespace {

// An empty std::function throws when it is called, so this check is what lets a caller pass none.
void Tell(const ClientHandler::Answered& answered, ResponseType code) {
  if (answered) answered(code);
}

}  // namespace

bool ClientHandler::IsOwner() const {
  return Room() && Room()->owner == Sid();
}

// Null outside a room. In one, the player is looked up by the sid that Login stored.
std::shared_ptr<ServerPlayerView> ClientHandler::GetCurrentPlayer() const {
  return Room() ? Room()->GetPlayer(Sid()) : nullptr;
}

void ClientHandler::CheckInternet(std::function<void(bool)> callback) {
  StartRoutine(manager().CheckInternetConnection([callback = std::move(callback)](bool isOnline) {
    if (callback) callback(isOnline);
  }));
}

// Null data leaves the key out: Ready2Play sends its type alone, while SyncScore(0) still sends
// "data" with 0, as a number isn't null.
engine::Json ClientHandler::Envelope(RequestType type, engine::Json data) {
  currentRequestType = type;
  engine::Json request = engine::Json::Object({{"type", int(type)}});
  if (!data.IsNull()) request.Set("data", std::move(data));
  return request;
}

void ClientHandler::Send(RequestType type, engine::Json data) {
  manager().Emit(Envelope(type, std::move(data)));
}

// A refusal is only logged. It comes before Envelope is called, so nothing is sent and
// currentRequestType stays as it was.
bool ClientHandler::MayAsHost() const {
  if (!IsOwner()) LogWarning("this feature for HOST only");
  return IsOwner();
}

void ClientHandler::SendAsHost(RequestType type, engine::Json data) {
  if (MayAsHost()) Send(type, std::move(data));
}

// The record's own JSON is the whole message here. The overload with an answer puts it under
// "data", beside the type.
void ClientHandler::SendMessage2Server(const IBaseRequest& request) {
  currentRequestType = RequestType(request.type);
  manager().Emit(request);
}

void ClientHandler::Login(
    ServerPlayerView& player,
    std::function<void(ResponseType, const std::shared_ptr<ServerPlayerView>&)> answered) {
  // The message takes its type from the record, so it must be set before sending. The player is
  // turned into JSON during this call and needn't outlive it; the reply is a record of its own.
  player.type = int(RequestType::Login);
  SendMessage2Server<ServerPlayerView>(player, [answered = std::move(answered)](const auto& reply) {
    const auto code = ResponseType(reply->result_code);
    if (code == ResponseType::Ok) {
      // Set before the caller hears of it, because IsOwner and GetCurrentPlayer compare with this
      // sid. After a refusal both stay as they were.
      manager().isLogin = true;
      manager().sid = reply->sid;
    }
    if (answered) answered(code, reply);
  });
}

void ClientHandler::GetAvailableRoomList(
    std::function<void(const std::shared_ptr<ListServerRoom>&)> answered) {
  // No code is checked and no shared state changes here: the caller gets the list as it was read.
  SendMessage2Server<ListServerRoom>(DefaultRequest(RequestType::RequestRoomList),
                                     [answered = std::move(answered)](const auto& rooms) {
                                       if (answered) answered(rooms);
                                     });
}

void ClientHandler::Enter(RequestType type, engine::Json data, Answered answered) {
  manager().Emit<RoomServerData>(
      Envelope(type, std::move(data)),
      [answered = std::move(answered)](const std::shared_ptr<RoomServerData>& room) {
        const auto code = ResponseType(room->result_code);
        // Stored before Tell, so that the caller can already use Room() and IsOwner() in its
        // callback. If the server refuses, the former room stays.
        if (code == ResponseType::Ok) manager().Room = room;
        Tell(answered, code);
      });
}

void ClientHandler::CreateRoom(const std::string& name, const std::string& password, Answered answered) {
  Enter(RequestType::CreateRoom, engine::Json::Object({{"room_name", name}, {"password", password}}),
        std::move(answered));
}

void ClientHandler::JoinRoom(const std::string& id, const std::string& password, Answered answered) {
  Enter(RequestType::JoinRoom, engine::Json::Object({{"unique_id", id}, {"password", password}}),
        std::move(answered));
}

void ClientHandler::LeaveRoom(Answered answered) {
  // Without a room there is no id to send, and answered isn't called either.
  if (!Room()) return LogError("Room null");
  manager().Emit<RoomServerData>(
      Envelope(RequestType::LeaveRoom, engine::Json::Object({{"unique_id", Room()->unique_id}})),
      [answered = std::move(answered)](const std::shared_ptr<RoomServerData>& reply) {
        const auto code = ResponseType(reply->result_code);
        // The room is given up when the server agrees, not when the player asks. The reply is read
        // for its code alone.
        if (code == ResponseType::Ok) manager().Room = nullptr;
        Tell(answered, code);
      });
}

void ClientHandler::FetchDataRoom(Answered answered) {
  manager().Emit(Envelope(RequestType::FetchRoom),
                 [answered = std::move(answered)](ResponseType code, const engine::Json& reply) {
                   if (code == ResponseType::Ok) {
                     // A new object, not an update of the old one: what the reply leaves out falls
                     // back to its default, and whoever kept the old room or its players no longer
                     // sees changes.
                     const auto room = std::make_shared<RoomServerData>();
                     room->AppendJsonObject(reply);
                     manager().Room = room;
                   }
                   Tell(answered, code);
                 });
}

void ClientHandler::ChangeAutoMode(bool on, Answered answered) {
  // Who isn't the host gets no answer at all, not even an error code.
  if (!MayAsHost()) return;
  manager().Emit(Envelope(RequestType::AutoPlay, on),
                 [answered = std::move(answered)](ResponseType code, const engine::Json& reply) {
                   // The room may have gone while the answer was on its way, by a kick or a lost
                   // connection. Unlike FetchDataRoom this updates the same object, so pointers to
                   // it stay current.
                   if (code == ResponseType::Ok && manager().Room) manager().Room->AppendJsonObject(reply);
                   Tell(answered, code);
                 });
}

void ClientHandler::JoinQuickMatch() {
  // The old room must go first: the next push with a type then finds none, and
  // SocketIOManager::OnMessage makes a fresh one for it instead of mixing two rooms.
  manager().Room = nullptr;
  Send(RequestType::JoinQuickMatch);
}

void ClientHandler::Chat(const std::string& text) {
  Send(RequestType::Chat, engine::Json::Object({{"content", text}}));
}
void ClientHandler::Ready2Play() {
  Send(RequestType::Ready2Play);
}
// The data is the bare number, not an object with a key; PlayerDie and ShowEmo do the same.
void ClientHandler::SyncScore(int score) {
  Send(RequestType::SyncScore, score);
}
void ClientHandler::PlayerDie(int score) {
  Send(RequestType::PlayerMiss, score);
}
void ClientHandler::ShowEmo(int index) {
  Send(RequestType::Emoticon, index);
}

void ClientHandler::KickOut(const std::string& sid) {
  SendAsHost(RequestType::KickOut, sid);
}
void ClientHandler::ChooseSong(const DataSongInfor& song) {
  SendAsHost(RequestType::ChooseSong, song.ToJsonObject());
}
void ClientHandler::ResetRoomSong() {
  SendAsHost(RequestType::ResetSong);
}
void ClientHandler::Move2GamePlay() {
  SendAsHost(RequestType::Move2GamePlay);
}

void ClientHandler::ReportUser(const std::string& userId, const std::string& roomId, const std::string& sid) {
  // The report needs all three ids; with one of them empty it is dropped silently.
  if (userId.empty() || roomId.empty() || sid.empty()) return;
  Send(RequestType::ReportUser,
       engine::Json::Object({{"user_id", userId}, {"room_id", roomId}, {"sid", sid}}));
}

void ClientHandler::UpdateProfile(int elo, int win, int lose, bool isFullUpdate) {
  engine::Json data = engine::Json::Object({{"elo", elo}, {"win", win}, {"lose", lose}});
  PlayerDataModel& profile = Profile();
  // A full update needs an account too: with an empty facebook_id, even isFullUpdate sends just
  // elo, win and lose.
  if (isFullUpdate && !profile.facebook_id.empty()) {
    APIRankingController& ranking = *APIRankingController::Instance();
    data.Set("user_id", profile.facebook_id);
    data.Set("user_name", profile.facebook_name);
    data.Set("crown", profile.GetTotalCrown());
    data.Set("level", profile.Level());
    data.Set("country", GeoLocationManager::GetCountryCode());
    data.Set("battleRank", ranking.GetLastRank());
    data.Set("avatarType", ranking.Avatar());
    data.Set("avatarFrameType", ranking.Frame());
    data.Set("avatarFrameSubType", ranking.SubFrame());
    data.Set("platform", "android");
  }
  Send(RequestType::UpdateProfile, std::move(data));
}

// A template because the events differ in their arguments. The pointers name virtual methods, so a
// call through them lands in the override of the actual screen. A new event needs its line here,
// or no screen hears it by its method.
template <class Do>
void ClientHandler::ForEachEvent(Do act) {
  SocketIOManager& news = manager();
  act(news.OnConnected, &ClientHandler::OnConnected);
  act(news.OnDisconnected, &ClientHandler::OnDisconnected);
  act(news.OnRoomInfoStatus, &ClientHandler::OnRoomInfoStatus);
  act(news.OnRoomChat, &ClientHandler::OnRoomChat);
  act(news.OnPlayerWasKicked, &ClientHandler::OnPlayerWasKicked);
  act(news.OnRoomMove2GamePlay, &ClientHandler::OnRoomMove2GamePlay);
  act(news.OnRoomChangedMode, &ClientHandler::OnRoomChangedMode);
  act(news.OnRoomUpdateSongInfo, &ClientHandler::OnRoomUpdateSongInfo);
  act(news.OnRoomResetSong, &ClientHandler::OnRoomResetSong);
  act(news.OnReported, &ClientHandler::OnReported);
  act(news.OnRoomSyncStatus, &ClientHandler::OnRoomSyncStatus);
  act(news.OnRoomReadyToPlay, &ClientHandler::OnRoomReadyToPlay);
  act(news.OnRoomSyncBehavior, &ClientHandler::OnRoomSyncBehavior);
  act(news.OnRoomErrorToPlay, &ClientHandler::OnRoomErrorToPlay);
  act(news.OnRoomFinish, &ClientHandler::OnRoomFinish);
  act(news.OnRoomEmo, &ClientHandler::OnRoomEmo);
  act(news.OnServerMaintain, &ClientHandler::OnServerMaintain);
}

void ClientHandler::RegisterEvent() {
  // Removing first keeps a second call from adding the handlers twice, which would run each of
  // them twice per push.
  UnregisterEvent();
  ForEachEvent([this](auto& event, auto handler) { event.Add(this, handler); });
}

void ClientHandler::UnregisterEvent() {
  // Without a manager there is nothing to remove from, and ForEachEvent would go straight through
  // Instance().
  if (!SocketIOManager::IsInstanceValid()) return;
  ForEachEvent([this](auto& event, auto handler) { event.Remove(this, handler); });
}

}  // namespace Mutiplayer
