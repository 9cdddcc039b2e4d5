#pragma once

#include <string>

#include "services/sound_devices.h"

struct AudioDeviceInfo {
  AudioDeviceType deviceType = AudioDeviceType::Unknown;
  std::string deviceRawType;  // as the system names it: "TYPE_WIRED_HEADSET"
  std::string deviceName;

  std::string ToString() const;
};

// "bluetooth": for events and the developer panel.
std::string_view ToEventString(AudioDeviceType type);
