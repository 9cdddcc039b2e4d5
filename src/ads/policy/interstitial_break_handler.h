#pragma once

#include "base/bus/singletons.h"
#include "config/ads/ad_policy_config.h"
#include "engine/time/routine.h"

// For who is in that experiment, a short break announces each ad that fills the screen.
class InterstitialBreakHandler : public MonoSingleton<InterstitialBreakHandler> {
 public:
  void ABInterstitialBreakInit();
  Routine ShowPopup();  // ends when it is time to ask for the ad
  void ClosePopup();    // wherever it lies

  const ISBreakConfig& optData() const { return optData_; }

 private:
  int option_ = -1;  // of the experiment
  ISBreakConfig optData_;
};
