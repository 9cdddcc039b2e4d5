#pragma once

#include "ads/policy/reward_request.h"
#include "game.h"

// Videos of an earlier ad service. It shows none any more: AdHelper does.
class LegacyVideoAdsManager : public Component {
 public:
  TypeReward typeReward = TypeReward::Ruby;

  void Init();
  void ShowVideoAds() {}
};
