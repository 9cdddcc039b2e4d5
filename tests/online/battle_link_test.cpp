/*
 * Checks the link between a battle screen and its server in both directions. A ClientHandler that
 * writes down each event stands for the screen, and BattleServer stands for the other end: it
 * pushes JSON, keeps the requests it gets and answers them from a table keyed by request type. The
 * room and the sid live in SocketIOManager, and the screen reads them through Room() and Sid().
 * Since the listener adds the room's id to most notes, the tests see not only which event came but
 * what the room was at that moment.
 */
#include <gtest/gtest.h>

#include "config/abtest/abtest_controller.h"
#include "engine/files/preferences.h"
#include "online/battle_server.h"
#include "online/net/battle_session.h"

using namespace Mutiplayer;

namespace {

// Notes what it hears, with the room as it is then.
class BattleListener : public ClientHandler {
 public:
  // All events since the last Take, in order, each closed by "|". An event that comes twice or out
  // of turn therefore changes the text.
  std::string heard;
  void Note(const std::string& what) {
    // The id follows after a space, or " -" when there is no room. A room without an id leaves
    // just the space, as in "ready |".
    heard += what + (Room() ? " " + Room()->unique_id : std::string(" -")) + "|";
  }
  void OnConnected() override { heard += "connected|"; }
  // The sid is part of the note to show that it is still known while the end is being told.
  void OnDisconnected() override { heard += "disconnected " + Sid() + "|"; }
  void OnRoomInfoStatus(RoomServerData& room) override {
    // Compares addresses: 1 means that the room handed over is the very object that Room()
    // returns, not a copy.
    Note("info " + std::to_string(&room == Room().get()));
  }
  void OnRoomMove2GamePlay(RoomServerData&) override { Note("move"); }
  void OnRoomChat(const std::string& sid, const std::string& text) override { Note("chat " + sid + text); }
  void OnPlayerWasKicked(ReasonKickOut reason) override { Note("kicked " + std::to_string(int(reason))); }
  void OnRoomChangedMode(RoomServerData&) override { Note("mode"); }
  void OnRoomFinish(RoomServerData&) override { Note("finish"); }
  void OnRoomEmo(const std::string& sid, int emo) override { Note("emo " + sid + std::to_string(emo)); }
  void OnRoomErrorToPlay() override { Note("error"); }
  void OnRoomReadyToPlay() override { Note("ready"); }
  void OnRoomSyncBehavior(RoomServerData&) override { Note("behaviour"); }
  void OnRoomSyncStatus(RoomServerData&) override { Note("status"); }
  void OnRoomUpdateSongInfo(DataSongInfor& song) override { Note("song " + std::to_string(song.songId)); }
  void OnRoomResetSong() override { Note("no song"); }
  void OnServerMaintain() override { Note("closed"); }
  void OnReported() override { Note("reported"); }
};

class BattleLinkTest : public testing::Test {
 protected:
  TestApp app;
  BattleServer server;
  Ref<BattleListener> screen = SceneObject::Make("Screen").Add<BattleListener>();

  void SetUp() override {
    screen->Connect(MutiplayerMode::QuickMatch);
    // A second Connect, even for another mode, while the first is under way must not lead to a
    // second "connected".
    screen->Connect(MutiplayerMode::CustomMatch);
    app.step(3);
    ASSERT_EQ(Take(), "connected|");
  }
  // Hands over the notes and empties them, so each comparison covers only what happened since the
  // one before.
  std::string Take() { return std::exchange(screen->heard, ""); }
  // Steps first, so that requests under way can arrive. Each is closed by a line break, and taking
  // them empties the server's list.
  std::string Asked() {
    app.step(3);
    std::string all;
    for (const std::string& request : server.Take()) all += request + "\n";
    return all;
  }
  // Puts a room in place without asking the server. With "me" as owner the player is the host; any
  // other name makes a guest.
  void SetRoom(const char* owner) {
    SocketIOManager::Instance()->sid = "me";
    SocketIOManager::Instance()->Room = std::make_shared<RoomServerData>();
    SocketIOManager::Instance()->Room->owner = owner;
    SocketIOManager::Instance()->Room->unique_id = "1001";
  }
};

// The pushes run in order over one room. Type 1 brings id 7, type 4 changes it to 8, and the later
// ones leave it there until type 3 takes the room away. Because the kick is noted with "-", the
// room is gone before the event is told.
TEST_F(BattleLinkTest, EachPushIsAnEventWithTheRoomAsItIsThen) {
  struct Case {
    const char *push, *heard;
  };
  const Case cases[] = {
      {R"({"type":1,"unique_id":"7"})", "info 1 7|"},
      {R"({"type":2,"sid":"a","content":"hi"})", ""},  // for those of the experiment
      {R"({"type":4,"unique_id":"8"})", "move 8|"},
      {R"({"type":5.9})", "mode 8|"},
      {R"({"type":6,"songId":3,"midFile":"jar:a.mid"})", "song 3 8|"},
      {R"({"type":6,"songId":3,"midFile":"/etc/passwd"})", "no song 8|"},
      {R"({"type":7})", "status 8|"},
      {R"({"type":8})", "ready 8|"},
      {R"({"type":9})", "behaviour 8|"},
      {R"({"type":10})", "error 8|"},
      {R"({"type":11})", "finish 8|"},
      {R"({"type":12})", "closed 8|"},
      {R"({"type":13})", "no song 8|"},
      {R"({"type":14,"banTime":60})", "reported 8|"},
      {R"({"type":15,"sid":"a","emo":2})", "emo a2 8|"},
      {R"({"type":15,"sid":"a"})", ""},
      {R"({"type":16})", ""},
      {R"({"unique_id":"9"})", ""},
      {R"({"type":3})", "kicked 3 -|"},
      {R"({"type":8})", "ready |"},  // a room begins with any push
      {R"({"type":3,"reason":1})", "kicked 1 -|"},
  };
  // There has to be a user before push 14 comes, as its banTime of 60 is looked for there at the
  // end.
  battleSession().CurrentBattleUser = std::make_shared<ServerPlayerView>();
  for (const Case& one : cases) {
    server.Push(one.push);
    app.step(3);
    EXPECT_EQ(Take(), one.heard) << one.push;
  }
  EXPECT_EQ(battleSession().CurrentBattleUser->banTime, 60);
}

// The requests are compared as text, so even the order of the keys is fixed. "? " stands before
// those that take a function for the answer, and only before those. The room belongs to "me",
// because some of the requests are for the host alone.
TEST_F(BattleLinkTest, EachRequestIsItsExactJson) {
  SetRoom("me");
  struct Case {
    std::function<void(BattleListener&)> ask;
    const char* json;
  };
  const Case cases[] = {
      {[](BattleListener& s) { s.GetAvailableRoomList({}); }, R"(? {"type":2,"data":{"type":2}})"},
      {[](BattleListener& s) { s.KickOut("x"); }, R"({"type":4,"data":"x"})"},
      {[](BattleListener& s) { s.ChangeAutoMode(false, {}); }, R"(? {"type":6,"data":false})"},
      {[](BattleListener& s) { s.CreateRoom("A", "b", {}); },
       R"(? {"type":7,"data":{"room_name":"A","password":"b"}})"},
      {[](BattleListener& s) { s.JoinRoom("5", "", {}); },
       R"(? {"type":8,"data":{"unique_id":"5","password":""}})"},
      {[](BattleListener& s) { s.LeaveRoom({}); }, R"(? {"type":9,"data":{"unique_id":"1001"}})"},
      {[](BattleListener& s) { s.Chat("hi"); }, R"({"type":10,"data":{"content":"hi"}})"},
      {[](BattleListener& s) { s.SyncScore(5); }, R"({"type":11,"data":5})"},
      {[](BattleListener& s) { s.Move2GamePlay(); }, R"({"type":12})"},
      {[](BattleListener& s) { s.Ready2Play(); }, R"({"type":13})"},
      {[](BattleListener& s) { s.PlayerDie(6); }, R"({"type":15,"data":6})"},
      {[](BattleListener& s) { s.FetchDataRoom({}); }, R"(? {"type":17})"},
      {[](BattleListener& s) { s.UpdateProfile(1, 2, 3, true); },
       R"({"type":18,"data":{"elo":1,"win":2,"lose":3}})"},
      {[](BattleListener& s) { s.ResetRoomSong(); }, R"({"type":19})"},
      {[](BattleListener& s) { s.ReportUser("u", "r", "s"); },
       R"({"type":20,"data":{"user_id":"u","room_id":"r","sid":"s"}})"},
      {[](BattleListener& s) { s.ShowEmo(0); }, R"({"type":21,"data":0})"},
      {[](BattleListener& s) { s.JoinQuickMatch(); }, R"({"type":14})"},
  };
  for (const Case& one : cases) {
    one.ask(*screen);
    EXPECT_EQ(Asked(), one.json + std::string("\n"));
  }
  // The handler remembers the last request, and JoinQuickMatch closes the list above.
  EXPECT_EQ(screen->currentRequestType, RequestType::JoinQuickMatch);

  // What a guest may not, or what makes no sense, isn't said at all.
  screen->LeaveRoom({});
  // The room now has another owner, so the host's requests have to be held back.
  SetRoom("other");
  screen->Move2GamePlay();
  screen->ChangeAutoMode(true, {});
  screen->ReportUser("u", "", "s");
  EXPECT_EQ(Asked(), "");
  // The first problem belongs to LeaveRoom without a room, the other two to Move2GamePlay and
  // ChangeAutoMode. ReportUser without a room id is dropped without a word.
  EXPECT_EQ(app.problems(), (std::vector<std::string>{"Room null", "this feature for HOST only",
                                                      "this feature for HOST only"}));
}

TEST_F(BattleLinkTest, AnswersChangeTheRoomBeforeTheyAreTold) {
  std::string told;
  const auto tell = [&](ResponseType code) {
    // Notes the code and then the room as it is when the answer is told, without a space between:
    // code 1 in room 1005 reads "11005".
    told += std::to_string(int(code)) + (screen->Room() ? screen->Room()->unique_id : "-") + " ";
  };
  // The keys are the request types: 7 creates, 8 joins, 9 leaves.
  server.replies[7] = Json::Object({{"result_code", 1}, {"unique_id", "1005"}});
  server.replies[8] = Json::Object({{"result_code", 5}, {"unique_id", "1006"}});
  server.replies[9] = Json::Object({{"result_code", 1}});
  screen->CreateRoom("A", "", tell);
  screen->JoinRoom("1006", "", tell);
  app.step(3);
  // Leaving needs a room to name, so it waits until the answer to CreateRoom has set one.
  screen->LeaveRoom(tell);
  app.step(3);
  // The refused join, code 5, leaves room 1005 in place and doesn't take 1006 from the answer.
  // After leaving, the room is already gone when the code 1 is told.
  EXPECT_EQ(told, "11005 51005 1- ");
}

TEST_F(BattleLinkTest, TheEndIsToldBeforeAnythingIsForgotten) {
  SetRoom("me");
  screen->object().SetActive(false);
  screen->object().SetActive(true);  // still hears everything once
  server.server.Close(server.client);
  app.step(3);
  EXPECT_EQ(Take(), "disconnected me|");
  EXPECT_EQ(screen->Sid(), "");
  EXPECT_EQ(screen->Room(), nullptr);
  EXPECT_FALSE(screen->IsConnected());
  // Said without a connection, this is lost for good: nothing is asked after connecting again, so
  // it wasn't kept for later.
  screen->Chat("lost");
  screen->Connect(MutiplayerMode::QuickMatch);
  app.step(3);
  EXPECT_EQ(Take(), "connected|");
  EXPECT_EQ(Asked(), "");
}

}  // namespace
