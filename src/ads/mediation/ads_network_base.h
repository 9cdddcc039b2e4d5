#pragma once

#include "ads/mediation/ads_event.h"
#include "config/ads/mediation_config.h"
#include "engine/time/clock.h"
#include "game.h"

namespace orv {

class AdsNetworkBase;

// Who hears what becomes of a network's ads: AdsV2.
struct IAdsListener {
  virtual ~IAdsListener() = default;
  // The data is an AdsError, or nothing of interest.
  virtual void HandleEvent(AdsNetworkBase& target, AdsEventType evt, const Any& data) = 0;
};

// One network that serves ads. Keeps the books: what is loaded, what is on its way, when to try again. A
// subclass talks to the network whenever its base answers true, and reports by the calls named On. Times are
// real ones since the start.
class AdsNetworkBase : public Component {
 public:
  virtual std::string id() const = 0;  // in the configuration and its queues

  void Init(std::optional<AdsNetworkConfig> newConfig, IAdsListener& lsn);
  virtual void DoInit() {}
  virtual void OnSDKInitCompleted();
  virtual void Init_End() { Tell(AdsEventType::INIT_END); }

  // ---- Ads that fill the screen

  virtual bool Inter_HasCached() const { return false; }
  virtual bool Inter_CanRequest() const;
  virtual bool Inter_Request();
  virtual bool Inter_Show();
  bool Inter_isWait4Retry() const;
  bool Inter_CheckResetIfExpire();  // whether the loaded ad is no longer good
  virtual void Inter_OnRequestSuccess();
  virtual void Inter_OnRequestFail(const Any& data);
  virtual void Inter_OnBeforeShow() { Tell(AdsEventType::INTER_BEFORE_SHOW); }
  virtual void Inter_OnShowSucess() { Tell(AdsEventType::INTER_SHOW_SUCCESS); }
  virtual void Inter_OnShowFail(const Any& data) { Tell(AdsEventType::INTER_SHOW_FAILED, data); }
  virtual void Inter_OnAdsOpen() { Tell(AdsEventType::INTER_OPEN); }
  virtual void Inter_OnAdsClick() { Tell(AdsEventType::INTER_CLICK); }
  virtual void Inter_OnAdsClosed();
  virtual void Inter_OnReceiveReward() { Tell(AdsEventType::INTER_REWARD_RECEIVED); }

  // ---- Ads for a reward

  virtual bool RewardAds_IsSupported() const { return false; }
  virtual bool RewardAds_HasCached() const { return false; }
  bool RewardAds_CanRequest() const {
    return isInited && !RewardAds_isRequestSucceed && !RewardAds_IsRequesting;
  }
  virtual bool RewardAds_Request();
  virtual bool RewardAds_Show(const std::string& placementId);
  virtual void RewardAds_OnRequestSuccess();
  virtual void RewardAds_OnRequestFail(const Any& data);
  virtual void RewardAds_OnBeforeShow() { Tell(AdsEventType::REWARD_ADS_BEFORE_SHOW); }
  virtual void RewardAds_OnShowSuccess() { Tell(AdsEventType::REWARD_ADS_SHOW_SUCCESS); }
  virtual void RewardAds_OnShowFail(const Any& data) { Tell(AdsEventType::REWARD_ADS_SHOW_FAILED, data); }
  virtual void RewardAds_OnAdsOpen() { Tell(AdsEventType::REWARD_ADS_OPEN); }
  virtual void RewardAds_OnAdsClick(const Any& data = {}) { Tell(AdsEventType::REWARD_ADS_CLICK, data); }
  virtual void RewardAds_OnReceiveReward(const Any& data = {}) {
    Tell(AdsEventType::REWARD_ADS_REWARD_RECEIVED, data);
  }
  // Of a video that the network fetches by itself.
  virtual void RewardAds_RequestSuccess(const Any& data) {
    Tell(AdsEventType::REWARD_ADS_LOAD_SUCCESS, data);
  }
  virtual void RewardAds_RequestFailed(const Any& data) { Tell(AdsEventType::REWARD_ADS_LOAD_FAILED, data); }
  virtual void RewardAds_OnVideoEnded() { Tell(AdsEventType::REWARD_ADS_VIDEO_END); }
  virtual void RewardAds_OnAdsClosed() { Tell(AdsEventType::REWARD_ADS_CLOSE); }

  // ---- Banners

  virtual bool BannerAd_IsSupported() const { return false; }
  virtual bool BannerAd_HasCached() const { return false; }
  bool BannerAd_CanRequest() const {
    return isInited && !BannerAd_IsRequestSucceed && !BannerAd_IsRequesting;
  }
  virtual bool BannerAd_Request(bool showImmediately);
  virtual bool BannerAd_Show();
  virtual bool BannerAd_Hide();
  virtual void BannerAd_Clicked() { Tell(AdsEventType::BANNERADS_CLICK); }
  virtual void BannerAd_Load_Failed(const Any& data);
  virtual void BannerAd_Loaded();

  // ---- The books

  double startTimeInit = 0, lastRequestTS = 0, lastRequestRewardTS = 0, lastRequestBannerTS = 0;
  double nextRequestTS = 0;                                 // not before, after a load that failed
  int retryCount = 0;                                       // loads that failed in a row
  std::string videoAdSource, fullAdSource, bannerAdSource;  // who serves the present ad
  std::optional<AdsNetworkConfig> config;
  bool isInited = false;
  bool Inter_isRequestSucceed = false, Inter_IsRequesting = false;  // loaded, or on its way
  bool RewardAds_isRequestSucceed = false, RewardAds_IsRequesting = false;
  bool BannerAd_IsRequestSucceed = false, BannerAd_IsRequesting = false;
  bool showImmediatelyLoaded = false;

 protected:
  static double Now() { return Time().RealTime(); }
  void Tell(AdsEventType type, const Any& data = {});

 private:
  Routine InitLater();
  bool Refuse(const char* call, const std::string& why = "not yet inited!") const;
  float RetryDelay() const;
  float RequestInterval() const;

  IAdsListener* listener_ = nullptr;
};

}  // namespace orv
