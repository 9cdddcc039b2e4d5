#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "ads/mediation/ads_network_base.h"
#include "base/bus/singletons.h"
#include "config/ads/ad_policy_config.h"

namespace orv {

// What the ads are in force with. Queues name networks, the best first; times are in seconds.
struct AdsV2Config {
  int maxCache = 3, minCache = 1;
  float checkAdsInterval = 1;
  int doubleAdsRate = 0;                // percent of shows that are followed by a second one
  bool ignoreRequestValidator = false;  // ads are fetched on every screen
  float scheduleCheckExpire = 1;
  std::vector<std::string> interQueue, rewardQueue, bannerQueue;
  std::vector<AdsNetworkConfig> adNetworkConfigs;

  std::optional<AdsNetworkConfig> GetConfig(std::string_view id) const;  // the first of that id
  int targetNAdsCache() const;                                           // so many are kept loaded
};

// Keeps ads loaded and shows them, whichever network has one. What happens to them is told on one stream.
class AdsV2 : public MonoSingleton<AdsV2>, public IAdsListener {
 public:
  static constexpr int MAX_RETRY_COUNT = 5;
  using Validator = std::function<bool()>;

  static Ref<AdsV2> Api() { return Instance(); }
  // All that happens to ads, inside the call that makes it happen.
  static Event<AdsEvent>& eventHook() { return PerRun<Hook>().event; }

  // ---- The start

  void InitAdsNetworks(AdsV2Config config);
  void RefreshAdsNetworks(const AdsV2Config& config);  // takes new queues, and networks that are new in them
  bool isInited() const { return isInited_; }
  Validator canRequestValidater;  // whether ads may be fetched now
  bool allowCacheAds = true;
  const AdsV2Config& GetAdsV2Config() const { return config_; }
  AdsNetworkBase* GetAdsNetwork(const std::string& id) const;
  std::vector<std::string> GetActiveAdsNetworks() const;

  // ---- Ads that fill the screen

  int nAdsCached() const;
  // Whether a second one comes right after the first. When there is none now, one that is loaded later is
  // shown as long as the validator says so.
  bool Inter_Show(Validator retryShowValidator);
  void TriggerHookInterShowNotReady();

  // ---- The others

  bool RewardAds_HasCached() const;
  bool RewardAds_Show(const std::string& placementId);
  bool Banner_Request();
  bool Banner_Show();
  void Banner_Hide();
  bool showingAds = false, isShowingBanner = false;

  void HandleEvent(AdsNetworkBase& target, AdsEventType evt, const Any& data) override;

  // How often networks are asked, for who is in that experiment; none for everybody else.
  static const ABAdsConfig* ABCheckAdsInterval();

 private:
  struct Hook {
    Event<AdsEvent> event;
  };
  void AddNetworks(const AdsV2Config& config, bool withProvider);
  bool HasRewardAd(const std::string& id) const;
  Routine UpdateRoutine();
  void CheckExpired();
  void RequestOne();
  bool ShowNow();
  void RetryShow();
  void TriggerHook(AdsEventType type, const std::string& network = {}, AdsEvent event = {});
  void TriggerNotReady(AdsEventType type, const std::vector<std::string>& queue);
  bool IsSecondDrawn() const;

  AdsV2Config config_;
  bool isInited_ = false;
  std::unordered_map<std::string, Ref<AdsNetworkBase>> adsNetworkMap_;
  Validator canRetryShowAds_;
  int interRetryCount_ = 0;
  int nAdsRequest_ = 0;           // on their way
  std::string cachePlacementId_;  // of the last rewarded ad that was asked for
};

}  // namespace orv
