// When ads come, that whoever asked goes on, and what is paid for watching.

#include "ads/ads_helper_v2.h"
#include "ads/played_ads.h"
#include "ads/policy/daily_videos.h"
#include "ads/policy/diamond_offers.h"
#include "ads/policy/interstitial_break_handler.h"
#include "analytics/analytics_helper.h"
#include "config/abtest/abtest_controller.h"
#include "engine/files/preferences.h"
#include "engine/ui/controls.h"
#include "gameplay/scene/played_run.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

struct Ads : PlayedAds {
  using enum MessageBusType;
  static AdHelper& Helper() { return *AdHelper::Instance(); }
  static int Diamonds() { return PlayerDataService::Instance()->GetRuby(); }
  // Asks for a video and runs long enough for it to be shown, closed and paid, so callers can
  // compare balances right after it.
  void Watch(TypeReward type, const std::string& placement = "here") {
    Helper().ShowRewardedVideoAds(type, "", placement);
    app.run(3.5);
  }
};

TEST_F(Ads, LetWhoeverAskedGoOnOnce) {
  GameSpinoffConfig& pace = *ConfigManager::Instance()->spinoffConfig;
  const auto nothing = [] {};
  // Each row spoils one condition or leaves all as they are. isShown tells whether an ad is
  // expected; the caller has to be answered in either case.
  const struct {
    const char* name;
    std::function<void()> prepare;
    bool isShown = false;
  } rows[] = {{"none loaded", [&] { housePlan().failedLoads = -1; }},
              {"closed", nothing, true},
              {"failed", [&] { housePlan().failedShows = 1; }},
              {"silent", [&] { housePlan().silent = true; }},
              {"no song was started", [&] { pace.me_start15_ads = true; }},
              {"too soon", [&] { pace.ISAdsInterval = 240; }},
              {"too few songs are known",
               [&] {
                 ConfigManager::Instance()->configsFrb->defaultConfig.showFullAdsUniqueSongConfig = {true, 3};
               }},
              {"under another popup",
               [&] {
                 Join("AB_INTERSTITIAL_ADS_BREAK_ANIM");
                 InterstitialBreakHandler::Instance()->ABInterstitialBreakInit();
                 // The popup arrives after one second, while the announcement of the break is
                 // still up, and so lies on top of it when the break ends.
                 CallLater(1, [] { SV_Root::Instance()->LoadPopup("MessagePopup"); });
               },
               true}};
  // The first row gets no waiting time, because its failing loads have to be planned before an ad
  // has come in. The later rows get three seconds to have one ready.
  bool isFirst = true;
  for (const auto& row : rows) {
    SCOPED_TRACE(row.name);
    // Settings and plan start afresh for each row, or the interval or song limit of one would also
    // hold back the next.
    ConfigManager::Instance()->configsFrb->defaultConfig.showFullAdsUniqueSongConfig = {};
    pace = {.ISAdsInterval = 0, .me_start15_ads = false};
    housePlan() = {};
    if (!std::exchange(isFirst, false)) app.run(3);
    row.prepare();
    if (housePlan().failedLoads) app.run(2);
    // Counts the answers, so a second one would be noticed as well as a missing one. The callback
    // holds a reference, and the nine seconds below let it come while the counter still exists.
    int ends = 0;
    Helper().StartCoroutine_ShowFullAds({}, "gameplay", [&] { ++ends; });
    EXPECT_EQ(ends, 0) << "later, always";
    app.run(9);
    EXPECT_EQ(ends, 1);
    // Reading the flag also clears it, so the next row can't see this row's ad.
    EXPECT_EQ(std::exchange(Helper().isAdUncounted, false), row.isShown);
  }
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "MessagePopup");
  SV_Root::Instance()->Close();
  app.run(1);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "") << "the break has gone below it";
}

TEST_F(Ads, LeaveTwentyMinutesBetweenTwoCards) {
  GameSpinoffConfig& pace = *ConfigManager::Instance()->spinoffConfig;
  const std::optional<std::string> shipped =
      ReadFile(SourceAssetsFolder() + "/config/piano_br3_config1015.json");
  ReadJsonText(shipped.value(), pace);
  GameConfigFirebase online;
  ReadJsonText(ReadFile(SourceAssetsFolder() + "/config/firebaseconfig.json").value(), online);
  EXPECT_EQ(pace.ISAdsInterval, online.spinoffConfig->ISAdsInterval) << "also after a start without network";
  // Each call takes `seconds` + 1 before it asks and 9 s afterwards. The second call therefore
  // asks 9 + 1180 + 1 = 1190 s after the first, too soon for 1200. The third asks 9 + 10 + 1 = 20
  // s later, at 1210 s, and is let through.
  const auto isShownAfter = [&](double seconds) {
    app.hitch(seconds);
    app.run(1);
    Helper().StartCoroutine_ShowFullAds({}, "gameplay");
    app.run(9);
    return std::exchange(Helper().isAdUncounted, false);
  };
  EXPECT_TRUE(isShownAfter(1200));
  EXPECT_FALSE(isShownAfter(1180));
  EXPECT_TRUE(isShownAfter(10));
}

TEST_F(Ads, PayWhatWasWatchedFor) {
  PlayerDataService& player = *PlayerDataService::Instance();
  ConfigManager::Instance()->configsFrb->coinPerTile = 0.5f;
  Counter& hits = counter();
  // For DubbleCoin, perfect, great and good make 17 hits, and 17 * 0.5 = 8.5 is paid as 8. Were
  // the bad one counted too, it would be 9.
  hits.perfect = 10, hits.great = 4, hits.good = 3, hits.bad = 1;
  // A kind pays diamonds or coins, sends a message of its own, or does neither; what isn't given
  // is expected to stay unchanged.
  const struct {
    TypeReward type;
    int diamonds = 0, coins = 0;
    std::optional<MessageBusType> message = {};
  } kinds[] = {{TypeReward::Life},
               {TypeReward::Ruby, 5, 0, RewardRubyCount},
               {TypeReward::ContinueGame, 0, 0, RewardForContinueGame},
               {TypeReward::DubbleCoin, 0, 8},
               {TypeReward::SpecialGiftRuby, 5},
               {TypeReward::DailyReward, 5, 100},
               {TypeReward::AbLevelReward, 0, 0, ClaimLevelReward},
               {TypeReward::SongPlayCheckPoint},
               {TypeReward::X2GiftBox, 0, 0, X2GiftBox},
               {TypeReward::RubyOnceTime, 50},
               {TypeReward::RoomPasswordDay, 0, 0, RoomPasswordDay},
               {TypeReward::SongChangeDay, 0, 0, SongChangeDay},
               {TypeReward::ShopItem_Tile, 0, 0, ShopItem},
               {TypeReward::unlock_theme, 0, 0, UnlockTheme},
               {TypeReward::avatar_unlock, 0, 0, UnlockAvatar},
               {TypeReward::ExtraRevivePackage, 0, 0, RewardForExtraRevivePackage}};
  app.run(1);
  for (const auto& kind : kinds) {
    SCOPED_TRACE(EnumName(kind.type));
    Messages();
    const int diamonds = Diamonds(), coins = player.GetCoin();
    Watch(kind.type);
    EXPECT_EQ(Diamonds() - diamonds, kind.diamonds);
    EXPECT_EQ(player.GetCoin() - coins, kind.coins);
    std::vector<MessageBusType> told = Messages();
    // Keeps the messages that belong to a reward, including that of a failure, which would then
    // spoil the comparison. A kind without a message has an empty optional, which differs from
    // every type and so keeps nothing more.
    std::erase_if(told, [&](MessageBusType type) {
      return type != kind.message && type != VideoAdsRewarded && type != RewardClose &&
             type != ShowRewardFail;
    });
    // The order counts: the kind's own message comes first, then that a video was rewarded, then
    // the closing.
    std::vector<MessageBusType> expected{VideoAdsRewarded, RewardClose};
    if (kind.message) expected.insert(expected.begin(), *kind.message);
    EXPECT_EQ(told, expected);
  }
}

TEST_F(Ads, PayTheRequestThatWasShown) {
  app.run(1);
  const int before = Diamonds();
  Helper().ShowRewardedVideoAds(TypeReward::Ruby, "", "here");
  app.run(1);
  Helper().TrialSongWithVideo("12", "Album");  // pressed while the first is on
  // Together with the second above, this makes the 3.5 s that Watch allows for one video.
  app.run(2.5);
  EXPECT_EQ(Diamonds(), before + 5);
  EXPECT_THAT(Messages(), Not(Contains(TrialSong)));
  EXPECT_EQ(preferences().GetInt("pref_videoads_click_counter"), 3) << "both count";

  // The reward may also arrive once the video is closed. It still has to be paid, and one more
  // second is given for it.
  housePlan().rewardAfterClose = true;
  Watch(TypeReward::Ruby);
  app.run(1);
  EXPECT_EQ(Diamonds(), before + 10);
}

// Whatever the network does, the screen can be used again, and the next video works.
TEST_F(Ads, FailInTimeAndWorkAgain) {
  app.run(1);
  // A show that fails gives an answer of its own; a silent network gives none, so there only a
  // time limit can end the wait.
  for (const HousePlan& plan : {HousePlan{.failedShows = 1}, {.silent = true}}) {
    SCOPED_TRACE(WriteJson(plan).Dump());
    Messages();
    housePlan() = plan;
    Helper().ShowRewardedVideoAds(TypeReward::Ruby, "", "here");
    app.run(8);
    EXPECT_THAT(Messages(), Contains(ShowRewardFail));
    EXPECT_TRUE(app.tap("Yes")) << "a notice says so";
    housePlan() = {};
    const int before = Diamonds();
    app.run(0.5);
    Watch(TypeReward::Ruby);
    EXPECT_EQ(Diamonds(), before + 5);
  }
}

TEST_F(Ads, GiveDiamondsFiveTimesADay) {
  app.run(1);
  const int before = Diamonds();
  const auto label = [] { return FindObject("Ads/Room/Canvas/Ways/Diamonds/Label")->Get<Label>()->Text(); };
  EXPECT_EQ(label(), "<b>FREE</b> (5/5)");
  // Lit by hand, so that the last video of the day can be seen to put it out.
  MyOfferWall::Instance()->isLit.Set(true);
  for (int i = 0; i < 5; ++i) {
    ASSERT_TRUE(app.tap("Diamonds"));
    app.run(3.6);
  }
  // Five videos at 5 diamonds each.
  EXPECT_EQ(Diamonds(), before + 25);
  EXPECT_EQ(label(), "<b>FREE</b> (0/5)");
  EXPECT_FALSE(MyOfferWall::Instance()->isLit.Get()) << "the shop's have nothing left to glow for";
  app.kill();
  app.run(1);
  EXPECT_EQ(Diamonds(), before + 25);
  // Empties the list, so that the check below sees only what this tap causes: a notice, and no ad
  // event.
  Events();
  ASSERT_TRUE(app.tap("Diamonds"));
  app.run(1);
  EXPECT_THAT(Events(), ElementsAre());
  EXPECT_TRUE(app.tap("Yes"));
  // From 15 January, 31 days lead to 15 February. A count that remembered only the day of the
  // month would still be used up.
  app.setDate(Time().UtcNow().AddDays(31));
  EXPECT_EQ(DailyVideos::Left(), 5) << "the 15th of another month is another day";
}

TEST_F(Ads, AreAnnouncedInTheirExperiment) {
  app.run(3);
  Join("AB_INTERSTITIAL_ADS_BREAK_ANIM");
  InterstitialBreakHandler::Instance()->ABInterstitialBreakInit();
  Helper().StartCoroutine_ShowFullAds({}, "gameplay");
  // The announcement lasts two seconds: at 1.9 s its popup is up, and by 2.1 s the ad has been
  // called for.
  app.run(1.9);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "InterstitialBreakPopup");
  // Dropping the earlier events proves that the call falls within the next 0.2 s.
  Events();
  app.run(0.2);
  EXPECT_THAT(Events(), Contains(orv::AdsEventType::INTER_SHOW_CALLED));
  app.run(1.2);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "");
}

TEST_F(Ads, WaitForAVideoInTheirExperiment) {
  app.run(1);
  Join("AB_WAITING_ADS_POPUP");
  housePlan() = {.failedShows = 1};
  Helper().ShowRewardedVideoAds(TypeReward::Ruby, "", "here");
  app.run(1);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "") << "the answer came before the popup";

  // With loads and shows failing and the ready video used up below, the request has nothing to
  // show and must wait.
  housePlan() = {.failedLoads = -1, .failedShows = -1};
  orv::AdsV2::Api()->RewardAds_Show("");  // spends the one that is there
  app.run(1);
  Messages();
  Helper().ShowRewardedVideoAds(TypeReward::Ruby, "", "here");
  // Still waiting after 14 s, given up by 16 s, so the limit lies between them.
  app.run(14);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "WaitingAdsPopup");
  EXPECT_THAT(Messages(), Not(Contains(ShowRewardFail)));
  app.run(2);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "");
  EXPECT_THAT(Messages(), testing::IsSupersetOf({WaitingAdsCallback, ShowRewardFail}));
}

TEST_F(Ads, OfferDiamondsAfterEveryThirdPurchase) {
  app.run(1);
  // Adding the difference brings the balance to exactly 20, whatever the player began with.
  PlayerDataService::Instance()->AddRuby(20 - Diamonds());
  std::vector<int> offers;
  for (int purchase = 1; purchase <= 8; ++purchase) {
    // Put out before each purchase, so the light tells about this purchase alone.
    MyOfferWall::Instance()->isLit.Set(false);
    MyOfferWall::Instance()->CheckShowOfferWall();
    if (MyOfferWall::Instance()->isLit.Get()) offers.push_back(purchase);
  }
  EXPECT_THAT(offers, ElementsAre(2, 5, 8));

  PlayerDataService::Instance()->AddRuby(20 - Diamonds());
  // Offers came at 2, 5 and 8, so the next is due at 11. Purchases 9 and 10 are passed here, which
  // leaves the lack of a video as the reason why the eleventh brings none.
  for (int purchase = 9; purchase <= 10; ++purchase) MyOfferWall::Instance()->CheckShowOfferWall();
  housePlan() = {.failedLoads = -1, .failedShows = -1};
  orv::AdsV2::Api()->RewardAds_Show("");  // spends the one that is there
  app.run(1);
  MyOfferWall::Instance()->isLit.Set(false);
  MyOfferWall::Instance()->CheckShowOfferWall();
  EXPECT_FALSE(MyOfferWall::Instance()->isLit.Get()) << "who didn't ask hears of no lack";
}

// Some players see a second one after it, where there is one.
TEST(AdPairs, NeedNoSecondVideo) {
  PlayedRun run;
  SetReachability(Reachability::LocalNetwork);
  // A rate of 100 puts this player among those who get pairs.
  ConfigManager::Instance()->configsFrb->adsConfig.doubleAdsRate = 100;
  AdsHelperV2::Instance()->Init();
  run.app.run(3);
  const int before = PlayerDataService::Instance()->GetRuby();
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::Ruby, "", "here");
  run.app.run(4);
  EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), before + 5);
  // With no second video to be had, the reward is paid once and no popup stays behind to wait for
  // one.
  EXPECT_FALSE(SV_Root::Instance()->HavePopup() || Cantrels::SceneManager::Instance()->HasPopup());
}

}  // namespace
