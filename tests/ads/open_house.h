#pragma once

#include "ads/ads_helper_v2.h"
#include "ads/house/house_plan.h"
#include "ads/mediation/ad_provider.h"
#include "navigation/service_holder.h"

// The services hold the ads' provider, as in the game.
inline void OpenHouse() {
  SceneObject& services = SceneObject::Make("Services");
  services.SetActive(false);
  SceneObject::Make("AdManager", &services).Add<Norq::AdConfig::AdManager>();
  services.Add<Orvane::Singleton>();
  services.SetActive(true);
  KeepAcrossScenes(services);
}
