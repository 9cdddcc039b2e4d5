#pragma once

#include <string_view>

// Whether a headset is plugged in; asked anew each time.
struct DetectHeadset {
  static bool Detect();
};

// How long after it is sent a sound is heard, as the player has calibrated it. Headsets have a delay of their
// own; on a cable there is no more of it than without.
struct OutputDelay {
  bool isHeadset;
  std::string_view preference;  // where it is kept
  float usual;                  // before it is calibrated
  float seconds;
  static OutputDelay Of(bool headset);
};
// That of what plays now, for the play and for its calibration.
OutputDelay GetOutputDelay();
