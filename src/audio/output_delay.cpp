#include "audio/output_delay.h"

#include "audio/audio_device_detector.h"
#include "engine/files/preferences.h"

namespace {
constexpr std::string_view kHeadset = "HEADSET_SYNC", kNormal = "NORMAL_SYNC";
constexpr float HEADSET_SYNC_VAL = 0.5f, NORMAL_SYNC_VAL = 0.03f;
}  // namespace

bool DetectHeadset::Detect() {
  return soundDevices()._Detect();
}

OutputDelay GetOutputDelay() {
  AudioDeviceDetector* const detector = AudioDeviceDetector::Instance();
  const std::optional<AudioDeviceInfo> device = detector ? detector->GetInfo() : std::nullopt;
  const bool wired = device && device->deviceType == AudioDeviceType::Wire;
  if (DetectHeadset::Detect() && !wired)
    return {kHeadset, preferences().GetFloat(kHeadset, HEADSET_SYNC_VAL)};
  return {kNormal, preferences().GetFloat(kNormal, NORMAL_SYNC_VAL)};
}
