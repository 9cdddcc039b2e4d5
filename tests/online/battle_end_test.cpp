/*
 * Checks what the end of an online battle does to the player's record, the room and the result
 * panel. PlaceOf and RatingChange are tried alone on a table of seats; most other tests put a room
 * into SocketIOManager, open a ResultPanel on it and drive it by Setup, TakeFinish, OnFinish,
 * OnReplay and CloseResult. The outcome is read from the profile, from the requests that
 * BattleServer kept and from counters fed by the panel's leaving event. Tests also change the
 * room's players while a panel is open, to see what it takes over.
 */
#include <gtest/gtest.h>

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/abtest_controller.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "navigation/navigation_questions.h"
#include "online/battle_server.h"
#include "online/result/result_online_controller_sync_op3.h"
#include "playerdata/player_data_service.h"
#include "rankings/boards_peer.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "session/global_service.h"

using namespace Mutiplayer;
using Panel = ResultOnlineControllerSyncOp3;

namespace {

// One player of a room, with defaults for what a case doesn't care about. Leaving status out means
// DIE, but a {} written in its place means the enumerator with the value zero.
struct Seat {
  const char* sid;
  int score = 0;
  PLAYER_VIEW_STATUS status = PLAYER_VIEW_STATUS::DIE;
  int elo = 1000;
};
constexpr auto kPlays = PLAYER_VIEW_STATUS::RUNNING;

// The panel alone, in a room with the server.
class BattleEndTest : public testing::Test {
 protected:
  TestApp app;
  BattleServer server;
  Ref<Panel> panel;
  // left counts each time the panel announces its leaving, closed only those announced with true.
  int closed = 0, left = 0;

  void SetUp() override {
    MakeGameContent();
    MessageBus::Instance()->Initialize();
    Localization::Load(LoadResource<TextAsset>("localization")->text);
    SocketIOManager::Instance()->Connect(MutiplayerMode::QuickMatch);
    app.step(5);
    // This matches the seat called "me" in the rooms below, which is how a test says where the
    // local player sits.
    SocketIOManager::Instance()->sid = "me";
  }
  // Replaces the room and the panel, and starts all counting afresh, so one test can open several
  // battles in a row. The profile isn't reset, so its totals carry on from one battle to the next.
  void Open(const std::vector<Seat>& seats, ROOM_TYPE type = ROOM_TYPE::RANK, const char* host = "a") {
    const auto room = std::make_shared<RoomServerData>();
    room->unique_id = "1007";
    room->room_type = int(type);
    room->owner = host;
    for (const Seat& seat : seats) {
      const auto player = std::make_shared<ServerPlayerView>();
      player->sid = player->user_name = seat.sid;
      // The same beginning as the id a guest logs in with; a test that needs a player with an
      // account overwrites it.
      player->user_id = "UserId_" + player->sid;
      player->score = seat.score;
      player->status = int(seat.status);
      player->elo = seat.elo;
      room->list_player_view.push_back(player);
    }
    SocketIOManager::Instance()->Room = room;
    if (panel) Destroy(panel->object());
    // A step between destroying the old panel and making the new one lets the old one go first, so
    // that two don't answer for the same room.
    app.step();
    panel = Instantiate(*LoadResource<Template>("templates/match/ResultPanel")).Get<Panel>();
    closed = left = 0;
    panel->leaving.Add([this](bool closes) { ++left, closed += closes; });
    // Throws away what was asked before, so that Asked counts from this opening on.
    server.Take();
  }
  // Counts the requests of one type without removing them, so a second call includes the first
  // ones. Parsing begins at the first brace because some requests have "? " in front of their
  // JSON.
  int Asked(RequestType type) {
    return int(std::ranges::count_if(server.requests, [type](const std::string& request) {
      return Json::Parse(request.substr(request.find('{'))).value["type"].AsInt() == int(type);
    }));
  }
  static PlayerDataService& Me() { return *PlayerDataService::Instance(); }
};

// Those who still play rank ahead of one who leaves, whatever the points. With isOver false, "me"
// has 9 points but b and c still play, so the place is 2, ahead of d only, and 10 points of rating
// are lost. Once the battle is over the 9 points count, and the place is 0. Someone who isn't
// among the players gets place -1 and no change.
TEST(BattleRating, FollowsPlaceAndRatings) {
  struct Case {
    std::vector<Seat> seats;
    bool isOver;
    int place, change;
  };
  constexpr int kBest = 1000;
  const Case cases[] = {
      {{{"me", 4}, {"b", 3}, {"c", 2, {}, 500}, {"d", 1, {}, 2000}}, true, 0, 35},
      {{{"a", 4}, {"me", 3}, {"c", 2, {}, 500}, {"d", 1, {}, 2000}}, true, 1, 15},
      {{{"a", 4}, {"b", 3}, {"me", 2, {}, 500}, {"d", 1, {}, 2000}}, true, 2, 30},
      {{{"a", 4}, {"b", 3}, {"c", 2, {}, 500}, {"me", 1, {}, 2000}}, true, 3, -80},
      {{{"a", 4, {}, kBest}, {"me", 0, {}, 500}}, true, 1, -5},
      {{{"me", 9}, {"b", 3, kPlays}, {"c", 2, kPlays}, {"d"}}, false, 2, -10},
      {{{"me", 9}, {"b", 3, kPlays}}, true, 0, 10},
      {{{"a", 4}, {"b", 3}}, true, -1, 0},
      {{}, true, -1, 0},
  };
  for (const Case& one : cases) {
    BattlePlayers players;
    for (const Seat& seat : one.seats) {
      players.push_back(std::make_shared<ServerPlayerView>());
      players.back()->sid = seat.sid;
      players.back()->score = seat.score;
      players.back()->status = int(seat.status);
      players.back()->elo = seat.elo;
    }
    SCOPED_TRACE(&one - cases);
    EXPECT_EQ(PlaceOf(players, "me", one.isOver), one.place);
    // The expected place is passed on, not the computed one, so a mistake in PlaceOf doesn't show
    // up as a wrong rating too.
    EXPECT_EQ(RatingChange(players, one.place), one.change);
  }
}

// Whichever way the result is left, and however often, the battle must count as one game, one win
// and one UpdateProfile request.
TEST_F(BattleEndTest, IsWrittenDownOnceThroughWhicheverDoor) {
  struct Case {
    const char* name;
    ROOM_TYPE type;
    std::function<void()> goes;
  };
  // The number handed to OnFinish agrees with the seats in these tests: 0 where "me" leads, 1
  // where "me" is second.
  const auto finish = [this] { panel->TakeFinish(), panel->OnFinish(0); };
  const Case cases[] = {
      {"finish", ROOM_TYPE::RANK, finish},
      {"finish twice", ROOM_TYPE::RANK, [&] { finish(), finish(); }},
      {"close", ROOM_TYPE::RANK, [this] { panel->CloseResult(), panel->CloseResult(); }},
      {"close, then the finish", ROOM_TYPE::RANK, [&] { panel->CloseResult(), finish(); }},
      {"again", ROOM_TYPE::RANK, [&] { finish(), panel->OnReplay(), panel->CloseResult(); }},
      {"host's time", ROOM_TYPE::NORMAL, [&] { finish(), app.run(41), panel->OnReplay(); }},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    Open({{"me", 9}, {"b", 3}}, one.type, "me");
    // Taken before Setup and compared as differences, since the cases share one profile and its
    // totals grow with each.
    const int before = Me().GetTotalOnline(), wins = Me().GetOnlineWin(), rating = Me().GetEloSystem();
    panel->Setup();
    one.goes();
    app.step(3);
    EXPECT_EQ(Me().GetTotalOnline(), before + 1);
    EXPECT_EQ(Me().GetOnlineWin(), wins + 1);
    // One comparison serves both kinds of room: the rating has to rise in a RANK room and must not
    // rise in a NORMAL one.
    EXPECT_EQ(Me().GetEloSystem() > rating, one.type == ROOM_TYPE::RANK);
    EXPECT_EQ(Asked(RequestType::UpdateProfile), 1);
    // Not every case leaves the panel, so 0 is fine; leaving twice isn't.
    EXPECT_LE(left, 1);
  }
}

TEST_F(BattleEndTest, WhoLeavesWhileOthersPlayIsBehindThem) {
  Open({{"me", 9}, {"b", 3, kPlays}, {"c", 2, kPlays}, {"d"}});
  panel->Setup();
  panel->CloseResult();
  // 9 points are the most in the room, yet it is a loss, because b and c were still playing.
  EXPECT_EQ(Me().GetOnlineLose(), 1);
  EXPECT_EQ(closed, 1);

  Open({{"me", 9}, {"b", 3, kPlays}}, ROOM_TYPE::NORMAL);
  panel->Setup();
  panel->CloseResult();
  EXPECT_EQ(left, 0) << "it asks first";
  // The 1 is the battle from the first half; the second isn't counted while the question is open.
  EXPECT_EQ(Me().GetTotalOnline(), 1);
}

TEST_F(BattleEndTest, AJoinThatIsNeverAnsweredGivesTheButtonsBack) {
  // The host is "a" by default, so "me" is a guest here and playing again means asking to join.
  Open({{"a", 9}, {"me", 3}}, ROOM_TYPE::NORMAL);
  panel->TakeFinish();
  panel->OnFinish(1);
  panel->OnReplay();
  // The second press falls into the wait for an answer and must not send another request.
  panel->OnReplay();
  app.step(3);
  EXPECT_EQ(Asked(RequestType::JoinRoom), 1);
  EXPECT_FALSE(panel->CanBack());
  // The wait is given up after about 10 seconds. Then going back is possible again and, as the 2
  // below shows, so is a new try.
  app.run(10.1);
  EXPECT_TRUE(panel->CanBack());
  EXPECT_EQ(left, 0);
  panel->OnReplay();
  app.step(3);
  EXPECT_EQ(Asked(RequestType::JoinRoom), 2);
}

TEST_F(BattleEndTest, AHostWhoIsAnsweredTooLateKeepsTheRoom) {
  std::function<void(const Json&)> answerLate;
  // The old handler is copied into the capture before the new one takes its place, so calling
  // usual reaches the server's own handling and not this lambda again. The answer function of the
  // latest request that wants one is kept for later use.
  server.server.onEvent = [&, usual = server.server.onEvent](int64_t who, const std::string& event,
                                                             const Json& request, const auto& answer) {
    usual(who, event, request, answer);
    if (answer) answerLate = answer;
  };
  Open({{"me", 9}, {"b", 3}}, ROOM_TYPE::NORMAL, "me");
  panel->TakeFinish();
  panel->OnFinish(0);
  panel->OnReplay();
  // Long enough for the panel to stop waiting, so the answer below comes after that.
  app.run(10.1);
  ASSERT_TRUE(answerLate);
  // The answer names the same room 1007 with "me" as its owner; a LeaveRoom sent in return would
  // give up the host's own room.
  answerLate(Json::Parse(R"({"result_code": 1, "unique_id": "1007", "room_type": 1, "owner": "me"})").value);
  app.step(3);
  EXPECT_EQ(Asked(RequestType::LeaveRoom), 0);
}

TEST_F(BattleEndTest, ShowsAfterWatchingWhatHappenedMeanwhile) {
  Open({{"a", 5, kPlays}, {"b", 3, kPlays}, {"me"}});
  panel->Setup();
  EXPECT_TRUE(AskedByNavigation().isFieldCovered());
  panel->object().SetActive(false);
  EXPECT_FALSE(AskedByNavigation().isFieldCovered()) << "the field is heard, not the menus' music";
  // Changed while the panel is hidden, so the 50 can only show if the panel reads the room again
  // when it is activated.
  SocketIOManager::Instance()->Room->list_player_view[0]->score = 50;
  panel->object().SetActive(true);
  EXPECT_EQ(panel->object().GetInChildren<ResultOnlineItemView>()->ShownScore(), 50);
}

// Hiding the panel must not write an old favourite state over a newer one. Each setting is tried
// twice: first the song becomes a favourite on this profile, then a whole new profile arrives
// while the panel is open.
TEST_F(BattleEndTest, LeavesToPlaylistsWhatIsAFavouriteWhereTheyAreUsed) {
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->id = 71;
  const auto songs = std::make_shared<ConfigSongData>();
  songs->records = {song};
  songs->OnDataLoaded();
  ConfigManager::Instance()->SetConfigSongData(songs);
  GlobalService::Instance()->SetCurrentSongPlay(song);
  for (const bool hasPlaylists : {false, true}) {
    SCOPED_TRACE(hasPlaylists);
    preferences().SetInt("GM_IsPlaylistEnabled", hasPlaylists);
    Open({{"a", 5, kPlays}, {"me"}});
    panel->Setup();
    // With playlists the profile is changed past the panel, which must leave that alone; without
    // them the panel's own button does it and the change has to last.
    if (hasPlaylists) Profile().SetFavorite(song.get(), true, "playlist");
    else panel->ToggleFavorite();
    panel->object().SetActive(false);
    EXPECT_TRUE(Profile().IsFavorite("71"));
    // Takes the favourite away again, so the next part can't pass on what this one left behind.
    Profile().SetFavorite(song.get(), false, "");

    Open({{"a", 5, kPlays}, {"me"}});
    panel->Setup();
    PlayerDataModel account;  // who signs in here brings theirs
    account.favorite.Add("71");
    Me().SetDataFromServer(std::move(account));
    panel->object().SetActive(false);
    EXPECT_TRUE(Profile().IsFavorite("71"));
    Profile().SetFavorite(song.get(), false, "");
  }
}

// A song costs 10 shards and there are two to win. From 8: one more makes 9 and no song; 2 more
// make 11, one song and 1 left; 24 more make 25, the second song and 15 left. Those 15 would pay
// for another, but none remains, so they are kept, and saving again with nothing gained changes
// nothing.
TEST_F(BattleEndTest, AFullSetOfShardsIsOneSong) {
  const auto test = std::make_shared<AbTestModel>();
  test->abName = "AB_NEXT_EVOLUTION_SONGSHARD_REVAMP";
  test->listData = {R"({"isUsingSongShard": true, "unlockShard": 10})"};
  AbtestController::Instance()->listAllAbtestModel = {test};
  const auto songs = std::make_shared<ConfigSongData>();
  for (const int id : {71, 72}) {
    songs->records.push_back(std::make_shared<ConfigSongDataItem>());
    songs->records.back()->id = id, songs->records.back()->levelUnlock = unlock_code::kShard;
  }
  ConfigManager::Instance()->SetConfigSongShard(songs);
  struct Case {
    int gained, songs, left;
  };
  // Returns a reference, so the same helper both reads and sets the count, and looks the profile
  // up at each call.
  const auto held = []() -> int& { return Profile().SyncLocalData().CurrentSongShard; };
  held() = 8;
  for (const Case& one : {Case{1, 0, 9}, {2, 1, 1}, {24, 2, 15}, {0, 2, 15}}) {
    ResultSongShardSystem shards;
    held() += one.gained;
    shards.SaveSong();
    SCOPED_TRACE(one.gained);
    EXPECT_EQ(held(), one.left);
    // SongsToWin holds what is still to be won, so 2 minus its size is the number won so far.
    EXPECT_EQ(2 - ResultSongShardSystem::SongsToWin().size(), size_t(one.songs));
  }
  app.step(2);
  app.kill();
  // Read once more after the app was killed: the shards and both songs must still be there.
  EXPECT_EQ(held(), 15);
  EXPECT_TRUE(Me().IsSongPurchased("71") && Me().IsSongPurchased("72"));
}

// A newer copy of the profile brings the same news as a sign-in.
TEST_F(BattleEndTest, OnlyWhoSignsInThereGetsTheirPointsAndOnce) {
  for (const bool cameAsGuest : {true, false}) {
    SCOPED_TRACE(cameAsGuest);
    HttpPeer peer;
    ConfigManager::Instance()->configsFrb->newRankingUrl = peer.Url("");
    Open({{"a", 200}, {"me", 120}});
    // Seat 1 is "me". This id equals the facebook_id set below, so in this round the player had
    // the account during the battle already.
    if (!cameAsGuest) SocketIOManager::Instance()->Room->list_player_view[1]->user_id = "me";
    GlobalService::Instance()->isGamePlay = true;
    panel->TakeFinish();
    panel->OnFinish(1);
    EXPECT_FALSE(AskedByProfile().isSongUnderWay()) << "the account would wait for its end";
    Profile().facebook_id = "me";
    // The same news comes twice, but the points may be posted only the first time.
    for (int times = 0; times < 2; ++times) {
      MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
      app.run(0.5);
    }
    std::vector<std::string> posted;
    for (const auto& asked : peer.asked()) {
      if (asked.path.ends_with("postScore")) posted.push_back(UnescapeUrl(asked.body));
    }
    // The flag serves as a number: one post for a guest who signs in afterwards, none for a player
    // who already had the account.
    ASSERT_EQ(posted.size(), cameAsGuest);
    if (cameAsGuest) EXPECT_NE(posted[0].find("50"), std::string::npos) << posted[0];
  }
}

TEST_F(BattleEndTest, RowsFollowTheirPlayersAndAskForNoPictureAgain) {
  HttpPeer peer;
  setenv("BRASSWICK_playerPictureUrl", peer.Url("").c_str(), 1);
  Open({{"a", 5, kPlays}, {"b", 3, kPlays}, {"me"}});
  auto& players = SocketIOManager::Instance()->Room->list_player_view;
  // Done before Setup, so that the rows ask for pictures by these ids from the start.
  for (const auto& player : players) player->user_id = "account-" + player->sid;
  panel->Setup();
  app.run(0.5);
  const size_t asked = peer.asked().size();
  EXPECT_GT(asked, 0u);
  const Ref first = panel->object().GetInChildren<ResultOnlineItemView>();
  ASSERT_EQ(first->M_player()->sid, "a");
  EXPECT_EQ(RectOf(first->object()).position.y, 0);

  // b moves to the front with 9 points against a's 5. The row that showed a must go on showing a
  // and slide down, not be filled with b, which is why no picture is asked for again.
  std::swap(players[0], players[1]);
  players[0]->score = 9;
  panel->RefreshUI();
  app.run(0.5);
  EXPECT_EQ(first->M_player()->sid, "a");
  EXPECT_LT(RectOf(first->object()).position.y, -100);
  EXPECT_EQ(peer.asked().size(), asked);
  // The environment belongs to the whole process, so later tests would see the address too.
  unsetenv("BRASSWICK_playerPictureUrl");
}

}  // namespace
