// Chests on the way through the ads.

#include "ads/played_ads.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "rewards/ads/progression_fs_reward.h"
#include "rewards/reward_songs.h"

using testing::ElementsAre;

namespace {

// Steps through, earns and opens the chests that come with full-screen ads, on a clock that the
// tests run forward. The fixture turns the new break screen on and sets a table in which chests 0,
// 1 and 2 fall on occasions 3, 6 and 10 and hold 1, 2 and 3 songs. A test sets the player's record
// of occasions and owed chest, shows an ad, lets time run, then checks the callback, the record
// and the songs left to win.
struct AdChests : PlayedAds {
  AdChests() { Prepare(); }
  // Static and apart from the constructor because the settings have to be put back after a kill,
  // in the middle of a test.
  static void Prepare() {
    GameConfigFirebase& remote = *ConfigManager::Instance()->configsFrb;
    remote.fs_commercial_break_new_ui = true;
    remote.fs_progression = {{3, 6, 10}, {1, 2, 3}};
  }
  static const FSProgressionModel& Table() { return ConfigManager::Instance()->configsFrb->fs_progression; }
  static OwedForAds& Owed() { return Profile().owedForAds; }
};

TEST_F(AdChests, AreOwedUntilTheyAreTaken) {
  std::vector<int> taken;
  for (int occasion = 1; occasion <= 13; ++occasion) {  // a round is 10
    ChestWay::Step(Table());
    taken.push_back(ChestWay::Owed(Table()));
    // Taking brings the answer back to -1. Without it, chest 0 from occasion 3 would still be owed
    // at occasion 4.
    ChestWay::TakeOwed(Table());
  }
  EXPECT_THAT(taken, ElementsAre(-1, -1, 0, -1, -1, 1, -1, -1, -1, 2, -1, -1, 0));

  // These seven steps pass occasions 6 and 10 with nothing taken, so chest 2 is what remains owed
  // when the round starts again at 1.
  for (int occasion = 4; occasion <= 10; ++occasion) ChestWay::Step(Table());
  EXPECT_EQ(ChestWay::Step(Table()).count, 1);
  EXPECT_EQ(ChestWay::Owed(Table()), 2) << "a new round takes nothing away";
}

TEST_F(AdChests, NeedListsThatFit) {
  EXPECT_TRUE(ChestWay::IsGood(Table()));
  // In turn: no lists, too few sizes, too many sizes, an occasion of 0, the same occasion twice,
  // and occasions that run backwards.
  for (const FSProgressionModel& bad : std::vector<FSProgressionModel>{
           {}, {{3, 6}, {1}}, {{3}, {1, 2}}, {{0, 3}, {1, 1}}, {{3, 3}, {1, 1}}, {{6, 3}, {1, 1}}}) {
    EXPECT_FALSE(ChestWay::IsGood(bad));
    ConfigManager::Instance()->configsFrb->fs_progression = bad;
    int ends = 0;
    ProgressionFSReward::ShowProgressionFS({true, true, "", "result", [&] { ++ends; }});
    app.run(7);
    EXPECT_EQ(ends, 1) << "a plain ad";
  }
}

// Whatever the ad does, the player goes on, and gets the chest.
TEST_F(AdChests, OpenAfterTheAd) {
  // The three ads are then occasions 2, 3 and 4, so just the middle one brings a chest.
  Owed().occasions = 1;
  const size_t all = SongsToWin().size();
  for (const HousePlan& plan : {HousePlan{.failedShows = -1}, {}, {.silent = true}}) {
    SCOPED_TRACE(WriteJson(plan).Dump());
    housePlan() = {};
    app.run(2);
    housePlan() = plan;
    int ends = 0;
    ProgressionFSReward::ShowProgressionFS({true, true, "fs_progression_result", "result", [&] { ++ends; }});
    app.run(13);
    const bool hasChest = Owed().occasions == 3;
    // With a chest the callback waits for the tap on "Thanks"; without one it has run by now.
    EXPECT_EQ(ends, !hasChest);
    if (hasChest) EXPECT_TRUE(app.tap("Thanks"));
    app.run(1);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(SV_Root::Instance()->HavePopup());
  }
  EXPECT_EQ(SongsToWin().size(), all - 1);
}

TEST_F(AdChests, GoOnWhereTheyWereUnderAnotherPopup) {
  Owed().occasions = 2;
  // Lays another popup on top for a second, once early in the show and once when the chest may
  // already be open.
  const auto cover = [this] {
    SV_Root::Instance()->LoadPopup("ThanksPopUp");
    app.run(1);
    SV_Root::Instance()->Close();
  };
  app.run(3);
  Events();
  int ends = 0;
  ProgressionFSReward::ShowProgressionFS({true, true, "", "result", [&] { ++ends; }});
  app.run(1);
  cover();
  app.run(13);
  cover();
  app.run(2);
  EXPECT_EQ(ends, 0);
  EXPECT_TRUE(app.tap("Thanks"));
  app.run(1);
  EXPECT_EQ(ends, 1);
  // Being uncovered must resume the show, not start it again, which would ask for a second ad.
  EXPECT_EQ(Count(Events(), orv::AdsEventType::INTER_SHOW_CALLED), 1);
}

TEST_F(AdChests, CallNobodyAsTheGameEnds) {
  int ends = 0;
  ProgressionFSReward::ShowProgressionFS({true, true, "", "result", [&] { ++ends; }});
  app.run(0.5);
  ASSERT_TRUE(SV_Root::Instance()->HavePopup());
  app.restart();
  // The callback refers to a local of its caller, so a popup torn down by a restart must drop it
  // uncalled.
  EXPECT_EQ(ends, 0);
}

TEST_F(AdChests, AreOpenedOrStillOwedAfterAKill) {
  Owed().chest = 1;
  // The kill loses what is not on disk, so the debt is saved first.
  PlayerDataService::Instance()->ForceSave(true);
  const size_t all = SongsToWin().size();
  // The unopened pass goes first because it leaves the chest owed for the second, which opens it
  // and wins 2 songs.
  for (const bool isOpened : {false, true}) {
    ProgressionFSReward::ShowProgressionFS({false, true, "", "result", [] {}});
    if (isOpened) {
      ASSERT_TRUE(app.runUntil([&] { return SongsToWin().size() < all; }));
      // One more frame lets the win reach the disk; the song list shrinks in memory before that.
      app.step();
    } else {
      app.run(1);
    }
    app.kill();
    app.run(1);
    Prepare();
    EXPECT_EQ(Owed().chest, isOpened ? -1 : 1);
    EXPECT_EQ(SongsToWin().size(), isOpened ? all - 2 : all);
  }
}

}  // namespace
