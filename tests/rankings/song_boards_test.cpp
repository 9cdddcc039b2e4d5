// The boards of songs, friends among them, and what is shared of both.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <numeric>

#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/net/http_peer.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "playerdata/player_data_service.h"
#include "rankings/friends/facebook_result_controller.h"
#include "rankings/share/social_post.h"
#include "rankings/songs/song_level_ranking.h"
#include "session/run_result.h"

namespace {

using testing::ElementsAre;

constexpr const char *kSongBoard = "/cloud/functions/GetEachSongTop100",
                     *kFriendsCall = "/cloud/functions/QueryLevelRankFriendsInParse";

// A game that knows a back end, and somebody with friends.
struct SongBoards : testing::Test {
  // Puts its address into the environment as soon as it exists. It is a member, so this happens
  // before the fixture's constructor calls Begin; the destructor takes the address away again for
  // later tests.
  struct Peer : HttpPeer {
    Peer() { setenv("BRASSWICK_cloudBaseUrl", Url("/cloud").c_str(), 1); }
    ~Peer() override { unsetenv("BRASSWICK_cloudBaseUrl"); }
  };
  TestApp app{{.firstScene = (MakeGameContent(), "")}};
  Peer peer;

  SongBoards() { Begin(); }
  // The bus comes before the service. A test that restarts the app and goes on with the service
  // calls this again.
  static void Begin() {
    MessageBus::Instance()->Initialize();
    Service();
  }
  static LevelRankingService& Service() { return *LevelRankingService::Instance(); }
  int Asked(const char* path) const {
    return int(std::ranges::count(peer.asked(), path, &HttpPeer::Asked::path));
  }
  // Ends a run as the game would: the profile gets the score first, then the service gets the run.
  void Reach(int song, int score, int stars = 3, int crowns = 0) {
    Profile().UpdateSongDataScore(song, crowns, stars, score, false, "");
    RunResult run;
    run.song = Row(song);
    run.score = score, run.stars = stars, run.crowns = crowns;
    Service().TakeRun(run);
  }
  static SongRow Row(int id) {
    const auto song = std::make_shared<ConfigSongDataItem>();
    song->id = id;
    song->songName = "Song " + std::to_string(id);
    return song;
  }
  // Sets the board's answer from now on: one leader with 900 points and the player's own place,
  // where -1 stands for none. It comes after the given seconds.
  void TellBoard(const std::string& leader, int place, double after = 0) {
    peer.Answers(kSongBoard,
                 {.body = R"({"code":0,"result":{"result_code":1,"index_me":)" + std::to_string(place) +
                          R"(,"data":[{"facebook_name":")" + leader + R"(","score":900,"rank":1}]}})",
                  .delay = after});
  }
  static SongLevelRanking& MakePanel() {
    return *Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_SongLeaderBoard"),
                        &SceneObject::Make("Place"))
                .Get<SongLevelRanking>();
  }
  // Changes the account and announces that its data has been synced, then gives the service a
  // second to react.
  void SignIn(const std::string& id) {
    Profile().facebook_id = Profile().facebook_name = id;
    MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
    app.run(1);
  }
  // Friends with these scores in song 7.
  void TellFriends(const std::vector<int>& scores) {
    Json data = Json::Object();
    for (const int score : scores) {
      // A score of 300 makes the friend f300, so the tests can name friends by their points.
      const std::string id = "f" + std::to_string(score);
      data.Set(id, Json::Object({{"id", id},
                                 {"name", id},
                                 {"new_rank", Json::Object({{"7", Json::Object({{"score", score}})}})}}));
    }
    const Json result = Json::Object({{"result_code", 1}, {"data", std::move(data)}});
    peer.Answers(kFriendsCall, {.body = Json::Object({{"code", 0}, {"result", result}}).Dump()});
  }
};

TEST_F(SongBoards, OrderByWhatCounts) {
  const InfoPlayerInSong plain{.player_name = "A", .score = 900, .scoreMult = 900},
      boosted{.player_name = "B", .score = 500, .scoreMult = 1500};
  // With the multiplier 1500 beats 900 and B leads; without it 900 beats 500 and A does. At equal
  // points a crown counts for more than three stars. With all else equal the name decides, and a
  // capital Z (90) comes before a small a (97).
  const struct {
    InfoPlayerInSong first, second;
    bool usesMultiplier;
  } cases[] = {{{.score = 900, .star = 0, .crown = 1}, {.score = 900, .star = 3, .crown = 1}, false},
               {{.score = 900, .star = 0, .crown = 1}, {.score = 900, .star = 3}, false},
               {boosted, plain, true},
               {plain, boosted, false},
               {{.player_name = "Zoe", .score = 5}, {.player_name = "amy", .score = 5}, false}};
  for (const auto& [first, second, usesMultiplier] : cases) {
    EXPECT_LT(CompareInfoPlayerInSong(usesMultiplier).Compare(first, second), 0);
    // Tried the other way round as well, so that a comparison which calls them equal fails.
    EXPECT_GT(CompareInfoPlayerInSong(usesMultiplier).Compare(second, first), 0);
  }
}

TEST_F(SongBoards, AskAgainOnlyForABetterScore) {
  TellBoard("Amy", 12);
  Reach(7, 500);
  app.run(1);
  // An equal or a lower score cannot improve the place, so no request is made and the count stays
  // at 1. The 600 below beats 500 and makes it 2.
  Reach(7, 500);
  Reach(7, 300);
  app.run(1);
  EXPECT_EQ(Asked(kSongBoard), 1);
  TellBoard("Amy", 4);
  Reach(7, 600);
  app.run(1);
  EXPECT_EQ(Asked(kSongBoard), 2);
  EXPECT_EQ(Json::Parse(peer.asked().back().body).value["score"].AsInt(), 600);
  // The place went from 12 to 4, so the new answer has replaced the one that was kept.
  EXPECT_EQ(Service().KnownBoard(LevelRankingService::BoardOf(*Row(7)))->index_me, 4);
}

TEST_F(SongBoards, KeepEachMultipliersBoardApart) {
  auto multiplied = std::make_shared<AbTestModel>();
  multiplied->abName = "AB_NEXT_EVOLUTION";
  multiplied->listData = {R"({"isUsingMultiplier": true})"};
  AbtestController::Instance()->listAllAbtestModel.push_back(std::move(multiplied));
  peer.Answers("/cloud/functions/GetSongLeadMult",
               {.body = R"({"code":0,"result":{"index_me":4,"data":[]}})"});
  LevelRankingService::isCurrentMultiplierOnly() = true;
  Profile().multiplier = 3;
  Reach(7, 500);
  app.run(1);
  const auto board = LevelRankingService::BoardOf(*Row(7));
  ASSERT_TRUE(Service().KnownBoard(board));
  // The same board is asked for twice. It is known at multiplier 3, for which the answer came, and
  // must be unknown at 4, or the places of one multiplier would be shown for another.
  Profile().multiplier = 4;
  EXPECT_FALSE(Service().KnownBoard(board));
  // This is state shared by the whole process, so it is put back before the row is tried and for
  // later tests.
  LevelRankingService::isCurrentMultiplierOnly() = false;

  auto& row = *Instantiate(*LoadResource<Template>("templates/rankings/SongRankRow"))
                   .Get<LevelRankingSongItemView_UI>();
  row.InitUI({.player_name = "Amy", .score = 800, .scoreMult = 700, .multiplier = 3}, 4);
  // With the switch off the row shows the plain score of 800 and not the 700 of scoreMult, but
  // still names the multiplier.
  EXPECT_EQ(row.figure->Text(), "800");
  EXPECT_EQ(row.multiplier->Text(), "x3");
}

TEST_F(SongBoards, ShowNoOtherSongsRows) {
  SongLevelRanking& panel = MakePanel();
  // The name in the first row of the list, or no text while no row is shown.
  const auto leader = [&panel] {
    const SceneObject* const row = panel.listView->mLoopListView->ShownItem(0);
    return row ? row->Get<RankRow>()->userName->text() : "";
  };
  // Amy's answer takes 2 seconds, and after 0.5 the panel moves on to song 8, which is answered at
  // once. Hers therefore comes last, when her song is no longer on show.
  TellBoard("Amy", 12, 2);
  panel.OnSet(Row(7));
  app.run(0.5);
  TellBoard("Leo", 3);
  panel.OnSet(Row(8));
  app.run(1);
  EXPECT_EQ(leader(), "Leo");
  app.run(3);  // the first one's answer comes
  EXPECT_EQ(leader(), "Leo");
  EXPECT_EQ(panel.meRanking->place->Text(), "3");
  EXPECT_EQ(Service().KnownBoard(LevelRankingService::BoardOf(*Row(7)))->index_me, 12) << "kept for its song";

  // An error in place of a result must show the failure, and TryAgain must then ask for the same
  // song, 9, without another OnSet.
  peer.Answers(kSongBoard, {.body = R"({"code":141,"error":"busy"})"});
  panel.OnSet(Row(9));
  app.run(1);
  EXPECT_TRUE(panel.listView->failed->IsActive());
  TellBoard("Ines", -1);
  panel.listView->TryAgain();
  app.run(1);
  EXPECT_EQ(leader(), "Ines");
  EXPECT_FALSE(panel.meRanking->object().IsActive()) << "who has no score has no place";

  // A success with null for its rows is an empty board and not a failure. The player's place is
  // still known and shown.
  peer.Answers(kSongBoard, {.body = R"({"code":0,"result":{"index_me":4,"data":null}})"});
  panel.OnSet(Row(10));
  app.run(1);
  EXPECT_FALSE(panel.listView->failed->IsActive());
  EXPECT_EQ(panel.meRanking->place->Text(), "4");
}

TEST_F(SongBoards, ShareAGuestsPlaceBetweenTheOthers) {
  ConfigManager::Instance()->configsFrb->newShareUrl = peer.Url("/shares");
  // The player is second by index_me, but none of the three rows is marked as the player's, so a
  // row has to be made for that place.
  peer.Answers(kSongBoard, {.body = R"({"code":0,"result":{"index_me":2,"data":[{"facebook_id":"a","rank":1},
      {"facebook_id":"b","rank":2},{"facebook_id":"c","rank":3}]}})"});
  SongLevelRanking& panel = MakePanel();
  panel.OnSet(Row(7));
  app.run(1);
  panel.ShareScreenshot();
  app.run(1);
  ASSERT_EQ(peer.asked().back().path, "/shares");
  const Json shared = Json::Parse(peer.asked().back().body).value;
  std::vector<int> ranks;
  for (const Json& row : shared["rawDataUser"].items()) ranks.push_back(int(row["rank"].AsInt()));
  // The player's own row is sent first, then the place below, then the one above.
  EXPECT_THAT(ranks, ElementsAre(2, 3, 1));
  EXPECT_TRUE(shared["rawDataUser"][0]["me"].AsBool());
}

TEST_F(SongBoards, NameWhomThePlayerHasPassed) {
  // Each case has the best score before, the new one, and the highest friend passed by it. From
  // 150 to 350 both f200 and f300 are passed, and f300 is named; a first 50 passes nobody. A 0
  // means that there is no such score.
  const struct {
    int before, now;
    const char* passed;
  } cases[] = {{150, 350, "f300"}, {150, 250, "f200"}, {0, 50, ""},
               {0, 150, "f100"},   {350, 350, ""},     {350, 0, ""}};
  TellFriends({400, 300, 200, 100});
  for (const auto& [before, now, passed] : cases) {
    SCOPED_TRACE(now);
    SignIn("");
    Profile().ClearPlayerSongs();
    // The old score has to be in the profile before the sign-in, so that the place among friends
    // is known before Reach changes it.
    if (before) Profile().UpdateSongDataScore(7, 0, 3, before, false, "");
    SignIn("me");
    ASSERT_TRUE(Service().IsSyncFinish());
    if (now) Reach(7, now);
    const auto friendPassed = Service().GetYouBeatPlayerBySong("7");
    EXPECT_EQ(friendPassed ? friendPassed->player_id : "", passed);
  }
  InfoInASong song{.listPlayer = {{.player_id = "me", .score = 5, .star = 3, .crown = 1}}};
  // The points are equal, but a second crown makes the result better, so it replaces the old one
  // although it has fewer stars.
  EXPECT_TRUE(song.AddorUpdateMeScore({.player_id = "me", .score = 5, .star = 1, .crown = 2}));
  EXPECT_EQ(song.listPlayer[0].crown, 2);
  EXPECT_EQ(song.listPlayer[0].star, 1) << "they count from the last crown";
}

TEST_F(SongBoards, KnowWhatWasReachedElsewhere) {
  TellFriends({400, 200});
  SignIn("me");
  Reach(7, 100);
  // Places count from 0: with 400 and 200 ahead, 100 is at 2. With 300 only f400 is ahead, which
  // gives 1.
  EXPECT_EQ(Service().GetRankMeBySong("7"), 2);
  Profile().UpdateSongDataScore(7, 0, 3, 300, false, "");  // as a sync brings it
  SignIn("me");
  EXPECT_EQ(Service().GetRankMeBySong("7"), 1);
  // Signing in again with the same account takes the new score from the profile without asking for
  // the friends again.
  EXPECT_EQ(Asked(kFriendsCall), 1);

  Reach(7, 500);
  EXPECT_EQ(Service().GetYouBeatPlayerBySong("7")->player_id, "f400");
  // This run must also clear the name of f400, left from the run before.
  Reach(7, 0, 0);
  EXPECT_FALSE(Service().GetYouBeatPlayerBySong("7")) << "nobody is passed without a point";
}

TEST_F(SongBoards, KeepFriendsForTheirAccountAlone) {
  const std::string file = app.dataFolder() + "/LocalRankCache";
  TellFriends({400, 300});
  SignIn("me");
  ASSERT_TRUE(ReadFile(file));
  // From here on the call fails, so after the restart the friends can only come from the file.
  peer.Answers(kFriendsCall, {.status = 500});
  // Saved at once, so that the account is still known after the restart.
  PlayerDataService::Instance()->ForceSave(true);
  app.restart();
  Begin();
  Service().Begin();
  app.run(1);
  EXPECT_EQ(Service().infoAllSong().GetListPlayerBySongId("7").size(), 2u) << "as the device knows them";
  EXPECT_TRUE(Service().dataNotMatch());
  int answers = 0;
  // A success would add 100, so a sum of 1 proves that the callback came exactly once and told of
  // a failure.
  Service().RetryInitFriendData([&answers](bool isThere) { answers += isThere ? 100 : 1; });
  app.run(1);
  EXPECT_EQ(answers, 1);

  SignIn("");
  // Friends with 100 to 499 points, so many that the table is not filled in one go. The test needs
  // to stop in the middle of that.
  std::vector<int> many(400);
  std::iota(many.begin(), many.end(), 100);
  TellFriends(many);
  // Done by hand, as SignIn would run for a whole second and could pass the half filled table.
  Profile().facebook_id = "me";
  MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
  ASSERT_TRUE(app.runUntil([] { return !Service().infoAllSong().DicSong.empty(); }));
  ASSERT_FALSE(Service().IsSyncFinish());
  peer.Answers(kFriendsCall, {.status = 500});
  // A retry that fails while the table is being filled must not break off the filling: all 400
  // have to arrive.
  Service().RetryInitFriendData();
  app.run(1);
  EXPECT_TRUE(Service().IsSyncFinish());
  EXPECT_EQ(Service().infoAllSong().GetListPlayerBySongId("7").size(), 400u)
      << "no table is left half filled";

  // Copied before the sign-out below deletes the file.
  const std::string mine = *ReadFile(file);
  SignIn("");
  EXPECT_FALSE(ReadFile(file));
  EXPECT_TRUE(Service().infoAllSong().dicFriend.empty());
  // The first copy belongs to another account, and the second is cut off within its JSON. Neither
  // may give this account any friends, and since the call still fails, nothing else could.
  for (const std::string& copy : {mine, std::string("{\"owner\": \"other\", \"dic")}) {
    WriteFile(file, copy);
    SignIn("other");
    EXPECT_TRUE(Service().infoAllSong().dicFriend.empty());
    SignIn("");
  }
}

TEST_F(SongBoards, ShowTheFaceOfWhomARowIsAbout) {
  WriteFile(app.dataFolder() + "/settings.json", R"({"playerPictureUrl": "http://people"})");
  app.restart();
  std::map<std::string, std::function<void(Ref<Sprite>)>> asked;
  SetPictureSource([&](const std::string& address, auto done) { asked[address] = done; });
  auto& row = *Instantiate(*LoadResource<Template>("templates/rankings/SongRankRow"))
                   .Get<LevelRankingSongItemView_UI>();
  row.object().SetActive(true);
  for (const char* id : {"a1", "a2"}) {
    row.InitUI({.player_id = id, .player_name = "<b>&\"", .score = 5}, 4);
    // Long enough for the row to ask for the picture. Below, a3 is replaced at once and never
    // asked for, and a2 has been asked for already, which leaves two requests.
    app.run(0.6);
  }
  row.InitUI({.player_id = "a3"}, 5);
  row.InitUI({.player_id = "a2", .player_name = "<b>&\""}, 4);
  app.run(0.6);
  ASSERT_EQ(asked.size(), 2u) << "nobody asks for whom is flung past";
  const Ref<Sprite> first = LoadResource<Sprite>("avatar/avatar_2"),
                    second = LoadResource<Sprite>("avatar/avatar_3");
  // The map is ordered by address, so the last entry is a2 and the first is a1. The answer for a1
  // comes last and must not replace the face of a2, whom the row is about.
  asked.rbegin()->second(second);
  asked.begin()->second(first);
  EXPECT_EQ(row.portrait->picture->sprite, second);
  EXPECT_EQ(row.userName->text(), "<b>&\"");
}

TEST(SharedBoard, HasThePlayerBetweenTwoOthers) {
  // The player is an index from 0, or -1 without a place. In the middle the player comes first,
  // then the place below and the one above: index 2 of 5 gives 3, 4, 2. The last of five gives 5,
  // 4, 3. Boards with fewer than three rows are filled up to the ranks 1, 2, 3. indexMe is 1 at
  // the top, 2 between others, 3 at the end and 0 for nobody.
  const struct {
    int count, player;
    std::vector<int> ranks;
    int indexMe;
  } cases[] = {{5, 0, {1, 2, 3}, 1}, {5, 4, {5, 4, 3}, 3}, {5, 2, {3, 4, 2}, 2},
               {2, 1, {1, 2, 3}, 2}, {1, 0, {1, 2, 3}, 1}, {5, -1, {1, 2, 3}, 0}};
  for (const auto& [count, player, ranks, indexMe] : cases) {
    std::vector<RawDataUserShare> board;
    for (int i = 0; i < count; ++i) board.push_back({.rank = i + 1, .fbId = "id", .name = "Somebody"});
    ShareDataRepones share;
    SocialPost::FillWindow(share, board, player);
    std::vector<int> shared;
    for (const RawDataUserShare& row : share.rawDataUser) {
      shared.push_back(row.rank);
      EXPECT_EQ(row.me, row.rank == player + 1);
      EXPECT_EQ(row.fbId.empty(), !row.me) << "others stay unknown";
    }
    EXPECT_EQ(shared, ranks);
    EXPECT_EQ(share.indexMe, indexMe);
  }
  // Of two words the first is kept, and of a single word only its first letter. That letter takes
  // two bytes in UTF-8, so a cut after one byte would break it.
  EXPECT_EQ(SocialPost::ParseNameUserToShare("Žofie Nová"), "Žofie...");
  EXPECT_EQ(SocialPost::ParseNameUserToShare("Žofie"), "Ž...");
}

}  // namespace
