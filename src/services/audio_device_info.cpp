/*
 * Puts an audio device into words.
 */
#include "services/audio_device_info.h"

std::string_view ToEventString(AudioDeviceType type) {
  // The enum's value is the index here, so both must keep the same order.
  constexpr std::string_view kNames[] = {"unknown", "internal", "wire", "wireless", "bluetooth"};
  return kNames[int(type)];
}

std::string AudioDeviceInfo::ToString() const {
  if (deviceRawType.empty() || deviceName.empty()) return "AudioDeviceInfo";
  return "type: " + std::string(ToEventString(deviceType)) + " rawType:" + deviceRawType +
         " name:" + deviceName;
}
