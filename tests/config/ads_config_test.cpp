/*
 * Checks ad settings as pure data, with no ad shown. JSON is read through GameConfigFirebase as
 * the game would read it, and the value that comes out is asked for its decision. The break
 * timings are set directly and put right by Sanitise.
 */
#include "config/ads/ad_policy_config.h"
#include "config/ads/mediation_config.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"

namespace {

using Names = std::vector<std::string>;

TEST(AdsConfig, QueuesFollowTheCountry) {
  TestApp app;
  const auto queue = [](const char* regions, const char* country) {
    const auto config = GameConfigFirebase::Read(
        Json::Object({{"adsConfig", Json::Object({{"interQueue", Json::Parse(regions).value}})}}));
    return orv::QueueFor(config->adsConfig.interQueue, country);
  };
  // An entry naming the country beats "default" even when it stands later, so VN gets B, A while
  // JP gets A. Without a default entry, an unlisted country gets an empty queue.
  const char* const defaultFirst =
      R"([{"countries": ["default"], "android": ["A"]}, {"countries": ["US", "VN"], "android": ["B", "A"]}])";
  EXPECT_EQ(queue(defaultFirst, "VN"), (Names{"B", "A"}));
  EXPECT_EQ(queue(defaultFirst, "JP"), Names{"A"});
  EXPECT_EQ(queue(R"([{"countries": ["VN"], "android": ["B"]}])", "JP"), Names());
  EXPECT_EQ(queue("[]", "JP"), Names());
  EXPECT_EQ(orv::QueueFor(orv::OrvAdsV2Config().bannerQueue, "JP"), Names{"IronSource"});
}

TEST(AdsConfig, TheAdAfterALossIsSwitchedOnByName) {
  TestApp app;
  // A missing type counts as the right one, "FS" does not match because case matters, and the
  // right type without enable stays off.
  for (const auto& [text, isOn] : {std::pair(R"({"enable": true})", true),
                                   {R"({"enable": true, "type": "FS"})", false},
                                   {R"({"type": "fs"})", false}}) {
    const auto config = GameConfigFirebase::Read(Json::Object({{"ad_song_fail", Json::Parse(text).value}}));
    EXPECT_EQ(config->ad_song_fail.isFSAdType(), isOn) << text;
  }
}

TEST(AdsConfig, ABreakLastsUntilItsAdIsAskedFor) {
  for (const auto& [delay, life, delayThen, lifeThen] :
       {std::array{5, 3, 3, 3}, {0, 3, 2, 3}, {2, -1, 2, 3}, {1, 4, 1, 4}}) {
    // Delay 5 with life 3 is cut to 3, a delay of 0 becomes 2, and a life of -1 becomes 3; 1 and 4
    // already fit and stay.
    ISBreakConfig config{float(delay), float(life)};
    config.Sanitise();
    EXPECT_EQ(config.delayTime, float(delayThen));
    EXPECT_EQ(config.adBreakLifeSpan, float(lifeThen));
  }
}

}  // namespace
