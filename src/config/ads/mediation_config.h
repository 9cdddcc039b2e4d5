#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace orv {

// One network that serves ads; times in seconds.
struct AdsNetworkConfig {
  std::string id;
  std::string serviceKeyAndroid, serviceKeyIOS;
  std::string interPlacement;  // its name for ads that fill the screen
  float initDelay = 0;
  float retryDelay = 0;  // after a load that failed
  float retryResetDelay = 0;
  float requestInterval = 0;  // between two loads, at least
};

// Which networks serve some countries, the best first.
struct AdsInstanceRegionConfig {
  static constexpr const char* DefaultCountry = "default";

  std::vector<std::string> countries = {DefaultCountry};  // in upper case
  std::vector<std::string> android = {"IronSource"}, ios = {"IronSource"};

  const std::vector<std::string>& GetAdsInstance() const { return android; }
};

// The networks for a country: those of the entry that names it, else of the last one for all.
std::vector<std::string> QueueFor(const std::vector<AdsInstanceRegionConfig>& regions,
                                  std::string_view country);

// How ads are fetched, as it can be changed from afar.
struct OrvAdsV2Config {
  OrvAdsV2Config();

  int maxCache = 3, minCache = 1;
  int doubleAdsRate = 0;  // percent
  bool allowInGameAdsRequest = false;
  float scheduleCheckExpire = 1;  // seconds
  std::vector<AdsInstanceRegionConfig> interQueue = Everywhere(), rewardQueue = Everywhere(),
                                       bannerQueue = Everywhere();
  std::vector<AdsNetworkConfig> adNetworks;
  bool enableBanner = false;

 private:
  static std::vector<AdsInstanceRegionConfig> Everywhere() { return {AdsInstanceRegionConfig()}; }
};

}  // namespace orv

namespace Orvane::OrvSDK {

// Where ads stand, and the accounts at two services that could show them.
struct AdPlacement {
  std::string PlacementName, RewardName;
  int RewardAmount = 0;
};
struct IronSourceConfiguration {
  std::string IOSKey, AndroidKey;
};
struct MaxConfiguration {
  std::string SDKKey;
  std::string IOSBannerID, IOSInterstitialID, IOSRewardID;
  std::string AndroidBannerID, AndroidInterstitialID, AndroidRewardID;
};

}  // namespace Orvane::OrvSDK
