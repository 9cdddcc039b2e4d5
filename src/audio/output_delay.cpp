/*
 * Works out the delay for the present output: detection chooses the headset or the normal set, and
 * a stored calibration goes before the usual value of that set.
 */
#include "audio/output_delay.h"

#include "audio/audio_device_detector.h"
#include "base/game_const.h"
#include "engine/files/preferences.h"

bool DetectHeadset::Detect() {
  return soundDevices()._Detect();
}

OutputDelay OutputDelay::Of(bool headset) {
  OutputDelay delay{headset, GameConst::NORMAL_SYNC, GameConst::NORMAL_SYNC_VAL};
  if (headset) delay = {headset, GameConst::HEADSET_SYNC, GameConst::Now().HEADSET_SYNC_VAL};
  delay.seconds = preferences().GetFloat(delay.preference, delay.usual);
  return delay;
}

OutputDelay GetOutputDelay() {
  AudioDeviceDetector* const detector = AudioDeviceDetector::Instance();
  const std::optional<AudioDeviceInfo> device = detector ? detector->GetInfo() : std::nullopt;
  // Without device information nothing counts as wired, so a detected headset gets the headset
  // delay.
  const bool wired = device && device->deviceType == AudioDeviceType::Wire;
  return OutputDelay::Of(DetectHeadset::Detect() && !wired);
}
