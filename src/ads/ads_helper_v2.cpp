/*
 * Starts the ad networks from the remote settings and decides when app-open ads and banners may
 * come. Starting takes the kept or freshly read config, lets experiments replace parts of it,
 * picks the queues for the player's country and hands the result to AdsV2. The app-open path
 * checks its rules, waits for an ad and then looks at the screen once more. HasAds is the common
 * gate: AdHelper asks it too, before it shows anything.
 */
#include "ads/ads_helper_v2.h"

#include "ads/ad_helper.h"
#include "ads/app_open/app_open_ad.h"
#include "ads/banner/banner_layout.h"
#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "navigation/service_holder.h"
#include "playerdata/who_plays.h"

using orv::AdsV2;
using Orvane::Utils::AnalyticsHelper;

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
  // An option of "abc#x" gives abc. Text without a "#" makes a single part and is ignored, as is
  // "#x", whose key is empty.
  const std::vector<std::string> parts = Split(options[size_t(test->focusOp)].AsText(), '#');
  if (parts.size() < 2 || parts[0].empty()) return;
  for (orv::AdsNetworkConfig& network : networks) {
    if (network.id == "IronSource") network.serviceKeyAndroid = network.serviceKeyIOS = parts[0];
  }
}

}  // namespace

// The first call reads the settings even without a refresh, and later ones return the kept copy.
// Callers get a reference to that copy, so a refresh changes what they hold.
const orv::OrvAdsV2Config& AdsHelperV2::GetAdsConfig(bool refresh) {
  if (!refresh && isConfigKnown_) return adsConfig_;
  isConfigKnown_ = true;
  adsConfig_ = RemoteAdSettings().adsConfig;
  const std::string tested = AbtestController::Instance()->GetDataOptionAb(ABName::AB_ADS_CONFIG);
  // Read into a config of its own, so text that can't be read leaves the remote one whole. Only
  // the two queues are taken over, and the banner's queue and the limits stay remote.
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
  // Networks that already run are only refreshed. The request check was set when they were first
  // started.
  if (ads.isInited()) {
    ads.RefreshAdsNetworks(config);
  } else {
    ads.InitAdsNetworks(std::move(config));
    ads.canRequestValidater = CanRequestAds;
  }
  // Kept in a member because InitWithoutChecking reads it right after this call.
  enableBanner_ = IsActiveBannerAds();
  OnEnableBannerChanged(enableBanner_);
}

void AdsHelperV2::Init() {
  StartAds(true);
  // Called for its effect on the shared interval config, so the returned option is dropped.
  AdHelper::AdsIntervalOption();
  if (AppOpenAdController* const openAds = Orvane::Singleton::Service<AppOpenAdController>()) openAds->Init();
}

// Starts from the kept config where Init reads it afresh, and asks for a banner at once.
void AdsHelperV2::InitWithoutChecking() {
  StartAds(false);
  if (enableBanner_) AdsV2::Api()->Banner_Request();
}

bool AdsHelperV2::HasAds() {
  return whoPlays().IsGrownUp();
}

// Handed to AdsV2 as its request check: no ad should be requested on a screen that holds a field.
bool AdsHelperV2::CanRequestAds() {
  return !HoldsField(PresentScreen());
}

bool AdsHelperV2::CanShowNativeAds() {
  return HasAds() && Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->NativeAd.IsEnabled();
}

// ---- As the game opens

bool AdsHelperV2::IsActiveAdOpenApp() {
  constexpr const char* kFrom = "DAY_DIFF_AD_OPEN_APP";  // ticks, from then on
  const OpenAppAdModel& rules = RemoteAdSettings().open_app_ad;
  if (!rules.bIsEnableAdOpenApp || !HasAds()) return false;
  const int64_t now = Time().LocalNow().ticks;
  std::optional<int64_t> from = ParseInt(preferences().GetText(kFrom));
  // The first check that gets this far fixes the date, and later ones only read it. With 2 days, a
  // player first checked on the 10th can get these ads from the same time on the 12th, and a later
  // change of the setting doesn't move that. Children and a switched-off feature return earlier,
  // so their days don't start to count.
  if (!from) {
    from = now + rules.numDayAdOpenShow * kTicksPerDay;
    preferences().SetText(kFrom, std::to_string(*from));
  }
  return AnalyticsHelper::Instance().GetAccumulatedCount("me_start", 0) >= rules.numMeStartAdOpenShow &&
         now >= *from && preferences().GetInt(PreferenceKey::kStarts) >= rules.fromAppOpen;
}

bool AdsHelperV2::IsCanShowWhenLaunch() {
  const OpenAppAdModel& rules = RemoteAdSettings().open_app_ad;
  // The first opening is left out only if the second setting says so. The first setting alone lets
  // every launch through.
  return rules.bIsShowOpenAdsWhenLaunch && !(rules.bIsShowAdsLaunchExclude1stOpen && IsNewUser());
}

bool AdsHelperV2::CanShowAppOpenAds() const {
  constexpr double kPause = 1;  // seconds after the last one
  const OpenAppAdModel& rules = RemoteAdSettings().open_app_ad;
  const AppOpenAdController* const ads = Orvane::Singleton::Service<AppOpenAdController>();
  if (!ads || ads->IsAdShowing() || ads->TimeDiffFromLastShow() < kPause || !IsActiveAdOpenApp())
    return false;
  if (HoldsField(PresentScreen())) return false;  // a song would be lost beneath it
  // This setting skips the rules below, but not the pause, the activity check or the field check
  // above.
  if (rules.bIsShowOpenAdsAll) return true;
  if (!rules.bIsShowOpenAdsWithRule || AdsV2::Api()->showingAds || ads->IsBackgroundWhenShowingAds())
    return false;
  return !TopBanner::IsReviveTileShowing();
}

void AdsHelperV2::ShowAppOpenAds() {
  if (IsActiveAdOpenApp()) StartRoutine(C_ShowAppOpenAds());
}

Routine AdsHelperV2::C_ShowAppOpenAds() {
  LogInfo("AppOpenAd => C_ShowAppOpenAds called");
  AppOpenAdController* const ads = Orvane::Singleton::Service<AppOpenAdController>();  // of the whole run
  if (!ads) co_return;
  // Waits about five seconds at most, counted in frame time, and less when an ad is ready sooner.
  for (float patience = 5; patience >= 0 && !ads->IsAdAvailable(); patience -= Time().DeltaTime())
    co_await NextFrame();
  co_await EndOfFrame();
  // The screen is tested again because the player may have started a song during the wait.
  if (!HoldsField(PresentScreen())) ads->ShowAppOpenAd();
}

// ---- The banner

bool AdsHelperV2::IsActiveBannerAds() {
  return RemoteAdSettings().show_banner;
}

void AdsHelperV2::ShowBanner(std::string_view /*from*/, std::string_view /*locationBanner*/, bool force) {
  // Calls without force do nothing, here and in HideBanner.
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
  // A list of allowed places, once it has an entry, decides alone: a place on both lists gets its
  // banner. With both lists empty every place gets one.
  if (!locations.allowed.empty()) return locations.allowed.contains(currentLocation);
  return !locations.blocked.contains(currentLocation);
}
