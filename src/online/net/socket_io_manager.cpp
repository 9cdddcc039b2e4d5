/*
 * Owns the connection to the battle server and shares out what arrives by it. Connect makes the
 * client and hooks up its events; requests leave as "request", and Ask leads each answer back to
 * the callback of that request. Pushes arrive in OnMessage, which brings the shared state up to
 * date before it fires the matching event, so listeners read the new state. Initialize has to run
 * before Connect, because the client gets its settings when it is made.
 */
#include "online/net/socket_io_manager.h"

#include "base/net/web_utils.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "online/net/battle_session.h"

DESCRIBE(Mutiplayer::SocketIOManager) {}

namespace Mutiplayer {

// The configuration must be loaded by now: both pointers are followed without a check.
ConfigSocketClient::ConfigSocketClient() : url(ConfigManager::Instance()->configsFrb->newBattleUrl) {}

void SocketIOManager::Initialize(ConfigSocketClient config) {
  // Tests the old flag and sets it in one step: the first settings stay, and later ones are
  // ignored.
  if (std::exchange(isInit, true)) return;
  m_config = std::move(config);
  constexpr std::string_view kLive = ":6969", kDevelopers = ":6968";
  const size_t port = m_config.url.find(kLive);
  // With this preference at 1, "host:6969" becomes "host:6968". An address without the first port
  // stays as it is.
  if (port != std::string::npos && preferences().GetInt("gm_battle_mode") == 1) {
    m_config.url.replace(port, kLive.size(), kDevelopers);
  }
}

void SocketIOManager::Connect(MutiplayerMode wanted) {
  // An existing client is kept with its settings, so a second call changes the mode and asks it to
  // connect again. After Close a new one is made.
  if (!client) {
    client = std::make_unique<engine::SocketIo>(
        engine::SocketIo::Settings{.url = m_config.url,
                                   .reconnectDelay = double(m_config.reconnectDelay),
                                   .reconnectionAttempts = m_config.reconnectionAttempts,
                                   .ackExpirationTime = m_config.ackExpirationTime,
                                   .pingInterval = m_config.pingInterval,
                                   .pingTimeout = m_config.pingTimeout});
    // OnConnected is an event, not a method, hence the lambda that fires it.
    client->onOpen.Add(this, [this] { OnConnected(); });
    client->onEvent.Add(this, &SocketIOManager::OnMessage);
    client->onClose.Add(this, &SocketIOManager::OnLost);
  }
  mode = wanted;
  client->Connect();
}

void SocketIOManager::OnLost() {
  // Listeners come first, while the room and the sid are still there; Close then clears them.
  OnDisconnected();
  Close();
}

void SocketIOManager::Close() {
  // Makes a repeated call harmless, such as the one in OnLost after a listener has already closed.
  // The settings and the mode survive, so Connect can start anew.
  if (!client) return;
  client.reset();
  isLogin = false;
  sid.clear();
  Room = nullptr;
}

void SocketIOManager::Emit(engine::Json request) {
  if (IsConnected()) client->Emit("request", std::move(request));
}

void SocketIOManager::Emit(engine::Json request, Answered answered) {
  Ask(std::move(request), [answered = std::move(answered)](const engine::Json& reply) {
    // Called unchecked, so whoever asks must pass a function that isn't empty.
    answered(ResponseType(int(reply["result_code"].AsInt())), reply);
  });
}

void SocketIOManager::Ask(engine::Json request, std::function<void(const engine::Json&)> answered) {
  if (!IsConnected()) return;
  client->Emit("request", std::move(request),
               [answered = std::move(answered)](const engine::Json& arguments) {
                 // The acknowledgement is a list whose first element is the reply. If the list is
                 // empty, the asker hears nothing.
                 if (!arguments.empty()) answered(arguments[0]);
               });
}

Routine SocketIOManager::CheckInternetConnection(std::function<void(bool)> callback) {
  return WebUtils::CheckInternet(std::move(callback));
}

void SocketIOManager::OnMessage(const std::string& event, const engine::Json& push) {
  if (event != "message" || !push.Find("type")) return;
  const auto type = MessageTypeFromServer(int(push["type"].AsInt()));
  // After JoinQuickMatch there is no room yet, so the first push with a type creates the one that
  // the data goes into.
  if (!Room) Room = std::make_shared<RoomServerData>();
  const std::shared_ptr<RoomServerData> room = Room;  // who hears of it may leave it
  // Writes the push into the room before telling of it, so each listener sees the same updated
  // object.
  const auto tellRoom = [&](const Event<RoomServerData&>& news) {
    room->AppendJsonObject(push);
    news(*room);
  };
  switch (type) {
    case MessageTypeFromServer::OnRoomInfoStatus: return tellRoom(OnRoomInfoStatus);
    case MessageTypeFromServer::OnRoomMove2GamePlay: return tellRoom(OnRoomMove2GamePlay);
    case MessageTypeFromServer::OnRoomChangedMode: return tellRoom(OnRoomChangedMode);
    case MessageTypeFromServer::OnRoomSyncStatus: return tellRoom(OnRoomSyncStatus);
    case MessageTypeFromServer::OnRoomSyncBehavior: return tellRoom(OnRoomSyncBehavior);
    case MessageTypeFromServer::OnRoomFinish: return tellRoom(OnRoomFinish);
    case MessageTypeFromServer::OnRoomReadyToPlay: return OnRoomReadyToPlay();
    case MessageTypeFromServer::OnRoomErrorToPlay: return OnRoomErrorToPlay();
    case MessageTypeFromServer::OnServerMaintain: return OnServerMaintain();
    case MessageTypeFromServer::OnRoomResetSong: return OnRoomResetSong();
    case MessageTypeFromServer::OnRoomChat:
      // A chat line needs both keys, and outside the test group for chat it is dropped.
      if (!push.Find("sid") || !push.Find("content")) return;
      if (ABTestManager::Instance()->IsInCustomMatchChat())
        OnRoomChat(push["sid"].AsText(), OnOneLine(push["content"].AsText()));
      return;
    case MessageTypeFromServer::OnRoomEmo:
      if (push.Find("sid") && push.Find("emo")) OnRoomEmo(push["sid"].AsText(), int(push["emo"].AsInt()));
      return;
    case MessageTypeFromServer::OnPlayerWasKicked:
      // Cleared before the event, so listeners that ask for the room already find none. A push
      // without a reason counts as RoomClosed.
      Room = nullptr;
      return OnPlayerWasKicked(ReasonKickOut(int(push["reason"].AsInt(int(ReasonKickOut::RoomClosed)))));
    case MessageTypeFromServer::OnRoomUpdateSongInfo: {
      // A fresh record, so nothing of the former song shows through where the push is silent.
      const auto song = std::make_shared<DataSongInfor>();
      song->AppendJsonObject(push);
      // A song that fails the check isn't passed on: the room is left without one, and listeners
      // hear of a reset instead.
      room->songData = song->IsSafe() ? song : nullptr;
      return room->songData ? OnRoomUpdateSongInfo(*song) : OnRoomResetSong();
    }
    case MessageTypeFromServer::OnReported:
      // The seconds and the moment they were told belong together, as the end follows from both:
      // 60 told at 1000 last until 1060. OnReported fires even if there is no player or no
      // banTime.
      if (const auto& player = battleSession().CurrentBattleUser; player && push.Find("banTime")) {
        player->banTime = int(push["banTime"].AsInt());
        battleSession().timeSinceLoginBM = Time().RealTime();
      }
      return OnReported();
    case MessageTypeFromServer::Unknow: return;
  }
}

}  // namespace Mutiplayer
