#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "ads/ads_v2.h"

// Starts the ads, and knows which kinds may be shown where.
class AdsHelperV2 : public MonoSingleton<AdsHelperV2> {
 public:
  // By the remote configuration, the player's country and experiments. The second time it takes what is new.
  void Init();
  void InitWithoutChecking();  // by the configuration that is known already
  const orv::OrvAdsV2Config& GetAdsConfig(bool refresh);

  static bool HasAds();         // a child's game has none
  static bool CanRequestAds();  // not during a play
  static bool CanShowNativeAds();

  // ---- Ads as the game opens, and as the player comes back to it

  static bool IsActiveAdOpenApp();  // they are switched on, and this player has reached them
  bool CanShowAppOpenAds() const;   // now, on the way back
  void ShowAppOpenAds();            // at the start, once there is one; nothing waits for it
  static bool IsCanShowWhenLaunch();

  // ---- The banner. Screens leave it to its layout, which alone asks with `force`.

  Event<bool> OnEnableBannerChanged;
  bool EnableBanner() const { return enableBanner_; }  // in this run
  static bool IsActiveBannerAds();
  static void ShowBanner(std::string_view from, std::string_view locationBanner, bool force);
  static void HideBanner(bool force);
  static bool CheckShowBanner(const std::string& currentLocation);
  struct BannerLocations {
    std::set<std::string> allowed;  // if any
    std::set<std::string> blocked;
  };
  static BannerLocations& bannerLocations() { return PerRun<BannerLocations>(); }

 private:
  void StartAds(bool refresh);
  Routine C_ShowAppOpenAds();

  orv::OrvAdsV2Config adsConfig_;
  bool isConfigKnown_ = false, enableBanner_ = false;
};
