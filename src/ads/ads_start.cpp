/*
 * Builds the configuration that the ads run by and hands it to AdsV2: the first call starts the
 * ads, and later ones bring in new queues and networks.
 */
#include "ads/ads_start.h"

#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "navigation/scene_manager.h"

using orv::AdsV2;

orv::AdsV2Config PresentAdsConfig() {
  orv::OrvAdsV2Config remote = ConfigManager::Instance()->configsFrb->adsConfig;
  const std::string tested = AbtestController::Instance()->GetDataOptionAb(ABName::AB_ADS_CONFIG);
  // The experiment replaces the inter and reward queues when its text is there and parses; the
  // banner queue and the limits stay remote.
  if (orv::OrvAdsV2Config option; !tested.empty() && ReadJsonText(tested, option)) {
    remote.interQueue = option.interQueue;
    remote.rewardQueue = option.rewardQueue;
  }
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
  return config;
}

void StartAds() {
  AdsV2& ads = *AdsV2::Api();
  // A second InitAdsNetworks would clear the networks and start another UpdateRoutine beside the
  // first.
  if (ads.isInited()) return ads.RefreshAdsNetworks(PresentAdsConfig());
  ads.InitAdsNetworks(PresentAdsConfig());
  // UpdateRoutine asks for it after its first wait, so it may be set after the start.
  ads.canRequestValidater = [] {
    const Scenes scene = Cantrels::SceneManager::Instance()->CurrentScene();
    return scene != Scenes::GamePlay && scene != Scenes::GamePlayOnline;
  };
}
