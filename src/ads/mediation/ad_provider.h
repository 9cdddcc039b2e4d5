#pragma once

#include "ads/mediation/ads_network_base.h"

class IAppOpenAd;

// Which service shows the ads of this build.

namespace Norq::AdConfig {

struct IAdProvider {
  virtual ~IAdProvider() = default;
  virtual IAppOpenAd* AppOpenAd() { return nullptr; }
  virtual orv::AdsNetworkBase* AdsNetwork() { return nullptr; }
  virtual float GetBannerHeight() const { return 0; }  // in pixels; 0 and less: it doesn't say
};

struct NoOpAdProvider : IAdProvider {};

// One of the services that outlast every scene. The build's settings name the template that it loads.
class AdManager : public Component {
 public:
  void LoadAdProvider(const std::string& prefabName);
  IAdProvider& AdProvider() { return loaded_ ? *loaded_ : none_; }

 private:
  NoOpAdProvider none_;
  IAdProvider* loaded_ = nullptr;  // on an object that lasts as long
};

// That of this run.
IAdProvider& AdProvider();

}  // namespace Norq::AdConfig

namespace Norq::AdConfig::IS {

// Beside the network that it provides.
class IronSourceAdProvider : public Component, public IAdProvider {
 public:
  orv::AdsNetworkBase* AdsNetwork() override { return object().Get<orv::AdsNetworkBase>(); }
  float GetBannerHeight() const override { return -1; }
};

}  // namespace Norq::AdConfig::IS
