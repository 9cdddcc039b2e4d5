#pragma once

#include "ads/mediation/ads_network_base.h"

namespace orv {

// A network that only plays at being one: it answers after some time, and sometimes fails. For trying what
// stands on the networks; no build has it.
class AdsV2_Mockup : public AdsNetworkBase {
 public:
  std::string adsNetworkId;
  Ref<SceneObject> mockupUI;  // while its ad is shown
  float cacheSuccessProbability = 0.5f, showSuccessProbability = 0.5f, clickProbability = 0.5f;
  // In seconds.
  float minResponseTime = 0.01f, maxResponseTime = 5;
  float minCloseTime = 0.01f, maxCloseTime = 5;

  std::string id() const override { return adsNetworkId; }
  void DoInit() override;
  bool Inter_HasCached() const override { return hasAd_; }
  bool Inter_Request() override;
  bool Inter_Show() override;
  void Inter_OnShowSucess() override;
  void Inter_OnAdsClosed() override;

 private:
  void After(float seconds, std::function<void()> action);
  void SetShown(bool isShown);

  bool hasAd_ = false;
};

// Has a name, and never an ad.
class AdsV2_IronSrc : public AdsNetworkBase {
 public:
  static constexpr const char* ID = "IronSource";
  std::string id() const override { return ID; }
};

}  // namespace orv
