#pragma once

#include "base/bus/singletons.h"
#include "engine/net/socket_io.h"
#include "online/net/battle_records.h"

namespace Mutiplayer {

struct ConfigSocketClient {
  ConfigSocketClient();

  std::string url;                 // of the battle server; "" without one
  int reconnectDelay = 5;          // seconds
  float ackExpirationTime = 1800;  // the same
  float pingInterval = 25, pingTimeout = 60;
  int reconnectionAttempts = 0;
};

// The one connection to the battle server, and what all online screens know by it. They reach it through a
// ClientHandler.
class SocketIOManager : public MonoSingleton<SocketIOManager> {
 public:
  std::shared_ptr<RoomServerData> Room;  // where the player is, or none
  std::string sid;                       // of the login
  MutiplayerMode mode = MutiplayerMode::QuickMatch;
  bool isLogin = false;

  Event<> OnConnected, OnReconnected, OnDisconnected;
  Event<RoomServerData&> OnRoomInfoStatus;
  Event<std::string, std::string> OnRoomChat;  // who, and what
  Event<ReasonKickOut> OnPlayerWasKicked;
  Event<RoomServerData&> OnRoomMove2GamePlay, OnRoomChangedMode;
  Event<DataSongInfor&> OnRoomUpdateSongInfo;
  Event<> OnRoomResetSong;
  Event<RoomServerData&> OnRoomSyncStatus;
  Event<> OnRoomReadyToPlay;
  Event<RoomServerData&> OnRoomSyncBehavior;
  Event<> OnRoomErrorToPlay;
  Event<RoomServerData&> OnRoomFinish;
  Event<> OnServerMaintain, OnReported;
  Event<std::string, int> OnRoomEmo;  // who, and which

  void OnCreated() override { TestInit(); }
  void TestInit() { Initialize(ConfigSocketClient()); }
  void Initialize(ConfigSocketClient config);  // once

  bool IsConnected() const { return isInit && client && client->IsOpen(); }
  void Connect(MutiplayerMode mode);  // OnConnected tells of success
  void Close();

  // Requests. While it isn't connected they are lost, and their answers with them.
  using Answered = std::function<void(ResponseType, const engine::Json& reply)>;
  void Emit(engine::Json request);
  void Emit(engine::Json request, Answered answered);
  void Emit(const IBaseRequest& request) { Emit(request.ToJsonObject()); }
  template <class Reply>
  void Emit(engine::Json request, std::function<void(const std::shared_ptr<Reply>&)> answered) {
    Ask(std::move(request), [answered = std::move(answered)](const engine::Json& object) {
      const auto reply = std::make_shared<Reply>();
      reply->AppendJsonObject(object);
      answered(reply);
    });
  }
  template <class Reply>
  void Emit(const IBaseRequest& request, std::function<void(const std::shared_ptr<Reply>&)> answered) {
    Emit<Reply>(engine::Json::Object({{"type", request.type}, {"data", request.ToJsonObject()}}),
                std::move(answered));
  }

  Routine CheckInternetConnection(std::function<void(bool)> callback);

 private:
  void Ask(engine::Json request, std::function<void(const engine::Json& reply)> answered);
  void OnMessage(const std::string& event, const engine::Json& push);
  void OnLost();

  std::unique_ptr<engine::SocketIo> client;
  ConfigSocketClient m_config;
  bool isInit = false;
};

}  // namespace Mutiplayer
