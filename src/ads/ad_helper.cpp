// Ads that fill the screen: when they come, and that whoever asked goes on.

#include "ads/ad_helper.h"

#include "ads/ads_helper_v2.h"
#include "ads/ads_v2.h"
#include "ads/policy/interstitial_break_handler.h"
#include "analytics/analytics_helper.h"
#include "analytics/song_starts.h"
#include "base/logging/log_v2.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"

using orv::AdsV2;
using Orvane::Utils::AnalyticsHelper;

void AdHelper::OnCreated() {
  if (!AdsV2::Api()->isInited()) AdsHelperV2::Instance()->Init();
  AdsV2::eventHook().Add(this, &AdHelper::HandleEvent);
  MessageBus::Subscribe(MessageBusType::WaitingAdsCancel, this, &AdHelper::OnWaitingAdsCancel);
}

// ---- The rules

bool AdHelper::CheckHasPassISAdsInterval() const {
  // The clock starts at 0, the start of the run, so the first ad waits out an interval as well.
  // With an interval of 30, an ad noted at 100 allows the next from 130.
  return HasCome(lastTimeISAdsShown_ + ConfigManager::Instance()->spinoffConfig->ISAdsInterval,
                 Time().RealTime());
}

void AdHelper::CheckAndResetLastTimeAdsShown(std::string_view type) {
  if (type == "is") lastTimeISAdsShown_ = Time().RealTime();
}

bool AdHelper::IsActiveABShowFullAdsUniqueSong() {
  // An option of 0 or more means the player is in the experiment. Either the experiment or the
  // remote setting is enough to turn the rule on.
  return AbtestController::Instance()->GetOptionAb(ABName::AB_SHOW_FULLADS_UNIQUE_SONG) >= 0 ||
         ConfigManager::Instance()->configsFrb->defaultConfig.showFullAdsUniqueSongConfig.enable;
}

int AdHelper::UniqueSongShowFullAds() {
  const std::string tested =
      AbtestController::Instance()->GetDataOptionAb(ABName::AB_SHOW_FULLADS_UNIQUE_SONG);
  const int configured =
      ConfigManager::Instance()->configsFrb->defaultConfig.showFullAdsUniqueSongConfig.number;
  // The experiment's number wins. Text that isn't a number falls back to the remote one.
  return int(ParseInt(tested).value_or(configured));
}

bool AdHelper::CheckShowFullAdsUniqueSong() {
  return IsActiveABShowFullAdsUniqueSong() && SongStarts::Unique(false) >= UniqueSongShowFullAds();
}

// Settles the interval's experiment. No rule goes by it.
int AdHelper::AdsIntervalOption() {
  const AbtestController& tests = *AbtestController::Instance();
  const std::string tested = tests.GetDataOptionAb(ABName::AB_ADS_INTERVAL);
  const Json config = Json::Parse(tested).value;
  // Changes the shared remote config in place. Anything but a JSON object leaves it as it was.
  if (config.IsObject())
    ReadJson(config, ConfigManager::Instance()->configsFrb->defaultConfig.adsIntervalConfig);
  return tests.GetOptionAb(ABName::AB_ADS_INTERVAL);
}

bool AdHelper::HasStartedEnough() {
  // With a limit of 3, a count of 4 is refused, as 3 > 3 is false, and 5 passes. When the setting
  // is off nobody has to wait.
  return !ConfigManager::Instance()->spinoffConfig->me_start15_ads ||
         AnalyticsHelper::Instance().GetAccumulatedCount("me_start", 1) - 1 >
             ABTestManager::Instance()->ABTestNoISNumMeStart();
}

bool AdHelper::CanRetryShowAds() {
  const Cantrels::SceneManager& scenes = *Cantrels::SceneManager::Instance();
  return scenes.CurrentScene() == Scenes::ResultUI || scenes.needAds;
}

bool AdHelper::MayShowFullAds() const {
  LogV2::Log(LogV2Type::LOG_CONFIG, "AdHelper ShowFullAds Callled");
  if (!AdsHelperV2::HasAds()) return false;
  if (!HasStartedEnough()) return false;
  // CheckShowFullAdsUniqueSong is also false when its rule is off, so the rule has to be tested
  // first. Otherwise players without the rule would get no ads at all.
  if (IsActiveABShowFullAdsUniqueSong() && !CheckShowFullAdsUniqueSong()) return false;
  return CheckHasPassISAdsInterval();
}

// Each kind has its own total in the preferences, so it goes on across runs. A stored 4 is
// reported and stored as 5.
void AdHelper::FireEventCountImpTotal(bool isReward) {
  const char* const key = isReward ? "event_count_imp_total_rw" : "event_count_imp_total_is";
  const int total = preferences().GetInt(key) + 1;
  AnalyticsHelper::Instance().LogNormalAnalytic(isReward ? "imp_rw" : "imp_is", "quantity",
                                                std::to_string(total));
  preferences().SetInt(key, total);
}

// ---- A request

// `showPromotion` has never had its turn here: the network's answer comes too late for it.
void AdHelper::StartCoroutine_ShowFullAds(Action /*showPromotion*/, const std::string& from,
                                          Action closeCallBack) {
  // An empty callback becomes one that does nothing, so that the later steps can call it without a
  // test.
  StartRoutine(ShowFullAds(
      from, closeCallBack ? std::move(closeCallBack) : [] {}));
}

// The arguments are taken by value because the routine goes on after its caller has returned.
Routine AdHelper::ShowFullAds(std::string from, Action closeCallBack) {
  bool isAccepted = false;
  if (MayShowFullAds() && HasFullAd()) {
    co_await InterstitialBreakHandler::Instance()->ShowPopup();
    isAccepted = ShowFullAd(from);
  }
  if (isAccepted) {
    // Both ends are the same callback here, so the caller goes on whether the ad is closed or
    // fails.
    shownAds_.push_back({closeCallBack, closeCallBack});
  } else {
    CallLater(0, std::move(closeCallBack));
  }
}

void AdHelper::ShowFSAdsForReward(const Action& showPromotion, const std::string& from) {
  // A refusal runs the promotion at once, inside this call. Once an ad is accepted, the promotion
  // runs only if that ad fails.
  if (!MayShowFullAds() || !HasFullAd() || !ShowFullAd(from)) return showPromotion();
  shownAds_.push_back({[] {}, showPromotion});
}

bool AdHelper::HasFullAd() {
  AnalyticsHelper::Instance().LogAdsFullStateEvent(true);
  AdsV2& ads = *AdsV2::Api();
  if (ads.nAdsCached() > 0) return true;
  ads.TriggerHookInterShowNotReady();
  return false;
}

// Whether a network takes it.
bool AdHelper::ShowFullAd(const std::string& from) {
  fullads_call_from_scene = from;
  // HandleEvent sets this flag when INTER_SHOW_READY arrives during Inter_Show. It is cleared
  // first, or the acceptance of an earlier ad would count for this one.
  isFullAdAccepted_ = false;
  AdsV2::Api()->Inter_Show(CanRetryShowAds);
  return isFullAdAccepted_;
}

void AdHelper::GMAds() {
  AdsV2::Api()->Inter_Show(CanRetryShowAds);
}
void AdHelper::GMIronAds() {
  AdsV2::Api()->Inter_Show([] { return false; });
}

void AdHelper::EndFullAds(Action ShownAd::*end) {
  // The list is emptied as it is read, so a second end event finds nothing and no callback runs
  // twice. The member pointer picks which of the two ends is run.
  for (ShownAd& ad : std::exchange(shownAds_, {})) CallLater(0, std::move(ad.*end));
}

void AdHelper::HandleEvent(const orv::AdsEvent& event) {
  using enum orv::AdsEventType;
  switch (event.type) {
    case INTER_SHOW_READY: isFullAdAccepted_ = true; return;
    case INTER_SHOW_SUCCESS:
      isAdUncounted = true;
      // Noted here and again at the close, so the interval is counted from the close, and an ad
      // whose close is never reported still counts.
      lastTimeISAdsShown_ = Time().RealTime();
      return;
    case INTER_CLOSE:
      lastTimeISAdsShown_ = Time().RealTime();
      InterstitialBreakHandler::Instance()->ClosePopup();
      return EndFullAds(&ShownAd::closed);
    case INTER_SHOW_FAILED: return EndFullAds(&ShownAd::failed);
    default: return HandleRewardEvent(event.type);
  }
}
