/*
 * Plays whole online matches against a local battle server: waiting for the others, the song, the
 * score on its way, a loss, watching the remaining players, and the result with its rewards. Open
 * writes the experiment's rules, restarts the app and enters a room; Begin answers the game's
 * readiness and waits for the song; Play does both. After that Say speaks for the server, while
 * BattleServer keeps the game's requests until a test takes them. Much of the state is shared
 * through singletons such as GamePlayCore and the profile, so tests set it after the restart
 * inside Open.
 */
#include <gmock/gmock.h>

#include "analytics/sent_events.h"
#include "catalogue/songs/config_song_data.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "game_content.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "navigation/messages/message_invite_friends.h"
#include "navigation/scene_manager.h"
#include "online/battle_server.h"
#include "online/match/online_handle_manager.h"
#include "online/match/small_player_row.h"
#include "online/result/result_song_shard_system.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/global_service.h"

using namespace Mutiplayer;

namespace {

// A sid alone makes a player who is still running with no points, so {"me"} is enough in most
// lists.
struct Member {
  const char* sid;
  int score = 0;
  PLAYER_VIEW_STATUS status = PLAYER_VIEW_STATUS::RUNNING;
};

// No frame comes for five seconds, then two.
class HeldOnce : public Component {
 public:
  TestApp* app = nullptr;
  // The first frame causes the gap and the third quits, which makes the app's own loop return to
  // the test.
  void OnFrame() override {
    if (++frames_ == 1) app->hitch(5);
    if (frames_ == 3) Quit();
  }

 private:
  int frames_ = 0;
};

class MatchTest : public testing::Test {
 protected:
  // Types of the server's messages, as Say sends them.
  enum Push { Kicked = 3, ReadyToPlay = 8, Behavior = 9, ErrorToPlay = 10, Finished = 11 };

  TestApp app{{.firstScene = (MakeGameContent(), "Battles")}};
  BattleServer server;

  // In a room, with a song of the game on its way. Its chart is too long for any of these tests.
  void Open(const char* rules = "{}") {
    // Both experiments get the same rules, as a text within the JSON. The files are written before
    // the restart because the app reads them when it starts.
    Json tests = Json::Array();
    for (const char* const name : {"AB_NEXT_EVOLUTION", "AB_NEXT_EVOLUTION_SONGSHARD_REVAMP"}) {
      Json data = Json::Array();
      data.Add(rules);
      tests.Add(Json::Object(
          {{"abName", name}, {"state", "FOCUS"}, {"applyFor", "all"}, {"focusOp", 0}, {"listData", data}}));
    }
    Json lists = Json::Array();
    lists.Add(Json::Object({{"dataVersion", 2}, {"data", tests}}));
    const std::string remote = app.dataFolder() + "/remote.json";
    WriteFile(remote, Json::Object({{"listAllAbtest_2019Jan2", lists}}).Dump());
    WriteFile(app.dataFolder() + "/settings.json",
              Json::Object({{"newBattleUrl", server.server.Url()}, {"remoteSource", remote}}).Dump());
    app.restart();
    ASSERT_TRUE(app.runUntil([] { return bool(ConfigManager::Instance()->configSongData()); }));
    // The answer to the login has to be ready before Enter connects.
    server.replies[1] = Json::Object({{"result_code", 1}, {"sid", "me"}});
    Enter();
  }
  // Connects, takes the name "me" and fills the room with three players. Requests and events up to
  // here are dropped, so tests see those of the match alone. It needs a loaded song table, whose
  // first song is played.
  void Enter() {
    SocketIOManager::Instance()->Connect(MutiplayerMode::QuickMatch);
    app.step(5);
    SocketIOManager::Instance()->sid = "me";
    app.step(5);
    Say(7, {{"me"}, {"a"}, {"b"}});
    server.Take();
    localSink().clear();
    GlobalService::Instance()->SetSongToPlay(ConfigManager::Instance()->configSongData()->records.front(), "",
                                             GAME_PLAY_MODE::ONLINE, "");
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::GamePlayOnline);
    ASSERT_TRUE(app.runUntil([] { return bool(Match()); }));
  }
  // Until the first note falls.
  void Play(const char* rules = "{}") {
    Open(rules);
    Begin();
  }
  // The server's permission must follow the game's request, or there would be nothing to answer.
  // Autoplay then hits the notes, so that a match isn't lost by itself.
  void Begin() {
    bool isReady = false;
    // Sent empties the list, so a yes is kept in isReady in case the condition is asked again.
    ASSERT_TRUE(app.runUntil([&] { return isReady |= !server.Sent(RequestType::Ready2Play).empty(); }));
    Say(ReadyToPlay, {});
    ASSERT_TRUE(app.runUntil([] { return GamePlayCore::Instance()->isPlaying; }, 5));
    GamePlayCore::Instance()->SetAutoplay(true);
  }
  // Ranks are the places in the list, from 1, so a test chooses the winner by the order of its
  // players.
  void Say(int type, const std::vector<Member>& players) {
    Json push = Json::Object({{"type", type}, {"unique_id", "1007"}, {"room_type", int(ROOM_TYPE::RANK)}});
    Json list = Json::Array();
    for (const Member& one : players) {
      list.Add(Json::Object({{"sid", one.sid},
                             {"user_name", one.sid},
                             {"score", one.score},
                             {"status", int(one.status)},
                             {"rank", int(list.size()) + 1}}));
    }
    // Without players the key is left out, and the room keeps those it has.
    if (!players.empty()) push.Set("list_player_view", list);
    server.Push(push.Dump());
    app.step(2);
  }
  // Sets the counter and raises the event as a hit note would, so a test decides the score itself.
  static void Score(int score) {
    counter().score = score;
    IncreaseScoreInGame::OnScoreChange()(score);
  }
  std::vector<std::string> Messages() {
    app.run(1.5);
    std::vector<std::string> texts;
    for (const auto* box : FindAllOfType<MessageInviteFriends>()) texts.push_back(box->lbtitle->Text());
    return texts;
  }
  static Ref<OnlineHandleManager> Match() { return FindOfType<OnlineHandleManager>(); }
  static Ref<MatchResult> Result() { return FindOfType<MatchResult>(true); }
  // The cast isn't checked, so this is for matches whose rules turn the spectator on.
  static SpectatorMode& Watching() {
    return static_cast<SpectatorMode&>(*GamePlayCore::Instance()->spectator);
  }
};

// The quests are set between Open and Begin: after the restart, but before the start of the match,
// which is what counts. A quick match must not count for custom ones.
TEST_F(MatchTest, CountsForMissions) {
  preferences().SetInt("GM_isUsingMission", 1);
  Open();
  PlayerDataService& player = *PlayerDataService::Instance();
  player.SetIsTutorialDone(true);
  Profile().currentQuests = QuestPack{{{.questType = QuestType::PlayQuickMatch, .requirement = 5},
                                       {.questType = QuestType::PlayCustomMatch, .requirement = 5}}};
  Begin();
  EXPECT_EQ(Profile().currentQuests->quests[0].count, 1);
  EXPECT_EQ(Profile().currentQuests->quests[1].count, 0);
}

// A quiet second lets the next three changes through at once.
TEST_F(MatchTest, TheScoreTravelsByCredit) {
  Play();
  GamePlayCore::Instance()->Pause();  // nothing else scores
  // Forty changes in forty frames use up the credit for sending.
  for (int frame = 0; frame < 40; ++frame) Score(frame), app.step();
  app.run(0.4);  // the last of these has left, and the credit with it
  app.run(1.06);
  server.Sent(RequestType::SyncScore);
  // Four changes come, but the credit covers three, so 104 has to wait.
  for (int score = 101; score <= 104; ++score) Score(score), app.step();
  app.step();
  EXPECT_EQ(server.Sent(RequestType::SyncScore), (std::vector{101, 102, 103}));
  // Set without an event. The waiting request then carries 200 and not 104: what is sent is the
  // score at the time of sending.
  counter().score = 200;
  app.run(0.4);
  EXPECT_EQ(server.Sent(RequestType::SyncScore), std::vector{200});
}

TEST_F(MatchTest, ALossIsReportedWhateverTheTimeDoes) {
  Play(R"({"isUsingSpectator": true})");
  GamePlayCore::Instance()->Pause();
  Score(70);
  app.run(1);
  server.Take();
  Score(80);
  // Game time stands still from here, so the report can't depend on it.
  Time().SetScale(0);
  GamePlayLoseLogic::OnGameLose()();
  app.run(0.4);
  EXPECT_TRUE(server.requests.empty());
  app.run(0.2);
  Score(90);
  app.run(0.5);
  // After 0.4 seconds nothing had left, not even the score of 80. In the end there is a single
  // request, the loss with 80; the later 90 is not sent. The size is checked first because Sent
  // empties the list.
  EXPECT_EQ(server.requests.size(), 1u);
  EXPECT_EQ(server.Sent(RequestType::PlayerMiss), std::vector{80});
  EXPECT_TRUE(Result()->IsSetup());
}

TEST_F(MatchTest, TheWatchedPlayersFollowEachOther) {
  Play(R"({"isUsingSpectator": true})");
  // Without autoplay the notes are missed, so the player loses and can watch the others.
  GamePlayCore::Instance()->SetAutoplay(false);
  ASSERT_TRUE(app.runUntil([] { return Result()->IsSetup(); }, 10));
  using enum PLAYER_VIEW_STATUS;
  Say(Behavior, {{"a", 9}, {"b", 8}, {"me", 1, DIE}});
  ASSERT_TRUE(FindOfType<PlayerInGameController>()->WatchFirst(true));
  EXPECT_EQ(Watching().inspectedPlayer->sid, "a");
  // The watched player dies, and the view moves on to the next one alive.
  Say(Behavior, {{"a", 9, DIE}, {"b", 8}, {"me", 1, DIE}});
  app.step(3);
  EXPECT_EQ(Watching().inspectedPlayer->sid, "b");
  ASSERT_TRUE(app.runUntil([] { return Watching().WatchedScore() == 8; }, 8));
  // Stopping and starting the field must not lose the watched score, which stays at b's 8.
  GamePlayCore::Instance()->Stop();  // as between two rounds
  GamePlayCore::Instance()->StartGame();
  app.run(3);
  EXPECT_EQ(Watching().WatchedScore(), 8);
  // Nobody is left alive, so the view stays with the last one watched instead of pointing at no
  // one.
  Say(Behavior, {{"a", 9, DIE}, {"b", 8, DIE}, {"me", 1, DIE}});
  app.step(3);
  EXPECT_EQ(Watching().inspectedPlayer->sid, "b");
}

// One card per player, as the latest message lists them. After the permission to play, a late room
// message must not bring the cards back.
TEST_F(MatchTest, TheWaitingCardsFollowTheRoomUntilTheSongBegins) {
  constexpr int kRoom = 7;
  Open();
  bool isReady = false;
  ASSERT_TRUE(app.runUntil([&] { return isReady |= !server.Sent(RequestType::Ready2Play).empty(); }));
  const auto cards = [] { return FindAllOfType<PlayerItemView>().size(); };
  Say(kRoom, {{"me"}, {"a"}, {"b"}});
  EXPECT_EQ(cards(), 3u);
  Say(kRoom, {{"me"}, {"a"}});
  EXPECT_EQ(cards(), 2u);
  Say(ReadyToPlay, {});
  app.run(2);
  Say(kRoom, {{"me"}, {"a"}});
  EXPECT_EQ(cards(), 0u);
}

TEST_F(MatchTest, AWatchedSongStaysSilentUnderTheResult) {
  Play(R"({"isUsingSpectator": true})");
  GamePlayCore::Instance()->SetAutoplay(false);
  SetFocused(false);  // neither the match nor what is watched waits for that
  ASSERT_TRUE(
      app.runUntil([] { return Watching().IsWatching() && GamePlayCore::Instance()->isPlaying; }, 10));
  Say(Finished, {{"a", 9}, {"b", 8}, {"me", 1, PLAYER_VIEW_STATUS::DIE}});
  ASSERT_FALSE(GamePlayCore::Instance()->isPlaying);
  // Coming back from a pause would normally let the song go on. Under the result it must not,
  // neither at once nor within the next three seconds.
  Watching().OnPaused(true);
  Watching().OnPaused(false);
  app.run(3);
  EXPECT_FALSE(GamePlayCore::Instance()->isPlaying);
}

// The others have played on while the system held this program.
TEST_F(MatchTest, AWatchedSongIsWhereTheOthersAre) {
  Play(R"({"isUsingSpectator": true})");
  GamePlayCore& field = *GamePlayCore::Instance();
  field.SetAutoplay(false);
  ASSERT_TRUE(app.runUntil([&] { return Watching().IsWatching() && field.isPlaying; }, 10));
  const double before = field.elapsedTime();
  SceneObject::Make("System").Add<HeldOnce>([this](HeldOnce& system) { system.app = &app; });
  // The app runs its own loop here until HeldOnce quits, so the gap is handled as in a real run.
  // The five seconds held must appear in the song's position, give or take half a second.
  App::Current()->Run();
  EXPECT_NEAR(field.elapsedTime() - before, 5, 0.5);
}

TEST_F(MatchTest, EachFinishHasItsEnd) {
  struct Case {
    std::vector<Member> players;
    bool isCelebrated;
    int shards;
  };
  // A win with points is celebrated: the song plays on, and the result follows within 3.1 seconds.
  // The other finishes show it at once, also a first place with 0 points and a list without "me".
  // With 8 shards held and 10 allowed per day, a winner can get no more than 2.
  const Case cases[] = {
      {{{"me", 9}, {"a", 3}}, true, 2},
      {{{"a", 12}, {"me", 9}}, false, 1},
      {{{"a", 12}, {"b", 11}, {"c", 10}, {"me", 9}}, false, 0},
      {{{"me"}, {"a"}}, false, 0},
      {{{"a", 5}, {"b", 3}}, false, 0},
  };
  for (const Case& one : cases) {
    // Number of players times 100 plus the first one's score, such as 209 for the first case,
    // which tells the cases apart in a failure.
    SCOPED_TRACE(one.players.size() * 100 + size_t(one.players.front().score));
    Play(
        R"({"isUsingSongShard": true, "shardClaimPerRank": [5, 4, 2, 1], "shardClaim": 5, "dailyShard": 10})");
    ConfigManager::Instance()->SetConfigSongShard(ConfigManager::Instance()->configSongData());
    SyncLocalData& held = Profile().SyncLocalData();
    // The date belongs to the count below: the 8 shards are those of today.
    held.LastDate = Time().LocalNow();
    held.CurrentDailyShard = 8;
    Say(Finished, one.players);
    EXPECT_EQ(held.CurrentDailyShard, 8 + one.shards);
    EXPECT_EQ(GamePlayCore::Instance()->isPlaying, one.isCelebrated);
    EXPECT_EQ(Result()->IsSetup(), !one.isCelebrated);
    app.run(3.1);
    EXPECT_TRUE(Result()->IsSetup());
    EXPECT_FALSE(GamePlayCore::Instance()->isPlaying);
    // Losing the connection after the result must not bring up a message.
    server.server.Close(server.client);
    EXPECT_TRUE(Messages().empty()) << "it is over anyway";
  }
}

// The day's limit of 10 is reached, so the win adds no shards. The 6 already held still pay for a
// song at 5, which leaves 1, and the list of songs to win gets shorter by one.
TEST_F(MatchTest, AFullSetOfShardsIsASongAtTheLimitOfTheDayToo) {
  Play(R"({"isUsingSongShard": true, "shardClaim": 4, "dailyShard": 10, "unlockShard": 5})");
  ConfigManager::Instance()->SetConfigSongShard(ConfigManager::Instance()->configSongData());
  SyncLocalData& held = Profile().SyncLocalData();
  held.LastDate = Time().LocalNow();
  held.CurrentDailyShard = 10;
  held.CurrentSongShard = 6;
  const size_t lacking = ResultSongShardSystem::SongsToWin().size();
  Say(Finished, {{"me", 9}, {"a", 3}});
  EXPECT_EQ(held.CurrentSongShard, 1);
  EXPECT_EQ(held.CurrentDailyShard, 10);
  EXPECT_EQ(ResultSongShardSystem::SongsToWin().size(), lacking - 1);
}

TEST_F(MatchTest, TheFirstMessageIsTheOnlyOne) {
  const auto kick = [this] { server.Push(R"({"type": 3, "reason": 2})"); };
  const auto refuse = [this] { Say(ErrorToPlay, {}); };
  const auto leave = [this] { server.server.Close(server.client); };
  const auto win = [this] { Say(Finished, {{"me", 9}, {"a", 3}}); };
  struct Case {
    bool plays;
    std::vector<std::function<void()>> happens;
    const char* text;
  };
  // Each case names its events in order and the text of the first one that has a message. A win
  // has none, so a kick after it is still told. The first two cases end the match before the song
  // begins.
  for (const Case& one : {Case{false, {kick, refuse, leave}, "190"}, Case{false, {refuse, kick}, "189"},
                          Case{true, {leave}, "195"}, Case{true, {kick, leave}, "190"},
                          Case{true, {win, kick, leave}, "190"}}) {
    SCOPED_TRACE(one.text);
    one.plays ? Play() : Open();
    // Drops an earlier readiness, so the check further down shows that the game didn't offer to
    // play after the end.
    server.Take();
    for (const auto& happens : one.happens) happens(), app.step(2);
    EXPECT_EQ(Messages(), std::vector{Localization::Get(one.text)});
    app.run(5);  // the song would have come
    EXPECT_EQ(Messages().size(), 1u);
    EXPECT_TRUE(server.Sent(RequestType::Ready2Play).empty());
    EXPECT_FALSE(GamePlayCore::Instance()->isPlaying);
    // The profile remembers the disconnect, so it is reset before the next case.
    Profile().SetLastTimeDisconnect(0);
  }
}

// The second and third matches begin without a restart of the app, so anything left from the one
// before would show, such as a result that is already set up.
TEST_F(MatchTest, OneFollowsAnother) {
  Play();
  for (int match = 0; match < 2; ++match) {
    // Second place isn't celebrated, so the result is there at once.
    Say(Finished, {{"a", 3}, {"me", 2}});
    ASSERT_TRUE(Result()->IsSetup());
    Result()->CloseResult();
    ASSERT_TRUE(app.runUntil([] { return !Match() && FindObject("MergeSceneUI_3"); })) << match;
    app.run(1);
    EXPECT_FALSE(SocketIOManager::Instance()->IsConnected());
    Enter();
    Begin();
    EXPECT_FALSE(Result()->IsSetup());
  }
}

// The beginning is the same for both. A winner's finish is logged before the result is shown; a
// loser sees the result while the others still play, so the finish comes last.
TEST_F(MatchTest, TellsHowItWent) {
  const std::string begun =
      "Battle Mode click\nonlinemode_change_scene\nMP Player Song Ready\nMP Player Ready Play\nMP Step2 "
      "Moveto To ReadySong\n"
      "onlinemode_qm_loadingsong\nonlinemode_waiting_time\nMP Player Battle Start\nonlinemode_songstart\n";
  for (const bool isWon : {true, false}) {
    Play();
    if (isWon) {
      Say(Finished, {{"me", 9}, {"a", 3}});
    } else {
      GamePlayLoseLogic::OnGameLose()();
      app.run(1);
      Say(Finished, {{"a", 3}, {"me"}});
    }
    // Longer than the celebration, so the winner's result has been logged too.
    app.run(3.5);
    std::string told;
    for (const std::string& name : SentEvents()) {
      const auto begins = [&name](const char* word) { return name.starts_with(word); };
      if (begins("MP") || begins("onlinemode") || begins("Battle") || name == "song_fail")
        told += name + "\n";
    }
    const std::string shown = "MP_quickmatch_end\nonlinemode_songend\n";
    EXPECT_EQ(told, begun + (isWon ? "Battle Mode finish\nBattle Mode Win\n" + shown
                                   : "song_fail\n" + shown +
                                         "MP Player die\nBattle Mode finish\nBattle Mode Lose\n"));
  }
}

TEST_F(MatchTest, SmallDigitsKeepWhatTheyCantShow) {
  app.step();
  const Ref<PlayerItemViewInGame> row = FindOfType<PlayerItemViewInGame>();
  ASSERT_TRUE(row);
  RenderSpriteNumber& number = *row->object().GetInChildren<RenderSpriteNumber>();
  // One character for each place: the last letter of its sprite's name, or a dash where no sprite
  // is set.
  const auto shown = [&number] {
    std::string names;
    for (const SpriteRenderer* digit : number.object().GetAllInChildren<SpriteRenderer>())
      names += digit->sprite ? digit->sprite->name.back() : '-';
    return names;
  };
  // The order matters: 10000 and -1 don't fit into four places without a sign and must leave the
  // 507 drawn before them. The 7 then has to clear the places it doesn't need, and 0 still shows a
  // digit.
  for (const auto& [value, text] :
       {std::pair{507, "507-"}, {10000, "507-"}, {-1, "507-"}, {7, "7---"}, {0, "0---"}}) {
    number.RenderNumber(value);
    EXPECT_EQ(shown(), text) << value;
  }
}

}  // namespace
