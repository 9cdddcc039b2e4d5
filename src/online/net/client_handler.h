/*
 * Gives a screen its view of the battle: short questions read the state of the one
 * SocketIOManager, requests go out through it, and its pushes come in as virtual methods with
 * empty bodies. A screen overrides those it cares about. The handler itself keeps no battle state
 * except the type of its latest request.
 */
#pragma once

#include "online/net/socket_io_manager.h"

namespace Mutiplayer {

// The base of every online screen: asks the battle server, and hears what it tells while it is enabled. All
// of them see the same room. An answer reaches the shared state first, then who asked; without a connection
// it never comes.
class ClientHandler : public Component {
 public:
  // Set before the connection is checked, so it may name a request that was lost.
  RequestType currentRequestType{};  // of the latest request

  // A reference to the manager's own pointer, which a push or an answer can empty or replace. Copy
  // it to hold on to one room.
  const std::shared_ptr<RoomServerData>& Room() const { return manager().Room; }
  const std::string& Sid() const { return manager().sid; }
  MutiplayerMode mode() const { return manager().mode; }
  bool isLogin() const { return manager().isLogin; }
  bool IsConnected() const { return manager().IsConnected(); }
  bool IsOwner() const;  // the room's host
  std::shared_ptr<ServerPlayerView> GetCurrentPlayer() const;

  void Connect(MutiplayerMode mode) { manager().Connect(mode); }
  // Ends the connection for all screens, and the login and the room with it.
  void Close() { manager().Close(); }
  void CheckInternet(std::function<void(bool)> callback);

  using Answered = std::function<void(ResponseType)>;
  void Login(ServerPlayerView& player,
             std::function<void(ResponseType, const std::shared_ptr<ServerPlayerView>&)> answered);
  void GetAvailableRoomList(std::function<void(const std::shared_ptr<ListServerRoom>&)> answered);
  void CreateRoom(const std::string& name, const std::string& password, Answered answered);
  void JoinRoom(const std::string& id, const std::string& password, Answered answered);
  void LeaveRoom(Answered answered);
  void FetchDataRoom(Answered answered);
  void JoinQuickMatch();
  void Chat(const std::string& text);
  void Ready2Play();
  void SyncScore(int score);
  void PlayerDie(int score);
  void UpdateProfile(int elo, int win, int lose, bool isFullUpdate);
  void ReportUser(const std::string& userId, const std::string& roomId, const std::string& sid);
  void ShowEmo(int index);

  // For the host alone.
  void KickOut(const std::string& sid);
  void ChooseSong(const DataSongInfor& song);
  void ResetRoomSong();
  void ChangeAutoMode(bool on, Answered answered);
  void Move2GamePlay();

  void SendMessage2Server(const IBaseRequest& request);
  // Reply needs a default constructor and AppendJsonObject, as Emit makes one and fills it from
  // the answer. Here answered must not be empty: it is called unchecked.
  template <class Reply>
  void SendMessage2Server(const IBaseRequest& request,
                          std::function<void(const std::shared_ptr<Reply>&)> answered) {
    currentRequestType = RequestType(request.type);
    manager().Emit<Reply>(request, std::move(answered));
  }
  void Replay() {}

  // A screen that overrides OnEnabled or OnDisabled must still call these, or it hears no pushes,
  // or goes on hearing them while disabled.
  void OnEnabled() override { RegisterEvent(); }
  void OnDisabled() override { UnregisterEvent(); }
  void RegisterEvent();
  void UnregisterEvent();

  virtual void OnConnected() {}
  virtual void OnReconnected() {}
  // Runs before the manager clears its state when the connection is lost, so Room() and Sid() can
  // still be read.
  virtual void OnDisconnected() {}
  // The room already contains the push. The reference is sure to last for this call alone, and
  // another listener may have left the room meanwhile, so Room() can differ from it.
  virtual void OnRoomInfoStatus(RoomServerData&) {}
  virtual void OnRoomMove2GamePlay(RoomServerData&) {}
  virtual void OnRoomChat(const std::string& /*sid*/, const std::string& /*content*/) {}
  // The manager has dropped the room before this, so a screen can't look up anything in Room()
  // here.
  virtual void OnPlayerWasKicked(ReasonKickOut) {}
  virtual void OnRoomChangedMode(RoomServerData&) {}
  virtual void OnRoomFinish(RoomServerData&) {}
  virtual void OnRoomEmo(const std::string& /*sid*/, int /*emo*/) {}
  virtual void OnRoomErrorToPlay() {}
  virtual void OnRoomReadyToPlay() {}
  virtual void OnRoomSyncBehavior(RoomServerData&) {}
  virtual void OnRoomSyncStatus(RoomServerData&) {}
  virtual void OnRoomUpdateSongInfo(DataSongInfor&) {}
  // Comes too in place of OnRoomUpdateSongInfo, when the song that was told fails
  // DataSongInfor::IsSafe.
  virtual void OnRoomResetSong() {}
  virtual void OnServerMaintain() {}
  virtual void OnReported() {}

 private:
  // Static, so the callbacks of requests can use it without holding the screen that asked.
  static SocketIOManager& manager() { return *SocketIOManager::Instance(); }
  engine::Json Envelope(RequestType type, engine::Json data = {});
  void Send(RequestType type, engine::Json data = {});
  void SendAsHost(RequestType type, engine::Json data = {});
  void Enter(RequestType type, engine::Json data, Answered answered);
  bool MayAsHost() const;
  template <class Do>
  void ForEachEvent(Do act);
};

}  // namespace Mutiplayer
