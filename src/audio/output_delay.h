#pragma once

#include <string_view>

// Whether a headset is plugged in; asked anew each time.
struct DetectHeadset {
  static bool Detect();
};

// How long after it is sent a sound is heard, as the player has calibrated it.
struct OutputDelay {
  std::string_view preference;  // where it is kept
  float seconds;
};
// That of what plays now, for the play and for its calibration. Headsets have one of their own; on a cable
// there is no more delay than without.
OutputDelay GetOutputDelay();
