/*
 * Checks how settings reach the game: feature flags from the remote source or their own defaults,
 * settings assets shipped with the build, version data in XML, and the small rules of single
 * feature configs. A flag asks FeatureRemoteConfig by its key and reads "is_enabled" and "config"
 * from the text found there. For the assets, the files are shipped first, then the app is started,
 * and GameConfigManager reads them when it validates.
 */
#include "config/framework/feature_remote_config.h"
#include "config/framework/game_config_manager.h"
#include "config/framework/sdk_files.h"
#include "config/framework/xml_parser.h"
#include "shipped.h"

namespace {

using namespace Norq::GameConfig;
using Norq::Gdk::FeatureFlag::Feature;
using Norq::Gdk::FeatureFlag::FeatureRemoteConfig;

// Keys match without regard to case, as "AfterNumFreeSong" fills afterNumFreeSong. An empty config
// is valid and keeps the defaults. Without a config the feature is off whatever "is_enabled" says,
// and damaged JSON is reported in the same words.
TEST(FeatureFlags, ObeyTheRemoteSourceUnlessTheyPreferTheirOwnValue) {
  struct {
    const char* value;  // or none
    bool isEnabled;
    int songs;
    const char* error;
  } const cases[] = {
      {R"({"is_enabled": true, "config": {"AfterNumFreeSong": 3}})", true, 3, ""},
      {R"({"is_enabled": true, "config": {}})", true, 0, ""},
      {R"({"is_enabled": "true"})", false, 0, "'config' key not found in feature_gift."},
      {R"({"config": {"afterNumFreeSong": "many"}})", false, 0, "afterNumFreeSong"},
      {"[true", false, 0, "'config' key not found in feature_gift."},
      {nullptr, false, 0, "Feature feature_gift is not found in remote config."},
  };
  // Both flags outlive the apps made in the loop. An answer remembered inside the flag would fail
  // as soon as the third case turns it off.
  const Feature<SongPackRewardConfig> flag("feature_gift");
  const Feature<SongPackRewardConfig> own("feature_gift", true, true);
  for (const auto& [value, isEnabled, songs, error] : cases) {
    TestApp app;
    // The last case leaves the source without the key. Streaming its null value into the messages
    // works because gtest prints a null pointer as (null).
    if (value) FeatureRemoteConfig::Instance()->Replace({{"feature_gift", value}});
    EXPECT_EQ(flag.IsEnabled(), isEnabled) << value;
    EXPECT_EQ(flag.Config()->afterNumFreeSong, songs) << value;
    EXPECT_EQ(app.problems().empty(), !*error) << value;
    EXPECT_TRUE(!*error || app.logged(error)) << value;
    // A flag that prefers its own value doesn't consult the source: the log doesn't grow even
    // where the key is absent or its text is damaged.
    const size_t before = app.log().size();
    EXPECT_TRUE(own.IsEnabled());
    EXPECT_TRUE(own.Config()->bannerClick);
    EXPECT_EQ(app.log().size(), before);
  }
}

using SettingsAssets = Shipped;

TEST_F(SettingsAssets, AreReadOnceAndNeverMissed) {
  Ship("FeatureConfig.json", R"({"AccuracyText": {"_defaultIsEnabledValue": true,
                                                  "_defaultConfigValue": {"ui": "new"}}})");
  Ship("GameInfo.json", R"({"_productName": "Test", "_buildNumber": 21, "_appsFlyerDevKey": "s3cret"})");
  Ship("AdSdk.json", R"({"class": "MaxAdSdk", "_prefabName": "MaxAds"})");
  TestApp& app = Start();
  GameConfigManager manager;
  EXPECT_TRUE(manager.ValidateProjectConfig());
  // The first call does the reading and says so with true; a repeated call returns false.
  EXPECT_FALSE(manager.ValidateProjectConfig());
  EXPECT_TRUE(manager.FeatureConfig->AccuracyText.IsEnabled());
  EXPECT_TRUE(manager.FeatureConfig->AccuracyText.Config()->IsNewUI());
  // Neither this feature nor BattleMode is in the shipped document, so both answer with their
  // built-in defaults, one on and one off.
  EXPECT_TRUE(manager.FeatureConfig->FreeSongTutorial.IsEnabled());
  EXPECT_FALSE(manager.FeatureConfig->BattleMode.IsEnabled());
  EXPECT_EQ(manager.GameInfo->BuildNumber, 21);
  EXPECT_EQ(manager.GameInfo->DefaultTheme(), "DEFAULT");
  EXPECT_EQ(manager.AdSdk->PrefabName(), "MaxAds");
  EXPECT_TRUE(app.problems().empty());
  // The key came in with GameInfo.json as _appsFlyerDevKey. Once that has been read, even a line
  // logged by other code must not show it.
  LogInfo("key s3cret");
  EXPECT_EQ(app.logged("s3cret"), 0);
}

TEST(ServiceVersions, AreReadFromTheServicesOwnFiles) {
  const auto info = Orvane::XMLParser::XMLParse<Orvane::FirebaseInfo>(
      "<metadata><groupId>g</groupId><versioning><release>2.1</release><versions><version>2.0</version>"
      "<version>2.1</version></versions></versioning></metadata>");
  EXPECT_EQ(info.versioning.release, "2.1");
  EXPECT_EQ(info.versioning.Versions, (std::vector<std::string>{"2.0", "2.1"}));
  // One document is read into three types that shape it differently: a single pod, a list of
  // packages, and a list of groups that each hold a list.
  const std::string needs =
      R"(<dependencies><androidPackages><androidPackage spec="a:b:7"><repositories><repository>r</repository>
      </repositories></androidPackage></androidPackages><iosPods><iosPod name="P" version="7.1"/></iosPods>
      </dependencies>)";
  EXPECT_EQ(Orvane::XMLParser::XMLParse<Orvane::MaxSDKInfo>(needs).IosPods.IosPod.Version, "7.1");
  EXPECT_EQ(
      Orvane::XMLParser::XMLParse<IronSourceSDKInfo>(needs).AndroidPackages.at(0).Repositories.Repository,
      "r");
  const auto groups = Orvane::XMLParser::XMLParse<AdQualityInfo>(needs);
  EXPECT_EQ(groups.AQAndroidPackagesList.at(0).AQAndroidPackageList.at(0).Spec, "a:b:7");
  // Unclosed markup and a file that isn't there both throw, so a caller never gets a half-filled
  // result.
  EXPECT_THROW(Orvane::XMLParser::XMLParse<AdQualityInfo>("<open>"), std::runtime_error);
  EXPECT_THROW(Orvane::XMLParser::XMLParseFromFile<AdQualityInfo>("/none"), std::runtime_error);
}

TEST(FeatureSettings, AnswerByTheirRules) {
  SongPackRewardConfig gift;
  gift.amountSongsOffer = {2, 3, 5};
  // The day is an index from 0: day 1 of {2, 3, 5} gives 3. Days outside the list, 3 and -1, get
  // the first amount, not the nearest. The first pair spells out its type because bare braces
  // alone couldn't be deduced.
  for (const auto& [day, songs] : {std::pair(1, 3), {2, 5}, {0, 2}, {3, 2}, {-1, 2}}) {
    EXPECT_EQ(gift.GetAmountSongOffer(day), songs) << day;
  }
  gift.amountSongsOffer.clear();
  // With no amounts there is no first one to fall back on, so the offer is 0.
  EXPECT_EQ(gift.GetAmountSongOffer(1), 0);

  ForcedThemeConfig forced;
  forced.ForcedSongs = {{"123", " neon "}};
  // A forced name is trimmed and put in capitals, so " neon " becomes "NEON". A song that isn't
  // listed gets the caller's theme back.
  EXPECT_EQ(forced.TryGetForcedTheme("123", "CLASSIC"), "NEON");
  EXPECT_EQ(forced.TryGetForcedTheme("124", "CLASSIC"), "CLASSIC");
}

}  // namespace
