// What the networks are asked for, and what is told of their ads.

#include "ads/consent/cmp_wrapper.h"
#include "ads/mediation/segmentation_for_irs.h"
#include "ads/mediation/test_networks.h"
#include "ads/played_ads.h"
#include "engine/files/preferences.h"
#include "gameplay/scene/played_run.h"
#include "services/ad_mediation.h"

using testing::ElementsAre;
using enum orv::AdsEventType;

namespace {

using Mediation = PlayedAds;

// Events() empties its list, so each comparison sees only what came since the one before. An order
// that changes breaks the test, as does an event too many.
TEST_F(Mediation, TellsAnAdFromTheCallToItsEnd) {
  app.run(3);
  EXPECT_THAT(Events(), ElementsAre(INTER_REQUEST, INTER_LOAD_SUCCESS));
  orv::AdsV2& ads = *orv::AdsV2::Api();
  // False here doesn't mean that no ad came: the events that follow tell of one shown and closed.
  EXPECT_FALSE(ads.Inter_Show({}));
  app.run(5.5);
  EXPECT_THAT(Events(), ElementsAre(INTER_SHOW_CALLED, INTER_BEFORE_SHOW, INTER_SHOW_READY, INTER_OPEN,
                                    INTER_SHOW_SUCCESS, INTER_CLOSE));
  EXPECT_TRUE(ads.RewardAds_Show("reborn"));
  // The reward comes before the video's end and the closing, and the next ad has loaded by then.
  // That is why the call below succeeds without waiting.
  app.run(3.1);
  EXPECT_THAT(Events(), ElementsAre(REWARD_ADS_SHOW_CALLED, REWARD_ADS_BEFORE_SHOW, REWARD_ADS_SHOW_READY,
                                    REWARD_ADS_OPEN, REWARD_ADS_SHOW_SUCCESS, REWARD_ADS_REWARD_RECEIVED,
                                    REWARD_ADS_VIDEO_END, REWARD_ADS_CLOSE, REWARD_ADS_LOAD_SUCCESS));
  EXPECT_TRUE(ads.RewardAds_Show("reborn")) << "the next one is there at once";
}

// With ads good for 20 seconds, 15 seconds see a single request. By 25 seconds the ad has been
// found too old, and a second request follows at once.
TEST_F(Mediation, KeepsOneAdUntilItIsSpentOrTooOld) {
  housePlan().goodFor = 20;
  app.run(15);
  EXPECT_EQ(Count(Events(), INTER_REQUEST), 1);
  app.run(10);
  EXPECT_THAT(Events(), ElementsAre(INTER_SCHEDULE_CHECK_EXPIRED, INTER_REQUEST, INTER_LOAD_SUCCESS));
  // Without a network the old ad is still noticed, but no request may follow it.
  SetReachability(Reachability::None);
  app.run(25);
  EXPECT_THAT(Events(), ElementsAre(INTER_SCHEDULE_CHECK_EXPIRED));
}

TEST_F(Mediation, TriesRewardedAdsAgainAfterLongerAndLongerPauses) {
  // Every load fails, and fails at once, so the time between two failures is the pause alone.
  housePlan() = {.failedLoads = -1, .loadSeconds = 0};
  std::vector<int> pauses;
  double last = 0;
  // Each failure notes the whole seconds since the one before it.
  orv::AdsV2::eventHook().Add([&](const orv::AdsEvent& event) {
    if (event.type != REWARD_ADS_LOAD_FAILED) return;
    pauses.push_back(int(std::lround(Time().RealTime() - last)));
    last = Time().RealTime();
  });
  orv::AdsV2::Api()->RewardAds_Show("");
  app.run(260);
  // Eight are needed, as the first is dropped and seven are compared. Those seven take
  // 2+4+8+16+32+64+64 = 190 seconds, well within the 260 run.
  ASSERT_GE(pauses.size(), 8u);
  // The first was measured from zero and not from a failure, so it is no pause.
  pauses.erase(pauses.begin());
  EXPECT_THAT(std::vector(pauses.begin(), pauses.begin() + 7), ElementsAre(2, 4, 8, 16, 32, 64, 64));
  housePlan().failedLoads = 0;
  // A second more than the longest pause, so that one more try is sure to come, and this one
  // succeeds.
  app.run(65);
  // The show spends the loaded ad, and the next load fails once. Had the success not set the pause
  // back to two seconds, no ad would be ready after six.
  housePlan().failedLoads = 1;
  pauses.clear();
  orv::AdsV2::Api()->RewardAds_Show("");
  app.run(6);
  EXPECT_EQ(pauses.size(), 1u);
  EXPECT_TRUE(orv::AdsV2::Api()->RewardAds_Show("")) << "after two seconds again";
}

TEST_F(Mediation, AsksNetworksInTheirOrderAndByTheirRules) {
  orv::AdsV2& ads = *orv::AdsV2::Api();
  // A network whose outcome is certain: success is 0 or 1, it answers within 0.1 seconds, and
  // nobody clicks.
  const auto add = [&](const char* id, float success) {
    auto& network = ads.object().Add<orv::AdsV2_Mockup>();
    network.adsNetworkId = id;
    network.cacheSuccessProbability = success;
    network.showSuccessProbability = 1;
    network.maxResponseTime = network.maxCloseTime = 0.1f;
    network.clickProbability = 0;
    return Ref(&network);
  };
  const auto broken = add("Broken", 0), good = add("Good", 1), unknown = add("Unknown", 1);
  orv::AdsV2Config config;
  // The empty name in the queue and the second "Good" below are each logged once and passed over;
  // the other entries still work.
  config.interQueue = {"Broken", "", "Good"};
  config.adNetworkConfigs = {
      {.id = "Broken", .retryDelay = 10}, {.id = "Good"}, {.id = "Good"}, {.id = "Unknown"}};
  ads.RefreshAdsNetworks(config);
  EXPECT_EQ(app.logged("AdsNetworkConfig[2] error - duplicated id <Good>"), 1);
  EXPECT_EQ(app.logged("ToHash[1] error - .id should not be null or empty!"), 1);
  // Time for "Broken" to fail and for "Good" to be asked after it. The delay of 10 seconds still
  // keeps "Broken" from a second request.
  app.run(3.5);
  EXPECT_TRUE(good->Inter_isRequestSucceed);
  EXPECT_EQ(broken->retryCount, 1);
  EXPECT_FALSE(broken->Inter_CanRequest());
  // It has a component and a configuration but no place in the queue, and so it isn't even
  // started.
  EXPECT_FALSE(unknown->isInited);
  // Throws away the events of loading, so that only those of the show are compared.
  Events();
  ads.Inter_Show({});
  app.run(0.3);
  EXPECT_THAT(Events(), ElementsAre(INTER_SHOW_CALLED, INTER_SHOW_READY, INTER_SHOW_SUCCESS, INTER_CLOSE));
}

TEST_F(Mediation, KnowsWhatThePlayerToldOfThemselves) {
  // Notes the segment it is given. The calls for ads throw, so a test that strays into them fails
  // instead of passing quietly.
  struct Service : AdMediation {
    AdSegment told;
    void Init(const Setup&) override {}
    InterstitialAd& Interstitial(const std::string&) override { throw std::logic_error("none"); }
    RewardedAd& Rewarded() override { throw std::logic_error("none"); }
    BannerAd& Banner() override { throw std::logic_error("none"); }
    void SetSegment(const AdSegment& segment) override { told = segment; }
  } service;
  AdMediation& house = *adMediation();
  SetAdMediation(service);
  // 9 is turned away and nothing is stored; 8 is taken and reaches the mediation as an age of 19.
  SegmentationForIRS::SetDemographicInfo(9, "44");
  EXPECT_FALSE(preferences().Has("age"));
  SegmentationForIRS::SetDemographicInfo(8, "44,45");
  EXPECT_EQ(service.told.age, 19);
  SegmentationForIRS::SetUserCreationDate();
  EXPECT_EQ(service.told.userCreationDate, UnixSeconds(Time().UtcNow()));
  // The service lives only as long as this test, so the house has to be put back before it goes.
  SetAdMediation(house);
}

TEST(AdRequests, WaitWhileASongIsPlayed) {
  PlayedRun run;
  SetReachability(Reachability::LocalNetwork);
  // An ad is too old after three seconds, so eight seconds of song would bring new requests if
  // nothing held them back.
  housePlan().goodFor = 3;
  AdHelper::Instance();
  int requests = 0;
  orv::AdsV2::eventHook().Add([&](const orv::AdsEvent& event) { requests += event.type == INTER_REQUEST; });
  run.app.run(2.5);
  EXPECT_EQ(requests, 1);
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.Start());
  // Counts from the start of the song, leaving out what was asked before.
  requests = 0;
  run.app.run(8);
  EXPECT_EQ(requests, 0);
  // Leaving the song lets the waiting request go out, once and not once for each time an ad grew
  // old.
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  run.app.run(3);
  EXPECT_EQ(requests, 1);
}

// The number has to stand whole between the separators, so 12878 and 28781 don't count. It also
// has to come after the first "~" and before a "dv" part: "2~2878~dv.7" names it, "2~35~dv.2878"
// doesn't.
TEST(AdConsent, NamesTheWholeProvider) {
  for (const auto& [list, isNamed] : {std::pair("1~35.2878.12", true),
                                      {"2~2878~dv.7", true},
                                      {"1~12878.28781", false},
                                      {"2~35~dv.2878", false},
                                      {"2878", false},
                                      {"", false}})
    EXPECT_EQ(StoredConsent::NamesProvider(list), isNamed) << list;
}

}  // namespace
