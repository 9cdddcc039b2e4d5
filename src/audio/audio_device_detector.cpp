/*
 * Knows which audio device is in use and tells analytics and listeners when one comes or goes. The
 * system reports a change by calling a method of the scene object by name; the text it passes is
 * parsed, the current device is asked for again, and the event goes out. The answer is cached
 * between changes. A single detector serves the run and is made on first demand.
 */
#include "audio/audio_device_detector.h"

#include "analytics/analytics_context.h"
#include "analytics/analytics_helper.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/scheduler.h"
#include "services/device.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(AudioDeviceDetector) {
  // The system calls by these texts, so they must stay as they are even if the methods are
  // renamed.
  method("OnAudioDeviceAddedAndroid", &AudioDeviceDetector::OnAudioDeviceAddedAndroid);
  method("OnAudioDeviceRemovedAndroid", &AudioDeviceDetector::OnAudioDeviceRemovedAndroid);
}

namespace {

constexpr double kSettleSeconds = 1;  // after a change the system may name the old device for a while

Ref<AudioDeviceDetector>& instance() {
  struct Holder {
    Ref<AudioDeviceDetector> instance;
  };
  return PerRun<Holder>().instance;
}

[[maybe_unused]] const bool detectorAnswers = AddStartStep(StartStage::TypesDescribed, [] {
  // Asks for the detector at each call instead of keeping a pointer, which could outlast it. While
  // the game isn't playing the answer is empty.
  analyticsContext().soundDevice = []() -> std::optional<AudioDeviceInfo> {
    AudioDeviceDetector* const detector = AudioDeviceDetector::Instance();
    return detector ? detector->GetInfo() : std::nullopt;
  };
});

}  // namespace

void AudioDeviceAndroid::RegisterEvents() {
  LogInfo("[AudioDeviceInfo] Register events");
  soundDevices().registerEvents();
}

std::optional<AudioDeviceInfo> AudioDeviceAndroid::GetInfo() {
  const std::string device = soundDevices().getAudioInfo();
  LogInfo("[AudioDeviceInfo] Current device: " + device);
  return ParseStringInfo(device);
}

std::optional<AudioDeviceInfo> AudioDeviceAndroid::ParseStringInfo(std::string_view device) {
  // Empty text just means no answer, so it isn't logged as an error.
  if (device.empty()) return {};
  const std::vector<std::string> parts = Split(device, ';');
  // Expects "name;type". A name that itself holds a semicolon gives three parts and is refused.
  if (parts.size() != 2) {
    LogError("[AudioDeviceInfo] cant parse param: " + std::string(device));
    return {};
  }
  AudioDeviceInfo info;
  info.deviceName = AudioDeviceDetector::RemoveSurrogatePairs(parts[0], "?");
  info.deviceRawType = parts[1];
  info.deviceType = TypeOfAudioDevice(parts[1]);
  // The built-in output gets the model of the phone as its name. The leading :: is needed because
  // the parameter `device` hides the function.
  if (info.deviceType == AudioDeviceType::Internal) info.deviceName = ::device().model;
  return info;
}

AudioDeviceDetector::AudioDeviceDetector() : audioDevice_(std::make_unique<AudioDeviceAndroid>()) {}

AudioDeviceDetector* AudioDeviceDetector::Instance() {
  if (!IsPlaying()) return nullptr;
  // A detector that is already in the scene is taken over before a new one is made, so that there
  // aren't two.
  if (!instance()) instance() = FindOfType<AudioDeviceDetector>();
  if (!instance()) {
    SceneObject& object = SceneObject::Make("AudioDeviceInfo");
    KeepAcrossScenes(object);
    instance() = object.Add<AudioDeviceDetector>();
  }
  return instance().Get();
}

void AudioDeviceDetector::OnCreated() {
  object().SetName("AudioDeviceDetector");  // by which the system calls it
  RegisterAudioDeviceEvents();
}

void AudioDeviceDetector::OnDestroyed() {
  // Only the detector that is registered clears the entry; the end of another one must not remove
  // it.
  if (instance() == this) instance() = nullptr;
}

void AudioDeviceDetector::RegisterAudioDeviceEvents() {
  // The exchange marks it as registered while asking, so a repeated call doesn't register twice.
  if (!audioDevice_ || std::exchange(isRegistered_, true)) return;
  audioDevice_->RegisterEvents();
}

std::optional<AudioDeviceInfo> AudioDeviceDetector::GetInfo() {
  // Asks the system only while nothing is known; an empty answer isn't kept, so the next call asks
  // again.
  if (!currentDeviceInfo_ && audioDevice_) currentDeviceInfo_ = audioDevice_->GetInfo();
  return currentDeviceInfo_;
}

void AudioDeviceDetector::OnAudioDeviceAddedAndroid(const std::string& device) {
  LogInfo("[AudioDeviceInfo] On Audio device added native:" + device);
  OnChange(device, true);
}

void AudioDeviceDetector::OnAudioDeviceRemovedAndroid(const std::string& device) {
  LogInfo("[AudioDeviceInfo] On Audio device removed native:" + device);
  OnChange(device, false);
}

void AudioDeviceDetector::OnChange(const std::string& device, bool added) {
  if (!audioDevice_) return;
  if (const std::optional<AudioDeviceInfo> info = audioDevice_->ParseStringInfo(device)) {
    // Refreshed before the events go out, so a listener that calls GetInfo doesn't get the device
    // from before the change.
    currentDeviceInfo_ = audioDevice_->GetInfo();
    if (info->deviceType != AudioDeviceType::Internal) {
      AnalyticsHelper& events = AnalyticsHelper::Instance();
      // Tells of the device that came or went, taken from the message, which need not be the one
      // now in use.
      added ? events.LogAudioDeviceConnect(&*info) : events.LogAudioDeviceDisconnect(&*info);
      (added ? OnAudioDeviceAdded : OnAudioDeviceRemoved)(*info);
    }
  }
  // Stands outside the check above, so even a message that can't be parsed leads to a new look at
  // the current device.
  CallLater(kSettleSeconds, [this] { currentDeviceInfo_ = audioDevice_->GetInfo(); },
            {.owner = this, .id = "AudioDeviceDetector.Refresh"});
}

std::string AudioDeviceDetector::RemoveSurrogatePairs(std::string_view text, std::string_view replacement) {
  const std::u32string signs = ToUtf32(text);
  // Text with nothing to replace goes back as it came, without being converted twice.
  if (std::all_of(signs.begin(), signs.end(), [](char32_t sign) { return sign < 0x10000; }))
    return std::string(text);
  const std::u32string instead = ToUtf32(replacement);
  std::u32string result;
  for (char32_t sign : signs) {
    // Signs from 0x10000 on take two units in UTF-16. Each becomes one replacement: "A😀B" turns
    // into "A?B".
    if (sign < 0x10000) {
      result += sign;
    } else {
      result += instead;
    }
  }
  return ToUtf8(result);
}
