/*
 * Ties the ad settings to the names they have in configuration text, and picks the ad networks for
 * a player's country. OrvAdsV2Config starts out usable with a single network, and its three queues
 * refer to that network by id. QueueFor takes such a queue and returns the list of network names
 * from the entry that fits.
 */
#include "config/ads/mediation_config.h"

#include "engine/data/describe.h"
#include "engine/files/settings.h"

using namespace orv;

DESCRIBE(AdsNetworkConfig) {
  field("id", &AdsNetworkConfig::id);
  field("serviceKeyAndroid", &AdsNetworkConfig::serviceKeyAndroid);
  field("serviceKeyIOS", &AdsNetworkConfig::serviceKeyIOS);
  field("interPlacement", &AdsNetworkConfig::interPlacement);
  field("initDelay", &AdsNetworkConfig::initDelay);
  field("retryDelay", &AdsNetworkConfig::retryDelay);
  field("retryResetDelay", &AdsNetworkConfig::retryResetDelay);
  field("requestInterval", &AdsNetworkConfig::requestInterval);
}
DESCRIBE(AdsInstanceRegionConfig) {
  field("countries", &AdsInstanceRegionConfig::countries);
  field("android", &AdsInstanceRegionConfig::android);
  field("ios", &AdsInstanceRegionConfig::ios);
}
// The strings are the outside names and the compiler can't check them: a typo in one still builds,
// but the setting is no longer found under its old name.
DESCRIBE(OrvAdsV2Config) {
  field("maxCache", &OrvAdsV2Config::maxCache);
  field("minCache", &OrvAdsV2Config::minCache);
  field("doubleAdsRate", &OrvAdsV2Config::doubleAdsRate);
  field("allowInGameAdsRequest", &OrvAdsV2Config::allowInGameAdsRequest);
  field("scheduleCheckExpire", &OrvAdsV2Config::scheduleCheckExpire);
  field("interQueue", &OrvAdsV2Config::interQueue);
  field("rewardQueue", &OrvAdsV2Config::rewardQueue);
  field("bannerQueue", &OrvAdsV2Config::bannerQueue);
  field("adNetworks", &OrvAdsV2Config::adNetworks);
  field("enableBanner", &OrvAdsV2Config::enableBanner);
}

// The id equals the name in the default region lists, so a fresh config's queues point at a
// network that exists here. Its delays and interval stay 0.
OrvAdsV2Config::OrvAdsV2Config()
    : adNetworks{{.id = "IronSource",
                  .serviceKeyAndroid = engine::Setting("ironSourceAppKey"),
                  .serviceKeyIOS = engine::Setting("ironSourceAppKeyIOS")}} {}

// Codes are compared exactly, so the caller must use the same letter case as the table. An empty
// result means that no entry fits.
std::vector<std::string> orv::QueueFor(const std::vector<AdsInstanceRegionConfig>& regions,
                                       std::string_view country) {
  const AdsInstanceRegionConfig* forAll = nullptr;
  for (const AdsInstanceRegionConfig& region : regions) {
    for (const std::string& each : region.countries) {
      // A named country wins at once, even after a default entry was seen. With entries {default},
      // {VN, US}, {default}, "US" gives the second and "FR" the third, since each default entry
      // replaces the one before.
      if (each == country) return region.GetAdsInstance();
      if (each == AdsInstanceRegionConfig::DefaultCountry) forAll = &region;
    }
  }
  return forAll ? forAll->GetAdsInstance() : std::vector<std::string>();
}
