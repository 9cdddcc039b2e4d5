#pragma once

#include "ads/mediation/ads_network_base.h"
#include "engine/time/scheduler.h"
#include "services/ad_mediation.h"

namespace Norq::AdConfig::IS {

// The ads of the mediation service, as a network of the game's own.
class IronSourceAdsNetworkAdapter : public orv::AdsNetworkBase {
 public:
  static constexpr const char* ID = "IronSource";
  static constexpr double kPatience = 7;  // seconds without a word, then a show has failed

  std::string id() const override { return ID; }
  void OnCreated() override;
  void DoInit() override;
  void OnSDKInitCompleted() override;
  void OnPaused(bool paused) override;

  bool Inter_HasCached() const override { return inter_ && inter_->IsReady(); }
  bool Inter_Request() override;
  bool Inter_Show() override;

  bool RewardAds_IsSupported() const override { return true; }
  bool RewardAds_HasCached() const override { return rewarded_ && rewarded_->IsAvailable(); }
  bool RewardAds_Show(const std::string& placementId) override;

  bool BannerAd_IsSupported() const override { return enableBanner; }
  bool BannerAd_HasCached() const override { return bannerHasCached; }
  bool BannerAd_Request(bool showImmediately) override;
  bool BannerAd_Show() override;
  bool BannerAd_Hide() override;

  bool enableBanner = false, bannerHasCached = false;

 private:
  void ListenToInterstitials();
  void ListenToRewarded();
  void ListenToBanners();
  void LoadRewarded();
  void RetryRewarded();
  Routine MapUserId();
  // The name of who serves the ad; with a label the crash reports learn of it, too.
  static const std::string& SourceOf(const AdInfo& info, const char* label = nullptr);

  InterstitialAd* inter_ = nullptr;
  RewardedAd* rewarded_ = nullptr;
  BannerAd* banner_ = nullptr;
  DelayedCall interWatch_, rewardedWatch_;  // for the first word on a show
  DelayedCall rewardedRetry_;
  int rewardedRetryAttempt_ = 0;          // loads that failed in a row
  std::optional<double> bannerFailedAt_;  // real time of the last load, if it failed
  std::string pseudoID_;
};

}  // namespace Norq::AdConfig::IS
