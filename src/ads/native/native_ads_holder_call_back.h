#pragma once

#include "game.h"
#include "services/native_ads.h"

// Beside the holder of an ad inside a screen: fetches one every 15 seconds, and reports it.
class NativeAdsHolderCallBack : public Component {
 public:
  static constexpr float TIME_FETCH_ADS = 15;  // seconds

  std::string placement;       // as the reports name the place
  Event<> OnNativeAdsShowing;  // an ad is there

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void Fetch();
  void OnLoaded();
  void OnRequested();
  void OnFailed();
  void OnSeen();
  void OnClicked();
  void OnPaid(int64_t micros, std::string currency);

  Ref<NativeAdsHolder> nativeAdsHolder_;
  float timeFetchAds_ = TIME_FETCH_ADS;  // until the next one
};
