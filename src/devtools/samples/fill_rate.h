#pragma once

#include "ads/ads_v2.h"
#include "engine/data/ordered_map.h"
#include "engine/ui/graphic.h"

// Shows how many of the ads that were asked for came, and from which network.
class AdsV2_FillRate : public Component {
 public:
  Ref<Label> fillRateUI;

  void OnEnabled() override;
  void OnDisabled() override { orv::AdsV2::eventHook().Remove(this, &AdsV2_FillRate::OnEvent); }

 private:
  void OnEvent(orv::AdsEvent event);
  void UpdateText();

  int showCount = 0, successCount = 0;
  OrderedMap<std::string, int> successMap;  // by network
};
