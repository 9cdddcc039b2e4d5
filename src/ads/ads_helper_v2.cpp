#include "ads/ads_helper_v2.h"

#include "ads/ad_helper.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "navigation/scene_manager.h"

using orv::AdsV2;

namespace {

const GameConfigFirebase& RemoteAdSettings() {
  return *ConfigManager::Instance()->configsFrb;
}

Scenes PresentScreen() {
  return Cantrels::SceneManager::Instance()->CurrentScene();
}

// Who is in that experiment uses the account that its option names before a "#".
void TakeTestedKey(std::vector<orv::AdsNetworkConfig>& networks) {
  const auto test = AbtestController::Instance()->GetModelAb(ABName::AB_TEST_IRONSR_ID);
  if (!test || test->focusOp < 0) return;
  const Json options = Json::Parse(test->dataJsonStr).value;
  const std::vector<std::string> parts = Split(options[size_t(test->focusOp)].AsText(), '#');
  if (parts.size() < 2 || parts[0].empty()) return;
  for (orv::AdsNetworkConfig& network : networks) {
    if (network.id == "IronSource") network.serviceKeyAndroid = network.serviceKeyIOS = parts[0];
  }
}

}  // namespace

const orv::OrvAdsV2Config& AdsHelperV2::GetAdsConfig(bool refresh) {
  if (!refresh && isConfigKnown_) return adsConfig_;
  isConfigKnown_ = true;
  adsConfig_ = RemoteAdSettings().adsConfig;
  const std::string tested = AbtestController::Instance()->GetDataOptionAb(ABName::AB_ADS_CONFIG);
  if (orv::OrvAdsV2Config option; !tested.empty() && ReadJsonText(tested, option)) {
    adsConfig_.interQueue = option.interQueue;
    adsConfig_.rewardQueue = option.rewardQueue;
  }
  return adsConfig_;
}

void AdsHelperV2::StartAds(bool refresh) {
  const orv::OrvAdsV2Config& remote = GetAdsConfig(refresh);
  const std::string country = ToUpper(GeoLocationManager::GetCountryCode());
  orv::AdsV2Config config;
  config.maxCache = remote.maxCache;
  config.minCache = remote.minCache;
  config.doubleAdsRate = remote.doubleAdsRate;
  config.ignoreRequestValidator = remote.allowInGameAdsRequest;
  config.scheduleCheckExpire = remote.scheduleCheckExpire;
  config.interQueue = QueueFor(remote.interQueue, country);
  config.rewardQueue = QueueFor(remote.rewardQueue, country);
  config.bannerQueue = QueueFor(remote.bannerQueue, country);
  config.adNetworkConfigs = remote.adNetworks;
  TakeTestedKey(config.adNetworkConfigs);
  AdsV2& ads = *AdsV2::Api();
  if (ads.isInited()) {
    ads.RefreshAdsNetworks(config);
  } else {
    ads.InitAdsNetworks(std::move(config));
    ads.canRequestValidater = CanRequestAds;
  }
  enableBanner_ = IsActiveBannerAds();
  OnEnableBannerChanged(enableBanner_);
}

void AdsHelperV2::Init() {
  StartAds(true);
  AdHelper::AdsIntervalOption();
}

void AdsHelperV2::InitWithoutChecking() {
  StartAds(false);
  if (enableBanner_) AdsV2::Api()->Banner_Request();
}

bool AdsHelperV2::CanRequestAds() {
  return PresentScreen() != Scenes::GamePlay && PresentScreen() != Scenes::GamePlayOnline;
}

bool AdsHelperV2::CanShowNativeAds() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->NativeAd.IsEnabled();
}

// ---- The banner

bool AdsHelperV2::IsActiveBannerAds() {
  return RemoteAdSettings().show_banner;
}

void AdsHelperV2::ShowBanner(std::string_view /*from*/, std::string_view /*locationBanner*/, bool force) {
  if (!force || !IsActiveBannerAds()) return;
  const Scenes screen = PresentScreen();
  if (screen != Scenes::SplashScreen && screen != Scenes::OnBoarding && screen != Scenes::AB_Intro4)
    AdsV2::Api()->Banner_Show();
}

void AdsHelperV2::HideBanner(bool force) {
  if (force) AdsV2::Api()->Banner_Hide();
}

bool AdsHelperV2::CheckShowBanner(const std::string& currentLocation) {
  const BannerLocations& locations = bannerLocations();
  if (!IsActiveBannerAds()) return false;
  if (!locations.allowed.empty()) return locations.allowed.contains(currentLocation);
  return !locations.blocked.contains(currentLocation);
}
