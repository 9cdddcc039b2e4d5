// A season as the service tells it, and as the player meets it.

#include <sys/mman.h>

#include <filesystem>

#include "base/bus/message_bus.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/files/files.h"
#include "engine/net/http.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/web_image.h"
#include "killed.h"
#include "navigation/view_stack/sv_root.h"
#include "rankings/boards_peer.h"
#include "rankings/seasons/promote_popup.h"
#include "rankings/seasons/season_board.h"
#include "rankings/seasons/season_rules.h"

namespace {

using BattleMode::SeasonReward, BattleMode::ResultDataUserSeason;

// A game that knows a service of seasons, which answers each path as it is told.
struct Season : testing::Test {
  Season() {
    MakeGameContent();
    MessageBus::Instance()->Initialize();
    Localization::Load(LoadResource<TextAsset>("localization")->text);
    // Members are built before this body runs, so the peer already has an address to give.
    ConfigManager::Instance()->configsFrb->newRankingUrl = peer.Url("");
    Profile().facebook_id = "me";
    app.run(0.5);
  }
  APIRankingController& Ranking() { return *APIRankingController::Instance(); }
  LocalRankBMData& Mine() { return Ranking().RankingData(); }
  void Answer(const char* path, const std::string& json) {
    peer.Answers(std::string("/api/") + path, {.body = json});
  }
  // Counts requests by the end of their path, so the part before it need not be given.
  int Asked(std::string_view path) {
    return int(
        std::ranges::count_if(peer.asked(), [path](const auto& one) { return one.path.ends_with(path); }));
  }
  // What a request sent as data, with the escapes undone, or "none" if it has no such field.
  // Everything after "&data=" is taken, 6 characters on, so data has to be the last field of the
  // body.
  std::string DataOf(size_t request) {
    const std::string& body = peer.asked().at(request).body;
    const size_t at = body.find("&data=");
    return at == body.npos ? "none" : UnescapeUrl(body.substr(at + 6));
  }
  // Sets up bands of places by the last place of each: 1, 2, 3, 10, 50, 100 stands for the first
  // three places alone, then 4 to 10, 11 to 50 and 51 to 100. SetupPromotion comes last because it
  // needs the rewards in place.
  void KnowBands(const std::vector<int>& ends) {
    Ranking().seasonRewards.clear();
    for (const int rank : ends) Ranking().seasonRewards.push_back({.rank = rank, .rank_frame = "F"});
    Ranking().SeasonDuration = 28;
    Ranking().SetupPromotion();
  }

  TestApp app;
  HttpPeer peer;
};

// The time left is in milliseconds: 28 * 24 * 3,600,000 is 2,419,200,000.
constexpr const char* kSeasonOf28Days =
    R"({"result_code": 1, "time_left": 2419200000, "data": {"season": 8, "duration": 28, "season_rewards": [
        {"rank": 1}, {"rank": 2}, {"rank": 3}, {"rank": 10, "diamond": 5}, {"rank": 50}, {"rank": 100}]}})";

TEST_F(Season, HasTwentyEightDaysAndTheyPassInTheBackground) {
  constexpr int64_t kHour = 3'600'000;
  // From a day upwards the text has days and hours, below that hours and minutes, both rounded
  // down: 26.5 hours give 01d 02h, and a millisecond less than an hour gives 00h 59m.
  const std::pair<int64_t, const char*> cases[] = {{28 * 24 * kHour, "28d 00h left"},
                                                   {26 * kHour + kHour / 2, "01d 02h left"},
                                                   {5 * kHour + 7 * 60000, "05h 07m left"},
                                                   {kHour - 1, "00h 59m left"}};
  for (const auto& [left, text] : cases) EXPECT_EQ(SeasonBoard::CountDownText(left), text);

  Answer("fetchSeason", kSeasonOf28Days);
  Ranking().FetchSeasonRanking();
  app.run(0.5);
  EXPECT_EQ(DataOf(0), "none");
  EXPECT_EQ(Ranking().serverSeason, 8);
  const int64_t before = Ranking().TimeLeft();
  EXPECT_GT(before, 27 * 24 * kHour);
  // One jump of 3600 seconds must take an hour off the time left, within 100 ms.
  app.hitch(3600);
  EXPECT_NEAR(double(before - Ranking().TimeLeft()), double(kHour), 100);
}

TEST_F(Season, ShowsBandsAsRowsOrAsChests) {
  KnowBands({1, 2, 3, 10, 50, 100});
  // The bands that end at 1, 2, 3 and 10 share the first promotion, so six bands make three
  // promotions: 1 to 10, 11 to 50 and 51 to 100.
  ASSERT_EQ(Ranking().promotions.size(), 3u);
  EXPECT_EQ(Ranking().promotions[1].title, "Places 11 to 50");
  EXPECT_EQ(Ranking().promotions[2].rank, 51);
  const std::vector<BattleMode::UserRankingModel> users(100);
  // With true, each of the three promotions adds a row to the 100 players. With false there are
  // only players, so rows[9] is place 10, the last of the first promotion, and rows[10] is place
  // 11.
  EXPECT_EQ(SeasonBoard::RowsOf(users, true).size(), 103u);
  const auto rows = SeasonBoard::RowsOf(users, false);
  EXPECT_EQ(rows[9].promotionData.rewardIdx, 0);
  EXPECT_EQ(rows[10].promotionData.rewardIdx, 1);
  EXPECT_EQ(rows[99].promotionData.rewardIdx, 2);
  // A place beyond the last band, such as 250, still falls into the last promotion, while 0 is no
  // place and gives rank -1.
  EXPECT_EQ(SeasonBoard::GetPromotionData(250).rewardIdx, 2);
  EXPECT_EQ(SeasonBoard::GetPromotionData(0).rank, -1);
  EXPECT_EQ(RuleRewards(Ranking().seasonRewards, 28).size(), 3u);
  // No single places at the top this time, so the first rule covers everything from 1 to 20.
  KnowBands({20, 50, 100, 200});
  EXPECT_EQ(RuleRewards(Ranking().seasonRewards, 28).at(0).id, "Places 1-20");
}

TEST_F(Season, AsksForTheNewestThatIsOverAndUnclaimed) {
  Ranking().serverSeason = 8;
  // An entry of the history begins with its season and ends with whether it was claimed. Season 8
  // is still running, so its entry never counts and 7 is the newest that can. Once 7 is claimed,
  // an unclaimed 6 is next; with nothing left the answer is -1. A 7 missing from the history comes
  // before an unclaimed 5.
  const struct {
    std::vector<RankingMatchHistory> history;
    int season;
  } cases[] = {{{}, 7},  // the player may have won without ever looking
               {{{7, 3, false}}, 7},
               {{{7, 3, false}, {8, 5, false}}, 7},
               {{{6, 3, false}, {7, 3, true}, {8, 5, false}}, 6},
               {{{7, 3, true}, {8, 5, false}}, -1},
               {{{5, 3, false}, {8, 5, false}}, 7}};
  for (const auto& one : cases) {
    Mine().history = one.history;
    EXPECT_EQ(Ranking().SeasonToClaim(), one.season) << one.history.size();
  }
  // The history is still that of the last case, with 5 and 8. The refusal for 7 has to be
  // remembered, or the game would ask for 7 again and never get to 5.
  Answer("getUserSeason", R"({"result_code": -2})");
  Ranking().GetUserSeason(7);
  app.run(0.5);
  EXPECT_EQ(Ranking().SeasonToClaim(), 5) << "there was no place in the seventh";
}

TEST_F(Season, PaysOnceAndReportsUntilItIsHeard) {
  Answer("getUserSeason", R"({"result_code": 2, "season": 7, "current_season": 8, "final_rank": 4,
      "data": {"rank": 10, "rank_frame": "F1,M1", "avatar": ["Epic_A"], "diamond": 100}})");
  // The report is refused each time, so the service goes on offering the same reward.
  Answer("setClaimed", R"({"result_code": -2})");
  const int before = PlayerDataService::Instance()->GetRuby();
  // The second round brings the reward again. The 100 must not be paid twice, but the report has
  // to be sent again because the first was not accepted.
  for (int time = 0; time < 2; ++time) {
    Ranking().GetUserSeason(7);
    app.run(0.5);
  }
  EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), before + 100);
  EXPECT_EQ(Asked("setClaimed"), 2);
  // The reward is handed out for telling once in each run of the game. After a kill it is handed
  // out again, until EndTelling has marked season 7 as told.
  EXPECT_TRUE(Ranking().TakeUntoldReward());
  EXPECT_FALSE(Ranking().TakeUntoldReward());
  app.kill();
  EXPECT_TRUE(Ranking().TakeUntoldReward()) << "the player never saw what it was";
  Ranking().EndTelling(7);
  app.run(5);  // the profile is written a little later
  app.kill();
  EXPECT_FALSE(Ranking().TakeUntoldReward());
  EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), before + 100);
  // The rank_frame "F1,M1" is split at its comma into a frame and a sub frame.
  EXPECT_EQ(Ranking().Frame() + Ranking().SubFrame(), "F1M1");
  EXPECT_EQ(Mine().allAvatar, std::vector<std::string>{"Epic_A"});
}

// Each season anew, with a kill after one more step with the disk. The service outlives the game.
TEST(SeasonReward, IsPaidOnceWhereverTheGameIsKilled) {
  TestApp app;
  const std::string part = app.dataFolder() + "/.ProfileService.part";
  struct Service {
    int claimed;  // the last season of which it has heard
  };
  // Shared memory stays common to a process and its forks, so what the service hears in a process
  // that is killed is still known here. Anonymous memory starts as zeros, so claimed is 0 and
  // season 1 counts as unclaimed.
  void* const shared =
      mmap(nullptr, sizeof(Service), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  Service& service = *static_cast<Service*>(shared);
  int season = 1, heardBefore = 0;
  HttpPeer peer;
  // Answers for whichever season the loop is in, as season is captured by reference. Code 2 offers
  // the reward, and 3 says that it was claimed before.
  peer.Answers([&](const HttpPeer::Asked& asked) -> HttpPeer::Answer {
    if (asked.path.ends_with("setClaimed")) {
      service.claimed = season;
      return {.body = R"({"result_code": 1})"};
    }
    const Json data = Json::Object({{"diamond", 100}});
    return {.body = Json::Object({{"result_code", service.claimed == season ? 3 : 2},
                                  {"season", season},
                                  {"current_season", season + 1},
                                  {"data", data}})
                        .Dump()};
  });
  // Needed at the start and again after each kill, before anything is asked.
  const auto begin = [&] {
    ConfigManager::Instance()->configsFrb->newRankingUrl = peer.Url("");
    Profile().facebook_id = "me";
  };
  const auto ask = [&] {
    APIRankingController::Instance()->GetUserSeason(season);
    app.step(12);
  };
  // Restarts the game after a kill and asks once more. Whether the service had already heard is
  // counted first, because the new request may change it. Each season pays 100, so after season 3
  // the sum must be 300: 200 would be a lost payment, 400 a double one.
  const auto comeBack = [&] {
    heardBefore += service.claimed == season;
    app.kill();
    begin();
    ask();
    EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), 100 * season);
    EXPECT_EQ(service.claimed, season);
  };
  begin();
  // The season is also the number of steps until the kill: season 1 is cut after one step, season
  // 2 after two, until a round gets through without being killed.
  for (bool isKilled = true; isKilled; ++season) {
    isKilled = KillAfter(season, ask);
    comeBack();
  }
  EXPECT_GE(heardBefore, 1);
  // There were season - 1 rounds. Had the service heard in all of them, no kill would have come
  // before the report, and the order of paying and reporting would not have been tried.
  EXPECT_LT(heardBefore, season - 1);

  // A folder in the place of the profile's partial file makes the writing fail. A payment that
  // could not be stored must not be reported, or it would be lost with the next kill.
  std::filesystem::create_directories(part);
  ask();
  EXPECT_NE(service.claimed, season) << "the disk is full";
  DeleteFolder(part);
  // With the folder gone, the same season is paid and reported after all.
  comeBack();
  munmap(shared, sizeof(Service));
}

TEST_F(Season, MarksNothingWithoutAReward) {
  // Code 2 promises a reward, but there is no data with it. Nothing may be marked or reported, so
  // that the season can still be claimed later.
  Answer("getUserSeason", R"({"result_code": 2, "season": 7, "current_season": 8})");
  Ranking().GetUserSeason(7);
  app.run(0.5);
  EXPECT_TRUE(Mine().history.empty());
  EXPECT_EQ(Asked("setClaimed"), 0);
}

TEST_F(Season, SendsNamesAsTheyWereTyped) {
  // The quotes would end a JSON text too early, and & and = would split the form's fields, unless
  // both are escaped.
  Profile().facebook_name = "A \"B\" & c=d";
  int code = 0;
  Ranking().PostScore(50, 1, [&](const auto& reply) { code = reply.result_code; });
  app.run(0.5);
  EXPECT_EQ(code, BattleMode::ResultData::kDataError) << "nobody answers that";
  // The request was recorded although no answer was set for it, so what was sent can still be
  // read.
  EXPECT_EQ(Json::Parse(DataOf(0)).value["facebook_name"].AsText(), Profile().facebook_name);
  EXPECT_EQ(Json::Parse(DataOf(0)).value["index"].AsInt(), 1);
}

TEST_F(Season, BoardSaysThatNothingCameAndTriesAgain) {
  // The answer would take 100 seconds. The board must still be loading after 1 second and must
  // have given up by 21.
  peer.Answers("/api/fetchSeason", {.delay = 100});
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  SeasonBoard& board =
      *Instantiate(*LoadResource<Template>("templates/rankings/SeasonBoard"), &canvas).Get<SeasonBoard>();
  app.run(1);
  EXPECT_TRUE(board.loading->IsActive());
  app.run(20);
  EXPECT_TRUE(board.failed->IsActive());
  EXPECT_FALSE(board.userUI->object().IsActive()) << "it would cover the button";

  Answer("fetchSeason", kSeasonOf28Days);
  Answer(
      "top",
      R"({"result_code": 1, "data": [{"facebook_id": "a", "battle_points": 20}, {"facebook_id": "me", "battle_points": 9}]})");
  Answer("rankMe", R"({"result_code": 1, "rank_me": 2, "battle_points": 9})");
  // The answers have to be replaced before this, as a load now needs the season, the top and the
  // player's own place.
  board.Load();
  app.run(1);
  ASSERT_EQ(board.dataRanking().size(), 2u);
  EXPECT_TRUE(board.dataRanking()[1].isMe);
  EXPECT_TRUE(board.userUI->object().IsActive());
  EXPECT_EQ(board.userUI->playerPoint->Text(), "9");
  EXPECT_EQ(board.seasonTxt->Text(), "Season 8");

  // Only the season is refused now; the top and the player's place are answered as before.
  Answer("fetchSeason", R"({"result_code": 2})");
  board.Load();
  app.run(1);
  EXPECT_TRUE(board.known->IsActive()) << "what came before stays";
}

TEST_F(Season, GiftOpensWhateverItsPicturesDo) {
  ConfigManager::Instance();
  // Epic_A is answered within the call itself and anything else 0.1 seconds later with no sprite,
  // so the gift meets an early answer and a missing picture. The second round has no pictures at
  // all. Each time the button and the items must appear.
  SetPictureSource([](const std::string& address, auto done) {
    if (address.find("Epic_A") != address.npos) done(LoadResource<Sprite>("avatar/avatar_2"));
    else CallLater(0.1, [done] { done({}); });
  });
  setenv("BRASSWICK_rankedArtUrl", "http://art", 1);
  ResultDataUserSeason reply;
  reply.season = 7;
  for (const std::vector<std::string>& pictures : {std::vector<std::string>{"Epic_A", "Rare_B"}, {}}) {
    reply.data = SeasonReward{.avatar = pictures, .diamond = 5};
    SV_Root::Instance()->LoadPopup("BattleRankingRewardPopup", reply);
    app.run(4);
    SVView* const popup = SV_Root::Instance()->top();
    ASSERT_TRUE(popup);
    EXPECT_TRUE(popup->object().Find("Take")->IsActive());
    EXPECT_TRUE(popup->object().Find("Items")->IsActive());
    popup->OnKeyBack();
    app.run(0.5);
    EXPECT_FALSE(SV_Root::Instance()->top());
  }
  // The environment belongs to the whole process, so the address must not stay for later tests.
  unsetenv("BRASSWICK_rankedArtUrl");
}

TEST_F(Season, PictureIsChosenAmongThoseThatWereWon) {
  Mine().allAvatar = {"Epic_A", "Rare_B"};
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  SceneObject& item = Instantiate(*LoadResource<Template>("templates/rankings/SeasonAvatarItem"), &canvas);
  const SceneObject& dot = *item.Find("News/Dot");
  EXPECT_TRUE(dot.IsActive());
  SV_Root::Instance()->LoadPopup("BattleRankingSeasonAvatarPopup", Mine().allAvatar);
  app.run(0.5);
  const SceneObject& pictures = *SV_Root::Instance()->top()->object().FindBelow("Content");
  ASSERT_EQ(pictures.children().size(), 3u) << "with that of the account";
  // The last of the three is Rare_B.
  pictures.children()[2]->Get<Button>()->Click();
  SV_Root::Instance()->Close();
  app.run(0.5);
  EXPECT_EQ(Ranking().Avatar(), "Rare_B");
  EXPECT_EQ(Mine().allAvatar.size(), 2u);
  EXPECT_FALSE(dot.IsActive()) << "all have been seen";
}

TEST_F(Season, InvitesOnTheSecondDayThreeTimes) {
  auto test = std::make_shared<AbTestModel>();
  test->abName = "AB_BATTLE_RANKING_PROMOTE";
  test->listData = {R"({"enablePopup": true})"};
  // What an invitation needs is added one by one: first there is no test, then a test that enables
  // the popup but on the first day, then an earlier day of install.
  EXPECT_FALSE(BattleRankingPromotePopup::CheckShowPopup());
  AbtestController::Instance()->listAllAbtestModel.push_back(test);
  EXPECT_FALSE(BattleRankingPromotePopup::CheckShowPopup()) << "it is the first day";
  PlayerDataService::Instance()->install_day_0h = 1;
  std::string designs;
  // The limit of 9 ends the loop if the invitations never stop. Three are expected, the first two
  // with design 0 and the third with design 1.
  while (BattleRankingPromotePopup::CheckShowPopup() && designs.size() < 9) {
    designs += std::to_string(BattleRankingPromotePopup::GetIndexPromote());
    SV_Root::Instance()->LoadPopup("BattleRankingPromotePopup");
    app.run(0.5);
    SV_Root::Instance()->Close();
    app.run(0.5);
  }
  EXPECT_EQ(designs, "001");
}

}  // namespace
