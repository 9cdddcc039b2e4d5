// All that can be said to a battle server, a button for each.

#include "devtools/samples/sample_desk.h"
#include "online/net/client_handler.h"

using namespace Mutiplayer;

// Turns a battle server's client into a page of buttons: a press calls a method of MMM, which
// passes fixed test data or a typed text on to ClientHandler. Answers come back through callbacks
// and the OnRoom overrides, and go to the sample log. Room() can be null, so it is checked before
// each use. The buttons stand in the order of a session, from connecting to disconnecting, but
// nothing here enforces it.
class MMM : public ClientHandler {
 public:
  std::string sidKickOut;
  std::string roomId = "1";  // the one to join
  int score = 0;
  MutiplayerMode mode = MutiplayerMode::CustomMatch;

  void ConnectSS() { Connect(mode); }
  void Loginqq();
  void CreateRoom();
  // The method hides the one of ClientHandler with the same name, so the call must name the class.
  // The same holds for the others that share a name.
  void LeaveRoom() { ClientHandler::LeaveRoom(Tell); }
  void JoinRoom();
  void GetRoomList();
  void Chatt() { Chat("Test message"); }
  void Ready2PlayM() { Ready2Play(); }
  void Move2GamePlaysss() { Move2GamePlay(); }
  void ChooseSong();
  void ChangeAutoMode();
  void JoinQuick() { JoinQuickMatch(); }
  void KickOutMMM() { KickOut(sidKickOut); }
  // Raised before it is sent, so the first press sends 1. PlayerDied shares the count: after three
  // scores it sends 4.
  void SyncScore() { ClientHandler::SyncScore(++score); }
  void PlayerDied() { PlayerDie(++score); }
  void ClosetSS() { Close(); }

  void OnRoomChat(const std::string& sid, const std::string& content) override {
    SampleLog("Message[CHAT] : " + sid + " : " + content);
  }
  void OnRoomMove2GamePlay(RoomServerData& room) override { SampleLog(room.ToJsonObject().Dump()); }
  void OnRoomUpdateSongInfo(DataSongInfor&) override {
    // Logs the song that the room holds, not the argument, and nothing while the room has none.
    if (Room() && Room()->songData) SampleLog(Room()->songData->ToJsonObject().Dump());
  }
  void OnRoomSyncStatus(RoomServerData&) override {
    if (Room()) SampleLog(Room()->ToJsonObject().Dump());
  }
  void OnPlayerWasKicked(ReasonKickOut reason) override { SampleLog(EnumName(reason)); }

 private:
  // Static, so it can serve as a callback that outlives the component.
  static void Tell(ResponseType result) { SampleLog(EnumName(result)); }
  // Brings its own space, to be put straight after a result; without a room it adds nothing.
  std::string RoomName() const { return Room() ? " " + Room()->room_name : ""; }
};
DESCRIBE(MMM) {
  field("sidKickOut", &MMM::sidKickOut);
  field("mode", &MMM::mode);
}

void MMM::Loginqq() {
  ServerPlayerView player;
  player.user_id = "test-player", player.user_name = "Test player";
  player.elo = 1000192, player.win = 1001, player.lose = 90, player.crown = 90, player.level = 80;
  player.country = "us";
  // Only the result is logged; the player that comes with it is ignored.
  Login(player, [](ResponseType result, const std::shared_ptr<ServerPlayerView>&) { Tell(result); });
}

void MMM::CreateRoom() {
  // The answer may come when the page is gone. The Ref lets the callback notice that, where a bare
  // `this` would dangle.
  ClientHandler::CreateRoom("Test room", "", [self = Ref(this)](ResponseType result) {
    if (!self) return;
    SampleLog(std::string(EnumName(result)) + self->RoomName());
    // A failed request may leave no room, hence the check. The id is what another window types
    // under "Which room".
    if (self->Room()) SampleLog("Another window joins it as room " + self->Room()->unique_id);
  });
}

void MMM::JoinRoom() {
  ClientHandler::JoinRoom(roomId, "testroom", [self = Ref(this)](ResponseType result) {
    if (self) SampleLog(std::string(EnumName(result)) + self->RoomName());
  });
}

void MMM::GetRoomList() {
  GetAvailableRoomList([](const std::shared_ptr<ListServerRoom>& list) {
    // Only the first room is named; an empty list leaves no line.
    if (!list->room_list.empty()) SampleLog(list->room_list[0]->room_name);
  });
}

void MMM::ChooseSong() {
  DataSongInfor song;
  song.songId = 552;
  song.songName = "Test song", song.author = "Test artist";
  song.mp3File = "https://example.com/test.mp3", song.midFile = "https://example.com/test.mid";
  ClientHandler::ChooseSong(song);
}

void MMM::ChangeAutoMode() {
  // The request is the opposite of the room's present mode, so it needs a room.
  if (!Room()) return;
  ClientHandler::ChangeAutoMode(!Room()->auto_mode, [self = Ref(this)](ResponseType) {
    // Reads the mode from the room once the answer is there, so the log tells what the client now
    // holds and not what was asked for.
    if (self && self->Room()) SampleLog(self->Room()->auto_mode ? "True" : "False");
  });
}

void LayBattle(SampleDesk& desk) {
  MMM& battle = desk.Add<MMM>();
  // `what` is copied into the button, as it ends with this call; `battle` is the component itself
  // and must outlive the button.
  const auto say = [&](const char* name, void (MMM::*what)()) {
    desk.Press(name, [&battle, what] { (battle.*what)(); });
  };
  say("Connect", &MMM::ConnectSS);
  say("Log in", &MMM::Loginqq);
  say("Create a room", &MMM::CreateRoom);
  InputField& room = desk.Type("Which room");
  // Starts with the preset id, so the button also works without typing.
  room.SetSilently(battle.roomId);
  desk.Press("Join that room", [&] {
    // Read at the press, so the latest text counts.
    battle.roomId = room.Text();
    battle.JoinRoom();
  });
  say("List the rooms", &MMM::GetRoomList);
  say("Leave the room", &MMM::LeaveRoom);
  say("Quick match", &MMM::JoinQuick);
  say("Chat", &MMM::Chatt);
  say("Choose a song", &MMM::ChooseSong);
  say("Change auto mode", &MMM::ChangeAutoMode);
  say("Ready to play", &MMM::Ready2PlayM);
  say("Begin the play", &MMM::Move2GamePlaysss);
  say("Score", &MMM::SyncScore);
  say("Lose", &MMM::PlayerDied);
  InputField& sid = desk.Type("Whom (sid)");
  desk.Press("Throw out", [&] {
    // Passed on as typed, even when empty.
    battle.sidKickOut = sid.Text();
    battle.KickOutMMM();
  });
  say("Disconnect", &MMM::ClosetSS);
}
