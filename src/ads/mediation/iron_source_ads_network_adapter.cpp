/*
 * Stands between the mediation service and the game's ad core: events of the service become calls
 * of AdsNetworkBase, and requests of the core become calls on the service. DoInit starts the
 * service, and only its completion sets inter_, rewarded_ and, if banners are on, banner_, so
 * these are null before. Requests and shows ask the base class first and reach the service only
 * when it agrees. Each show of an interstitial or a video starts a watch of kPatience seconds,
 * which opening, failing or closing stops.
 */
#include "ads/mediation/iron_source_ads_network_adapter.h"

#include "ads/ads_helper_v2.h"
#include "ads/ads_v2.h"
#include "ads/consent/cmp_wrapper.h"
#include "ads/mediation/segmentation_for_irs.h"
#include "ads/reports/impression_reports.h"
#include "analytics/analytics_helper.h"
#include "analytics/analytics_questions.h"
#include "base/preference_keys.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "services/analytics_sinks.h"

using orv::AdsError;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(Norq::AdConfig::IS::IronSourceAdsNetworkAdapter) {}

namespace Norq::AdConfig::IS {
namespace {

const GameConfig::GameInfo& Accounts() {
  return *GameConfig::GameConfigManager::Shared().GameInfo;
}

// No error gives a default AdsError, the same value that a show without an answer reports when its
// watch runs out.
AdsError ErrorOf(const std::optional<AdError>& error) {
  if (!error) return {};
  return {error->code, error->description};
}

// A tester wants to see what each network says.
bool ShowsAdTests() {
  return preferences().GetInt(PreferenceKey::kShowsAdTests) == 1;
}

}  // namespace

// ---- Consent and start

void IronSourceAdsNetworkAdapter::OnCreated() {
  if (!Setting("adQualityKey").empty())
    LogInfo(std::string("the quality of ads is watched, consent: ") +
            (CMPWrapper::IsConsentGiven() ? "yes" : "no"));
}

void IronSourceAdsNetworkAdapter::DoInit() {
  AdMediation* const service = adMediation();
  if (!service) return;  // it never has an ad
  enableBanner = AdsHelperV2::Instance()->EnableBanner();
  // Added before Init, so that the completion is not missed however soon it comes.
  service->initialised.Add(this, &IronSourceAdsNetworkAdapter::OnSDKInitCompleted);
  if (ShowsAdTests()) {
    // The test suite has to be enabled before Init; it is launched once the service has started.
    service->SetMetaData("is_test_suite", "enable");
    service->SetAdaptersDebug(true);
    service->ValidateIntegration();
  }
  service->Init({Accounts().IronSourceAppKey, CMPWrapper::IsConsentGiven(), enableBanner});
}

void IronSourceAdsNetworkAdapter::OnSDKInitCompleted() {
  AdsNetworkBase::OnSDKInitCompleted();
  for (const char* const service : {"IronSource", "Ad Quality"})
    AskedByAnalytics().showServiceLog(service, {"status: success"});
  adMediation()->impression.Add(this, ImpressionDataReadyEvent);
  if (ShowsAdTests()) adMediation()->LaunchTestSuite();
  SegmentationForIRS::SetSegmentationIRS();
  // Runs beside the rest: on a first run the id may take a while, and loading ads does not wait
  // for it.
  StartRoutine(MapUserId());
  ListenToInterstitials();
  ListenToRewarded();
  LoadRewarded();
  // Read anew, as BannerAd_IsSupported answers with it from here on. Without banners banner_ stays
  // null.
  enableBanner = AdsHelperV2::Instance()->EnableBanner();
  if (!enableBanner) return;
  ListenToBanners();
  orv::AdsV2::Api()->Banner_Request();
}

// The one of the last run does until the present one is known.
Routine IronSourceAdsNetworkAdapter::MapUserId() {
  constexpr const char* kStored = "pseudoID";
  pseudoID_ = preferences().GetText(kStored);
  analyticsSinks().mobile.appInstanceId([self = Ref(this)](const std::string& id) {
    if (id.empty()) return LogError("The analytics know no id of this install");
    if (self) self->pseudoID_ = id;
  });
  // True at once if an id was kept from the last run; otherwise the routine waits for the
  // callback, and an empty answer there only logs and lets it wait on.
  const auto isKnown = [this] { return !pseudoID_.empty(); };
  co_await Until(isKnown);
  adMediation()->SetUserId("FRB-" + pseudoID_);
  // Kept without the prefix, which is put on again at each run and would otherwise pile up.
  preferences().SetText(kStored, pseudoID_);
  LogInfo("Ads know this player as FRB-" + pseudoID_);
}

void IronSourceAdsNetworkAdapter::OnPaused(bool paused) {
  if (AdMediation* const service = adMediation()) service->SetPaused(paused);
}

// Returns a reference into info, good only as long as info is, so callers take the name at once.
// Events without a label leave both crash keys as the last labelled one set them.
const std::string& IronSourceAdsNetworkAdapter::SourceOf(const AdInfo& info, const char* label) {
  if (label) {
    AnalyticsHelper& analytics = AnalyticsHelper::Instance();
    analytics.SetCrashlyticsKey("current_screen", label);
    analytics.SetCrashlyticsKey(
        "lastAdInfo", "Ad network: " + info.adNetwork + ", Type: " + info.adUnit + ", ID: " + info.auctionId +
                          ", InstanceName: " + info.instanceName + ", Other: " + info.instanceId);
  }
  return info.adNetwork;
}

// ---- Ads that fill the screen

void IronSourceAdsNetworkAdapter::ListenToInterstitials() {
  inter_ = &adMediation()->Interstitial(Accounts().IronSourceInterstitialAdUnitId);
  inter_->loaded.Add(this, [this](const AdInfo& info) {
    // Set before the call of the base class, so that what runs in there finds the network of this
    // ad.
    fullAdSource = SourceOf(info);
    Inter_OnRequestSuccess();
  });
  inter_->loadFailed.Add(
      this, [this](const std::optional<AdError>& error) { Inter_OnRequestFail(ErrorOf(error)); });
  inter_->displayed.Add(this, [this](const AdInfo& info) {
    // Without this an ad that plays for 30 seconds would be reported as a failed show after 7.
    interWatch_.Stop();
    fullAdSource = SourceOf(info, "Inter_OnAdsOpen");
    Inter_OnAdsOpen();
  });
  inter_->informationChanged.Add(this, [this](const AdInfo& info) {
    fullAdSource = SourceOf(info);
    Inter_OnShowSucess();
  });
  // This event carries no AdInfo. The source from the last event stays in place while
  // Inter_OnShowFail runs and is cleared only afterwards.
  inter_->displayFailed.Add(this, [this](const std::optional<AdError>& error) {
    interWatch_.Stop();
    Inter_OnShowFail(ErrorOf(error));
    fullAdSource = "";
  });
  inter_->clicked.Add(this, [this](const AdInfo& info) {
    fullAdSource = SourceOf(info);
    Inter_OnAdsClick();
  });
  inter_->closed.Add(this, [this](const AdInfo& info) {
    interWatch_.Stop();
    fullAdSource = SourceOf(info, "Inter_OnAdsClosed");
    Inter_OnAdsClosed();
  });
}

bool IronSourceAdsNetworkAdapter::Inter_Request() {
  if (!AdsNetworkBase::Inter_Request()) return false;
  inter_->Load();
  return true;
}

bool IronSourceAdsNetworkAdapter::Inter_Show() {
  if (!AdsNetworkBase::Inter_Show()) return false;
  Inter_OnBeforeShow();
  inter_->Show(config ? config->interPlacement : "");
  // If the ad neither opens, fails nor closes within 7 seconds, the show counts as failed.
  interWatch_ = CallLater(kPatience, [this] { Inter_OnShowFail(AdsError()); }, {.owner = this});
  return true;
}

// ---- Ads for a reward. They are fetched from here, whatever the core does.

void IronSourceAdsNetworkAdapter::ListenToRewarded() {
  rewarded_ = &adMediation()->Rewarded();
  rewarded_->available.Add(this, [this](const AdInfo& info) {
    rewardedRetryAttempt_ = 0;
    videoAdSource = SourceOf(info, "on_availabilityChanged");
    RewardAds_OnRequestSuccess();
  });
  rewarded_->loadFailed.Add(this, [this](const std::optional<AdError>&) {
    RewardAds_OnRequestFail({});
    // Apart from the first load the others follow a show, and without an ad there is none; this
    // retry keeps the search going.
    RetryRewarded();
    videoAdSource = "";
  });
  rewarded_->opened.Add(this, [this](const AdInfo& info) {
    rewardedWatch_.Stop();
    videoAdSource = SourceOf(info, "RewardAds_OnAdsOpen");
    RewardAds_OnAdsOpen();
    RewardAds_OnShowSuccess();
  });
  rewarded_->showFailed.Add(this, [this](const std::optional<AdError>& error, const AdInfo& info) {
    rewardedWatch_.Stop();
    videoAdSource = SourceOf(info, "RewardAds_ShowFail_IronSource");
    RewardAds_OnShowFail(ErrorOf(error));
    LoadRewarded();
  });
  rewarded_->rewarded.Add(this, [this](const AdInfo& info) {
    videoAdSource = SourceOf(info);
    // The reward hangs on this event; the closed handler does not call it.
    RewardAds_OnReceiveReward();
  });
  rewarded_->clicked.Add(this, [this](const AdInfo&) { RewardAds_OnAdsClick(); });
  rewarded_->closed.Add(this, [this](const AdInfo& info) {
    rewardedWatch_.Stop();
    RewardAds_OnVideoEnded();
    videoAdSource = SourceOf(info, "RewardAds_OnAdsClosed");
    RewardAds_OnAdsClosed();
    LoadRewarded();
  });
}

void IronSourceAdsNetworkAdapter::LoadRewarded() {
  // A load for another reason, such as a closed video, makes a waiting retry needless; left
  // running, it would load a second time.
  rewardedRetry_.Stop();
  if (RewardAds_Request()) rewarded_->Load();
}

// After 2 seconds, 4, 8, and so on up to 64.
void IronSourceAdsNetworkAdapter::RetryRewarded() {
  constexpr int kMostDoublings = 6;
  // The first failure after an ad makes the count 1 and the wait 1 << 1 = 2 seconds, the sixth
  // makes them 6 and 64; from then on both stay.
  rewardedRetryAttempt_ = std::min(rewardedRetryAttempt_ + 1, kMostDoublings);
  rewardedRetry_ = CallLater(1 << rewardedRetryAttempt_, [this] { LoadRewarded(); }, {.owner = this});
}

bool IronSourceAdsNetworkAdapter::RewardAds_Show(const std::string& placementId) {
  if (!AdsNetworkBase::RewardAds_Show(placementId)) return false;
  RewardAds_OnBeforeShow();
  rewarded_->Show(placementId);
  // Unlike the watch of an interstitial, this one also loads the next video, since without a word
  // from the service no handler does.
  const auto giveUp = [this] {
    RewardAds_OnShowFail(AdsError());
    LoadRewarded();
  };
  rewardedWatch_ = CallLater(kPatience, giveUp, {.owner = this});
  return true;
}

// ---- Banners

void IronSourceAdsNetworkAdapter::ListenToBanners() {
  banner_ = &adMediation()->Banner();
  banner_->loaded.Add(this, [this] {
    bannerHasCached = true;
    BannerAd_Loaded();
  });
  banner_->loadFailed.Add(this, [this](const std::optional<AdError>& error) {
    bannerHasCached = false;
    bannerFailedAt_ = Now();
    BannerAd_Load_Failed(ErrorOf(error));
  });
  banner_->clicked.Add(this, [this] { BannerAd_Clicked(); });
}

bool IronSourceAdsNetworkAdapter::BannerAd_Request(bool showImmediately) {
  constexpr double kPause = 5;  // seconds after a load that failed
  if (NetworkReachability() == Reachability::None) return false;
  // A load that failed at 100 keeps further requests away until 105.
  if (bannerFailedAt_ && !HasCome(*bannerFailedAt_ + kPause, Now())) return false;
  // Forgotten before the base class is asked, so its refusal does not cost another pause.
  bannerFailedAt_.reset();
  if (!AdsNetworkBase::BannerAd_Request(showImmediately)) return false;
  banner_->Load();
  return true;
}

bool IronSourceAdsNetworkAdapter::BannerAd_Show() {
  if (!AdsNetworkBase::BannerAd_Show()) return false;
  banner_->Display();
  return true;
}

bool IronSourceAdsNetworkAdapter::BannerAd_Hide() {
  // bannerHasCached is left as it is, so a hidden banner still counts as loaded.
  if (!AdsNetworkBase::BannerAd_Hide()) return false;
  banner_->Hide();
  return true;
}

}  // namespace Norq::AdConfig::IS
