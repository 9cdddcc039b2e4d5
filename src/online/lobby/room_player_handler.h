#pragma once

#include "online/lobby/battle_mode_login.h"
#include "ui/text/text_orv.h"

// Asks the server for rooms, and leads into one: the player's own, or somebody else's.
class RoomPlayerHandler : public Mutiplayer::ClientHandler {
 public:
  Ref<BattleModeLogin> modeLogin;
  Ref<TextOrv> roomNum;                                              // how many there are, for developers
  Event<const std::shared_ptr<Mutiplayer::ListServerRoom>&> listed;  // none: there is no answer
  Event<bool> waiting;                                               // for an answer, or no longer

  void RequestRoomList(bool saysFailure = true);
  void CreateGameRoom(const std::string& name, const std::string& password);
  void JoinGameRoom(const std::string& id, const std::string& password);
  bool IsLogined() const { return IsConnected() && isLogin(); }
  bool HasUserAction() const { return userAction; }  // nobody can ask for another room meanwhile

  void OnDisabled() override;
  void OnDisconnected() override;
  void OnServerMaintain() override;

 private:
  enum class Way : uint8_t { Create, Join };
  bool Begin(Way way);
  void End();
  Answered AnswerTo(Way way, const std::string& password);
  void OnAnswer(Way way, Mutiplayer::ResponseType code, const std::string& password);
  void OnNoAnswer(Way way);
  void OnRefused(Way way, Mutiplayer::ResponseType code);
  void AskPassword();
  void EnterLobby(Way way);

  bool userAction = false;
  std::string joining_;  // the room's id or number
  uint32_t asked_ = 0;   // counts the requests: who answers too late is no longer heard
  DelayedCall patience_, listPatience_;
};

// The text for who doesn't get into a room.
const char* WhyNoRoom(Mutiplayer::ResponseType code);
// Counts that, with the request it answers and whether the device is online.
void TellNoRoom(Mutiplayer::ClientHandler& asked, Mutiplayer::ResponseType code);
// To the seats of the room that the player has entered; `event` counts it.
void OpenRoomLobby(const Mutiplayer::RoomServerData& room, const char* event);
