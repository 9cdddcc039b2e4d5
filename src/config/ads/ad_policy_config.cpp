/*
 * Names the JSON keys of the ad settings and brings the times of the ad break into order. The
 * kinds of ad are read as plain text and become enums only in the getters of their structs.
 */
#include "config/ads/ad_policy_config.h"

#include <algorithm>

#include "engine/data/describe.h"

DESCRIBE(ShowFullAdsUniqueSongConfig) {
  field("enable", &ShowFullAdsUniqueSongConfig::enable);
  field("number", &ShowFullAdsUniqueSongConfig::number);
}
DESCRIBE(AdsIntervalConfig) {
  field("type", &AdsIntervalConfig::type);
  field("adsInterval", &AdsIntervalConfig::adsInterval);
}
DESCRIBE(AdSongFail) {
  field("enable", &AdSongFail::enable);
  // Any text but "fs" counts as MREC, so a misspelling changes the kind of ad without an error.
  field("type", &AdSongFail::type);
  field("interval_start", &AdSongFail::interval_start);
  field("interval_end", &AdSongFail::interval_end);
  field("first_fail_only", &AdSongFail::first_fail_only);
}
DESCRIBE(FSProgressionModel) {
  field("fs", &FSProgressionModel::fs);
  field("songAmount", &FSProgressionModel::songAmount);
}
DESCRIBE(OpenAppAdModel) {
  // Here any text but "interstitial" means app_open_ad.
  field("type", &OpenAppAdModel::type);
  field("bIsEnableAdOpenApp", &OpenAppAdModel::bIsEnableAdOpenApp);
  field("numDayAdOpenShow", &OpenAppAdModel::numDayAdOpenShow);
  field("numMeStartAdOpenShow", &OpenAppAdModel::numMeStartAdOpenShow);
  field("fromAppOpen", &OpenAppAdModel::fromAppOpen);
  field("showWhenLaunch", &OpenAppAdModel::showWhenLaunch);
  field("bIsShowAdsLaunchExclude1stOpen", &OpenAppAdModel::bIsShowAdsLaunchExclude1stOpen);
  field("bIsShowOpenAdsAll", &OpenAppAdModel::bIsShowOpenAdsAll);
  field("bIsShowOpenAdsWithRule", &OpenAppAdModel::bIsShowOpenAdsWithRule);
  field("bIsShowOpenAdsWhenLaunch", &OpenAppAdModel::bIsShowOpenAdsWhenLaunch);
}
DESCRIBE(ABAdsConfig) {
  field("checkAdsInterval", &ABAdsConfig::checkAdsInterval);
  field("retryDelay", &ABAdsConfig::retryDelay);
  field("requestInterval", &ABAdsConfig::requestInterval);
}
DESCRIBE(ConfigAdsPhase1) {
  field("ironsrcRetryDelay", &ConfigAdsPhase1::ironsrcRetryDelay);
  field("oguryRetryDelay", &ConfigAdsPhase1::oguryRetryDelay);
}

void ISBreakConfig::Sanitise() {
  // One time that isn't positive resets both, so 0 and 10 become the defaults 2 and 3. The cap
  // comes afterwards: 5 and 3 become 3 and 3.
  if (delayTime <= 0 || adBreakLifeSpan <= 0) *this = {};
  delayTime = std::min(delayTime, adBreakLifeSpan);
}
