// A battle on the older note engine.

#include "base/game_const.h"
#include "catalogue/songs/config_song_data.h"
#include "config/text/localization.h"
#include "game_content.h"
#include "legacy/battle/battle_screen.h"
#include "navigation/messages/message_invite_friends.h"
#include "navigation/scene_manager.h"
#include "online/battle_server.h"
#include "online/result/result_online_controller_sync_op3.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/global_service.h"

using namespace Orvane::Cantrels;
using Mutiplayer::RequestType, Mutiplayer::SocketIOManager;
using Online::BattleScreen;
using GameState = DururIviroduzoGamePlaySyncOp3::GameState;

namespace {

// Battles against a server that the test holds itself, with the player as "me" and the rival as
// "a". Open() points the app at it, joins a room and stops where the count is about to begin;
// Play() goes on from there with the notes playing themselves. Say() speaks for the server.
// Screen() and State() need an open battle, as they dereference what they find.
class OlderBattle : public testing::Test {
 protected:
  enum Push { Room = 7, ReadyToPlay = 8, Finished = 11 };

  OlderBattle() { setenv("BRASSWICK_songEngine", "older", 1); }
  ~OlderBattle() override { unsetenv("BRASSWICK_songEngine"); }

  // In a room, until its count begins.
  void Open() {
    // Written before the restart, so that the app finds this server's address in its settings when
    // it comes up again.
    WriteFile(app.dataFolder() + "/settings.json",
              Json::Object({{"newBattleUrl", server.server.Url()}}).Dump());
    app.restart();
    ASSERT_TRUE(app.runUntil([] { return bool(ConfigManager::Instance()->configSongData()); }));
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    SocketIOManager::Instance()->Connect(Mutiplayer::MutiplayerMode::QuickMatch);
    app.step(5);
    SocketIOManager::Instance()->sid = "me";
    Say(Room, {{"me", 0}, {"a", 0}});
    GlobalService::Instance()->SetSongToPlay(ConfigManager::Instance()->configSongData()->records.front(), "",
                                             GAME_PLAY_MODE::ONLINE, "");
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::GamePlayOnline);
    bool isReady = false;
    // Once a poll has seen the request, isReady stays true, even if a later Sent() comes back
    // empty.
    ASSERT_TRUE(app.runUntil([&] { return isReady |= !server.Sent(RequestType::Ready2Play).empty(); }));
    Say(ReadyToPlay, {});
  }
  void Play() {
    Open();
    GameConst::Now().isPlayAuto = true;
    ASSERT_TRUE(app.runUntil([] { return State() == GameState::Playing; }, 5));
  }
  // The order of the players is the ranking: each one's rank is the list's size before it is
  // added, plus one. So {a, 12}, {me, 9} puts a first and me second. With no players the message
  // carries no list at all.
  void Say(int type, const std::vector<std::pair<const char*, int>>& players) {
    Json push = Json::Object(
        {{"type", type}, {"unique_id", "1007"}, {"room_type", int(Mutiplayer::ROOM_TYPE::RANK)}});
    Json list = Json::Array();
    for (const auto& [sid, score] : players)
      list.Add(
          Json::Object({{"sid", sid}, {"user_name", sid}, {"score", score}, {"rank", int(list.size()) + 1}}));
    if (!players.empty()) push.Set("list_player_view", list);
    server.Push(push.Dump());
    app.step(2);
  }
  static BattleScreen& Screen() { return *FindOfType<BattleScreen>(); }
  static GameState State() { return Screen().gamelogic->CurrentState(); }

  // The comma runs MakeGameContent() before the app is built; only "Battles" is handed on.
  TestApp app{{.firstScene = (MakeGameContent(), "Battles")}};
  BattleServer server;
};

}  // namespace

TEST_F(OlderBattle, WhoIsOutSaysSoOnceAndPlaysNoMore) {
  Open();
  server.Sent(RequestType::SyncScore);
  counter().score = 40;
  Screen().gamelogic->field->CallSync();
  for (int i = 0; i < 2; ++i) Screen().gamelogic->field->CallMeDieOnline();
  app.run(5);  // the count ends
  EXPECT_EQ(State(), GameState::GameOver);
  EXPECT_TRUE(Screen().result->IsSetup());
  int losses = 0;
  for (const std::string& request : server.Take()) {
    // What stands before the first brace is no JSON and is cut off. A request without a brace
    // would make substr throw.
    const int64_t type = Json::Parse(request.substr(request.find('{'))).value["type"].AsInt();
    EXPECT_NE(type, int(RequestType::SyncScore));
    losses += type == int(RequestType::PlayerMiss);
  }
  EXPECT_EQ(losses, 1);
}

TEST_F(OlderBattle, CountsForMissions) {
  preferences().SetInt("GM_isUsingMission", 1);
  Open();
  // Put in between the room and the first note, so that the one counted comes from the start of
  // play: 1 of the 5 required.
  auto& missions = Profile().currentQuests;
  missions = QuestPack{{{.questType = QuestType::PlayQuickMatch, .requirement = 5}}};
  ASSERT_TRUE(app.runUntil([] { return State() == GameState::Playing; }, 5));
  EXPECT_EQ(missions->quests[0].count, 1);
}

TEST_F(OlderBattle, OnlyWhoLeadsAndStillPlaysIsCelebrated) {
  struct Case {
    std::vector<std::pair<const char*, int>> players;
    bool isOut, isCelebrated;
  };
  for (const Case& one :
       {Case{{{"me", 9}, {"a", 3}}, false, true}, Case{{{"me", 9}, {"a", 3}}, true, false},
        Case{{{"a", 12}, {"me", 9}}, false, false}, Case{{{"me", 0}, {"a", 0}}, false, false}}) {
    // Tells the cases apart in a failure: 90, 91, 120 and 0.
    SCOPED_TRACE(one.players[0].second * 10 + one.isOut);
    Play();
    if (one.isOut) Screen().gamelogic->field->CallMeDieOnline();
    app.step(2);
    // Taken before the result arrives, so that only this battle's win is measured.
    const int won = PlayerDataService::Instance()->GetOnlineWin();
    Say(Finished, one.players);
    EXPECT_EQ(Screen().winnerPanel->IsActive(), one.isCelebrated);
    EXPECT_EQ(Screen().result->IsSetup(), !one.isCelebrated);
    // Outlasts the celebration: a celebrated winner gets the result only after it, while the
    // others had it at once.
    app.run(3.1);
    EXPECT_TRUE(Screen().result->IsSetup());
    EXPECT_FALSE(Screen().gamelogic->IsRunning());
    EXPECT_EQ(PlayerDataService::Instance()->GetOnlineWin() - won, one.players[0] == std::pair("me", 9));
  }
}

TEST_F(OlderBattle, AWinIsShownThoughTheLineIsLostMeanwhile) {
  Play();
  Say(Finished, {{"me", 9}, {"a", 3}});
  // Cut while the celebration is still running, so the result has to come up without the server.
  server.server.Close(server.client);
  app.run(3.2);
  EXPECT_TRUE(Screen().result->IsSetup());
  const auto rows = FindAllOfType<ResultOnlineItemView>();
  EXPECT_EQ(std::ranges::count_if(rows, [](const auto& row) { return row->IsMe(); }), 1);
}

TEST_F(OlderBattle, ALostLineIsOneMessageAndTheFieldRests) {
  Play();
  server.server.Close(server.client);
  app.run(3);
  EXPECT_EQ(State(), GameState::Paused);
  EXPECT_EQ(FindAllOfType<MessageInviteFriends>().size(), 1u);
  // With its line intact a battle would come back from the background in Continue; here it must
  // stay Paused.
  SetPaused(true);
  SetPaused(false);
  app.run(1);
  EXPECT_EQ(State(), GameState::Paused);
}

TEST_F(OlderBattle, GoesOnByATouchAfterTheBackground) {
  Play();
  // The second round begins while the game already waits in Continue, and must leave it there.
  for (int i = 0; i < 2; ++i) {
    SetPaused(true);
    SetPaused(false);
    app.run(0.3);
  }
  EXPECT_EQ(State(), GameState::Continue);
  Screen().gamelogic->StartGame();
  app.run(0.5);
  EXPECT_EQ(State(), GameState::Playing);
}

TEST_F(OlderBattle, ASongIsUnderWayAfterItOnlyWhereOneBegins) {
  using Panel = ResultOnlineControllerSyncOp3;
  for (const char* engine : {"older", "today's"}) {
    for (const bool plays : {true, false}) {
      SCOPED_TRACE(std::string(engine) + (plays ? ", its song alone" : ", home"));
      // Replaces the fixture's value before Open() restarts the app, so each of the four rounds
      // begins with its own.
      setenv("BRASSWICK_songEngine", engine, 1);
      Open();
      // The player comes second, so no celebration holds the panel back.
      Say(Finished, {{"a", 9}, {"me", 3}});
      ASSERT_TRUE(FindOfType<Panel>());
      plays ? FindOfType<Panel>()->PlaySongWithNormal() : FindOfType<Panel>()->CloseResult();
      ASSERT_TRUE(app.runUntil([] { return !FindOfType<Panel>(); }));
      app.run(1);
      EXPECT_EQ(GlobalService::Instance()->isGamePlay, plays);
    }
  }
}
