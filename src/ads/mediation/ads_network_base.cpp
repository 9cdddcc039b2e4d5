/*
 * Keeps track of one network's loads and tells the listener what becomes of them. A request call
 * checks whether it may start, marks the load as on its way and answers true; the subclass then
 * asks the network and reports success or failure, which clears that mark. Init comes first, and
 * the request and show calls refuse until OnSDKInitCompleted has run. Full-screen ads also wait
 * for a while after a failed load; those for a reward and banners have no such wait here.
 */
#include "ads/mediation/ads_network_base.h"

#include "ads/ads_v2.h"
#include "base/logging/log_v2.h"

namespace orv {
namespace {

std::string Written(bool value) {
  return value ? "True" : "False";
}

}  // namespace

void AdsNetworkBase::Tell(AdsEventType type, const Any& data) {
  // Before Init has set a listener, events are dropped.
  if (listener_) listener_->HandleEvent(*this, type, data);
}

// "Inter_Show() error - AdNetwork <IronSource> not yet inited!"
bool AdsNetworkBase::Refuse(const char* call, const std::string& why) const {
  LogV2::LogWarning(std::string(call) + "() error - AdNetwork <" + id() + "> " + why);
  // The answer is fixed, so that a caller can log and refuse in one return.
  return false;
}

// ---- Its start

void AdsNetworkBase::Init(std::optional<AdsNetworkConfig> newConfig, IAdsListener& lsn) {
  fullAdSource = videoAdSource = bannerAdSource = "";
  if (isInited) return LogV2::LogWarning("AdsNetwork <" + id() + "> is already inited!");
  listener_ = &lsn;
  config = std::move(newConfig);
  // Without a configuration DoInit is never reached from here, and the calls below go on refusing.
  if (config) StartRoutine(InitLater());
}

Routine AdsNetworkBase::InitLater() {
  co_await RealSeconds(config->initDelay);
  // Taken after the delay, so a duration measured from it leaves the delay out.
  startTimeInit = Now();
  Tell(AdsEventType::INIT_START);
  DoInit();
}

void AdsNetworkBase::OnSDKInitCompleted() {
  LogInfo("xxx OnSDKInitCompleted");
  isInited = true;
}

// ---- Ads that fill the screen

float AdsNetworkBase::RetryDelay() const {
  // The values of a running test go before those of the configuration; with neither, the delay is
  // 0.
  const ABAdsConfig* tested = AdsV2::ABCheckAdsInterval();
  return tested ? tested->retryDelay : config ? config->retryDelay : 0;
}
float AdsNetworkBase::RequestInterval() const {
  const ABAdsConfig* tested = AdsV2::ABCheckAdsInterval();
  return tested ? tested->requestInterval : config ? config->requestInterval : 0;
}

bool AdsNetworkBase::Inter_isWait4Retry() const {
  return !HasCome(nextRequestTS, Now());
}

bool AdsNetworkBase::Inter_CanRequest() const {
  // Only this check keeps the interval between requests; Inter_Request doesn't look at it. With an
  // interval of 10 and a last request at 100, the next is due at 110. As lastRequestTS starts at
  // 0, the first one waits for the interval too.
  return isInited && !Inter_isRequestSucceed && !Inter_IsRequesting && !Inter_isWait4Retry() &&
         HasCome(lastRequestTS + RequestInterval(), Now());
}

bool AdsNetworkBase::Inter_Request() {
  if (!isInited) return Refuse("Inter_Request");
  if (Inter_isRequestSucceed || Inter_IsRequesting || Inter_isWait4Retry()) {
    LogV2::LogWarning("AdNetworkId=" + id() + " - Inter_Request failed: isRequestSuccess=" +
                      Written(Inter_isRequestSucceed) + ", isRequesting=" + Written(Inter_IsRequesting) +
                      ", isWait4Retry=" + Written(Inter_isWait4Retry()));
    return false;
  }
  lastRequestTS = Now();
  Inter_IsRequesting = true;
  return true;
}

bool AdsNetworkBase::Inter_CheckResetIfExpire() {
  // The mark is cleared only if the network no longer holds the ad, and its old value is the
  // answer: true once for an ad that was lost, false if none was loaded.
  return !Inter_HasCached() && std::exchange(Inter_isRequestSucceed, false);
}

bool AdsNetworkBase::Inter_Show() {
  if (!isInited) return Refuse("Inter_Show");
  if (Inter_CheckResetIfExpire()) Tell(AdsEventType::INTER_SHOW_EXPIRED);
  if (!Inter_HasCached()) return false;
  // Cleared as soon as the ad is to be shown, so the next one may be requested. Inter_OnAdsClosed
  // sets it again if the network already holds another.
  Inter_isRequestSucceed = false;
  return true;
}

void AdsNetworkBase::Inter_OnRequestSuccess() {
  Inter_IsRequesting = false;
  Inter_isRequestSucceed = true;
  // Told before the count is reset, so the listener can still read how many loads failed before
  // this one: 2 after two failures.
  Tell(AdsEventType::INTER_LOAD_SUCCESS);
  retryCount = 0;
}

void AdsNetworkBase::Inter_OnRequestFail(const Any& data) {
  Inter_IsRequesting = false;
  // Set before the event, so a listener that tries again at once is held back. With a delay of 5,
  // a failure at 100 blocks requests until 105.
  nextRequestTS = Now() + RetryDelay();
  Tell(AdsEventType::INTER_LOAD_FAILED, data);
  // Raised after the event, so the first failure in a row is told with a count of 0.
  ++retryCount;
}

void AdsNetworkBase::Inter_OnAdsClosed() {
  Inter_isRequestSucceed = Inter_HasCached();
  Tell(AdsEventType::INTER_CLOSE);
}

// ---- Ads for a reward

bool AdsNetworkBase::RewardAds_Request() {
  if (!isInited) return Refuse("RewardAds_Request");
  // Unlike Inter_Request, this drops the mark of a loaded ad and starts over; RewardAds_CanRequest
  // tells beforehand whether one is loaded or on its way.
  RewardAds_isRequestSucceed = false;
  RewardAds_IsRequesting = true;
  lastRequestRewardTS = Now();
  return true;
}

bool AdsNetworkBase::RewardAds_Show(const std::string& /*placementId*/) {
  if (!isInited) return Refuse("RewardAds_Show");
  if (!RewardAds_IsSupported()) return Refuse("RewardAds_Show", "not supported Video Rewards");
  RewardAds_isRequestSucceed = false;
  return true;
}

void AdsNetworkBase::RewardAds_OnRequestSuccess() {
  RewardAds_isRequestSucceed = true;
  RewardAds_IsRequesting = false;
  Tell(AdsEventType::REWARD_ADS_LOAD_SUCCESS);
}

void AdsNetworkBase::RewardAds_OnRequestFail(const Any& data) {
  RewardAds_IsRequesting = false;
  Tell(AdsEventType::REWARD_ADS_LOAD_FAILED, data);
}

// ---- Banners

bool AdsNetworkBase::BannerAd_Request(bool showImmediately) {
  if (!isInited) return Refuse("BannerAd_Request");
  if (!BannerAd_IsSupported()) return Refuse("BannerAd_Request", "not supported Banner Ad");
  if (BannerAd_IsRequesting) return Refuse("BannerAd_Request", "is requesting Banner Ad");
  // Told before the marks change, so the listener still sees the state from before the request.
  Tell(AdsEventType::BANNERADS_REQUEST);
  BannerAd_IsRequestSucceed = false;
  BannerAd_IsRequesting = true;
  lastRequestBannerTS = Now();
  showImmediatelyLoaded = showImmediately;
  return true;
}

bool AdsNetworkBase::BannerAd_Show() {
  if (!isInited) return Refuse("BannerAd_Show");
  if (!BannerAd_IsSupported()) return Refuse("BannerAd_Show", "not supported Banner Ad");
  if (!BannerAd_IsRequestSucceed) {
    return Refuse("BannerAd_Show", "BannerAd_IsRequestSucceed: " + Written(BannerAd_IsRequestSucceed) +
                                       " BannerAd_IsRequesting: " + Written(BannerAd_IsRequesting));
  }
  // The loaded mark stays, so a banner can be hidden and shown again without a new request.
  Tell(AdsEventType::BANNERADS_SHOW);
  return true;
}

bool AdsNetworkBase::BannerAd_Hide() {
  if (!isInited) return Refuse("BannerAd_Hide");
  if (!BannerAd_IsSupported()) return Refuse("BannerAd_Hide", "not supported Banner Ad");
  Tell(AdsEventType::BANNERADS_HIDE);
  return true;
}

void AdsNetworkBase::BannerAd_Load_Failed(const Any& data) {
  BannerAd_IsRequesting = false;
  Tell(AdsEventType::BANNERADS_REQUEST_FAILED, data);
}

void AdsNetworkBase::BannerAd_Loaded() {
  BannerAd_IsRequestSucceed = true;
  // The wish to show at once is cleared here, so a subclass that acts on it has to read it before
  // calling this.
  BannerAd_IsRequesting = showImmediatelyLoaded = false;
  Tell(AdsEventType::BANNERADS_REQUEST_SUCCESS);
}

}  // namespace orv
