// Where the strip of a banner stands, and ads as the game opens.

#include "ads/ads_helper_v2.h"
#include "ads/app_open/app_open_ad.h"
#include "ads/banner/banner_layout.h"
#include "ads/house/house_card.h"
#include "ads/played_ads.h"
#include "engine/files/preferences.h"
#include "engine/ui/canvas.h"
#include "home/home_run.h"
#include "navigation/service_holder.h"
#include "playerdata/player_data_service.h"
#include "services/ad_mediation.h"

namespace {

// The flag is set first, so that it already stands when Init runs.
void SwitchBannersOn() {
  ConfigManager::Instance()->configsFrb->show_banner = true;
  AdsHelperV2::Instance()->Init();
}
// The strip and the full card are both a HouseCard and differ by the name of their object, so
// looking for the type alone could find the wrong one. Gives null when no strip is there.
HouseCard* ShownStrip() {
  for (HouseCard* const card : FindAllOfType<HouseCard>()) {
    if (card->object().name() == "HouseBanner") return card;
  }
  return nullptr;
}

// Follows the strip through one visit: there on the home screen and until the song begins, gone
// during the play, back with the revive tile, and still there at home afterwards.
TEST(AdBanner, StandsWhereAScreenMakesRoomAndNotDuringAPlay) {
  PlayedRun run;
  SetReachability(Reachability::LocalNetwork);
  // Four seconds of loading keep the ad away at the first check, half a second after the screen
  // has come, and let it arrive within the five seconds run later.
  housePlan().loadSeconds = 4;
  SwitchBannersOn();
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  Cantrels::SceneManager& screens = *Cantrels::SceneManager::Instance();
  screens.OpenScene(Scenes::MergeSceneUI_3);
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
  run.app.run(0.5);
  // The safe area gives way at its top by the height of the banner: with a height of about 82.5
  // its upper offset is about -82.5.
  const UiRect& room = RectOf(*FindObject("MergeSceneUI_3/Hall/Safe"));
  ASSERT_TRUE(ShownStrip()) << "something of our own, until the ad is there";
  EXPECT_NEAR(TopBanner::BannerHeight(), 82.5, 1);
  EXPECT_FLOAT_EQ(room.OffsetMax().y, -TopBanner::BannerHeight());
  run.app.run(5);
  EXPECT_TRUE(orv::AdsV2::Api()->isShowingBanner) << "it came after the screen had asked";
  EXPECT_TRUE(ShownStrip());

  // Entered before the song is chosen. The lost song then offers the revive tile, where the strip
  // may show; the test after this one does not enter and gets a popup without a strip.
  PlayedRun::Enter("AB_CONTINUE_TILE");
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  run.app.run(0.5);
  EXPECT_TRUE(ShownStrip()) << "until the song begins";
  const SceneObject& score = *run.Scene()->object().FindBelow("Score");
  // Kept as a number before the start, since the score itself moves: it has to rise by about 1.5
  // once the strip has left its room.
  const float below = score.LocalPosition().y;
  ASSERT_TRUE(run.Start());
  run.app.run(0.5);
  EXPECT_NEAR(score.LocalPosition().y - below, 1.5, 0.1);
  EXPECT_FALSE(ShownStrip());
  EXPECT_FALSE(TopBanner::Instance()->IsShowing());
  // Nobody plays the song, so it is lost by itself and the tile comes.
  ASSERT_TRUE(run.app.runUntil(TopBanner::IsReviveTileShowing, 20));
  run.app.run(0.5);
  EXPECT_TRUE(ShownStrip()) << "while the lost song can go on";
  // Leaves straight from the revive tile. The strip goes on for the home screen, but the tile must
  // no longer count as showing, or the next song would begin with a wrong state.
  screens.OpenScene(Scenes::MergeSceneUI_3);
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
  run.app.run(0.5);
  EXPECT_TRUE(ShownStrip());
  EXPECT_FALSE(TopBanner::IsReviveTileShowing());
}

// The other side of the test above: without the tile's experiment a lost song ends in
// ContinuePopupABApr1, and the strip has to stay away.
TEST(AdBanner, LeavesALostSongsStarsInSight) {
  PlayedRun run;
  SetReachability(Reachability::LocalNetwork);
  SwitchBannersOn();
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  // Gives the banner time before the song, so that a strip missing at the end isn't just one that
  // is late.
  run.app.run(5);
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  ASSERT_TRUE(run.Start());
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ContinuePopupABApr1"); }, 20));
  run.app.run(1);
  EXPECT_FALSE(ShownStrip());
}

TEST(NativeAd, StandsBesideTheStartTileUntilTheSongBegins) {
  PlayedRun run;
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  // Set before the song is chosen, so that the scene finds the flag when it is made.
  Norq::Gdk::FeatureFlag::FeatureRemoteConfig::Instance()->Replace(
      {{"feature_native_ad", R"({"is_enabled": true, "config": {"actionPhase": true}})"}});
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  // Found once and kept: after the start the same card has to exist still, only hidden.
  const SceneObject& card = *run.Scene()->object().FindBelow("NativeAd")->Find("Card");
  EXPECT_TRUE(card.IsActiveInHierarchy());
  // Beside means to the left, by more than two units between the two centres.
  EXPECT_LT(card.Position().x, run.Scene()->StartTile()->object().Position().x - 2);
  ASSERT_TRUE(run.Start());
  EXPECT_FALSE(card.IsActiveInHierarchy());
}

// The base has made the app before the two references below are bound, and both are bound before
// the constructor's body runs. The switch is set ahead of Init, and the second that follows lets
// an ad arrive.
struct AdOpening : PlayedAds {
  AdOpening() {
    rules.bIsEnableAdOpenApp = true;
    AdsHelperV2::Instance()->Init();
    app.run(1);
  }
  // The full card goes by "HouseCard", unlike the strip of a banner. Gives null when none is open,
  // which IsCardOpen turns into false.
  HouseCard* OpenCard() {
    for (HouseCard* const card : FindAllOfType<HouseCard>()) {
      if (card->object().name() == "HouseCard") return card;
    }
    return nullptr;
  }
  bool IsCardOpen() { return OpenCard(); }
  // The live configuration and no copy: a rule changed in a test counts at the next question to
  // the helper.
  OpenAppAdModel& rules = ConfigManager::Instance()->configsFrb->open_app_ad;
  AppOpenAdController& ads = *Orvane::Singleton::Service<AppOpenAdController>();
};

TEST_F(AdOpening, ShowsOneAtTheStartAndOnTheWayBack) {
  EXPECT_TRUE(ads.IsAdAvailable());
  AdsHelperV2::Instance()->ShowAppOpenAds();
  app.run(0.2);
  EXPECT_TRUE(IsCardOpen());
  EXPECT_FALSE(AdsHelperV2::Instance()->CanShowAppOpenAds()) << "one is shown";
  // A copy of the title, to compare with what the card says after another ad has loaded.
  const std::string name = OpenCard()->title->Text();
  // Loading a rewarded ad while the card is open must not change the card the player is looking
  // at.
  adMediation()->Rewarded().Load();
  app.run(3);
  ASSERT_TRUE(IsCardOpen());
  EXPECT_EQ(OpenCard()->title->Text(), name) << "the next one came meanwhile";
  // Together 7.2 seconds have gone since the ad was called, and the card has closed without a tap.
  app.run(4);
  EXPECT_FALSE(IsCardOpen());
  SetPaused(true);
  // One long frame between pause and return doesn't count as having been away, though it lasts 0.5
  // seconds. Below, 0.2 seconds of ordinary frames do count and bring an ad.
  app.hitch(0.5);  // a slow disk
  SetPaused(false);
  app.run(0.2);
  EXPECT_FALSE(IsCardOpen()) << "the window was seen";
  SetPaused(true);
  app.run(0.2);
  SetPaused(false);
  app.run(0.2);
  EXPECT_TRUE(IsCardOpen());
}

TEST_F(AdOpening, FollowsItsRules) {
  AdsHelperV2& helper = *AdsHelperV2::Instance();
  EXPECT_TRUE(helper.CanShowAppOpenAds());
  // The limit includes its own number: with 3 asked for, the ad is refused at first and allowed
  // once the count of sessions is 3.
  rules.fromAppOpen = 3;
  EXPECT_FALSE(helper.CanShowAppOpenAds());
  preferences().SetInt("GAME_OPEN_SESSION_COUNT", 3);
  EXPECT_TRUE(helper.CanShowAppOpenAds());
  // Another ad on the screen is no hindrance while bIsShowOpenAdsAll holds. Once that is off, the
  // same state refuses the ad until showingAds is false again.
  orv::AdsV2::Api()->showingAds = true;
  EXPECT_TRUE(helper.CanShowAppOpenAds()) << "on every occasion";
  rules.bIsShowOpenAdsAll = false;
  EXPECT_FALSE(helper.CanShowAppOpenAds());
  orv::AdsV2::Api()->showingAds = false;
  EXPECT_TRUE(helper.CanShowAppOpenAds());

  preferences().SetText("DAY_DIFF_AD_OPEN_APP", "soon");  // no number: it counts anew
  // The question right after this starts the count of two days. Lowering the number to 0
  // afterwards doesn't shorten it, and only a date 2.01 days on lets the ad through.
  rules.numDayAdOpenShow = 2;
  EXPECT_FALSE(helper.CanShowAppOpenAds());
  rules.numDayAdOpenShow = 0;
  EXPECT_FALSE(helper.CanShowAppOpenAds()) << "the first day stands";
  app.setDate(Time().UtcNow().AddDays(2.01));
  EXPECT_TRUE(helper.CanShowAppOpenAds());
}

// The same question is asked at home and after the start, so the song alone makes the difference.
TEST(AdOverSong, StaysAway) {
  HomeRun run(1, [] { Orvane::Singleton::Instantiate(); });
  // Replaces the whole set of rules, so all but the switch fall back to their defaults.
  ConfigManager::Instance()->configsFrb->open_app_ad = {.bIsEnableAdOpenApp = true};
  AdsHelperV2& helper = *AdsHelperV2::Instance();
  helper.Init();
  run.app.run(3);
  EXPECT_TRUE(helper.CanShowAppOpenAds());
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.Start());
  EXPECT_FALSE(helper.CanShowAppOpenAds());
}

}  // namespace
