/*
 * Keeps the sound outputs as texts of name and type, and tells a scene object when one comes or
 * goes. SDL's event watch only raises a flag; the input step of the next frame lists the devices
 * anew and hands them to SetSystemDevices, which passes the difference through Add and Remove to
 * Tell. Which device plays now is asked of SDL first, and of the kept list where SDL has no
 * answer.
 */
#include "services/sound_devices.h"

#include <SDL.h>

#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/settings.h"
#include "engine/object/object.h"
#include "engine/sound/mixer.h"
#include "engine/sound/output.h"

using namespace engine;

namespace {

constexpr std::string_view kSpeaker = "TYPE_BUILTIN_SPEAKER";

// This computer names its devices freely; the first word that is found tells the type.
std::string DescribeDevice(std::string name) {
  // The order decides where several words fit: "USB Headset" becomes "USB
  // Headset;TYPE_WIRED_HEADSET", because "headset" stands before "usb". Words must be in lower
  // case, since the name is lowered before the search.
  constexpr std::pair<std::string_view, std::string_view> kWords[] = {
      {"bluetooth", "TYPE_BLUETOOTH_A2DP"},
      {"a2dp", "TYPE_BLUETOOTH_A2DP"},
      {"buds", "TYPE_BLUETOOTH_A2DP"},
      {"headset", "TYPE_WIRED_HEADSET"},
      {"headphone", "TYPE_WIRED_HEADPHONES"},
      {"hdmi", "TYPE_HDMI"},
      {"usb", "TYPE_USB_DEVICE"},
  };
  // ";" separates name and type, so a name must not bring one of its own.
  std::erase(name, ';');
  const std::string lower = ToLower(name);
  for (const auto& [word, type] : kWords) {
    if (lower.find(word) != lower.npos) return name + ";" + std::string(type);
  }
  return name + ";" + std::string(kSpeaker);
}

// The system's news can come on any thread; they are looked into with the next frame.
std::atomic<bool> systemChanged = false;
int OnSystemEvent(void*, SDL_Event* event) {
  if (event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED) systemChanged = true;
  return 0;
}

std::vector<std::string> SystemDevices() {
  std::vector<std::string> names;
  for (int i = 0; i < SDL_GetNumAudioDevices(0); ++i) {
    // SDL answers null for an index that is no longer valid, as when a device goes during the
    // loop.
    if (const char* name = SDL_GetAudioDeviceName(i, 0)) names.emplace_back(name);
  }
  return names;
}

bool HasSystemDevices() {
  return App::Current() && !App::Current()->options().headless;
}

const bool soundDevicesRegistered = AddFrameStep(FrameStep::Input, [] {
  // The flag is lowered before the devices are listed, so a change that comes during the listing
  // raises it again for the next frame.
  if (systemChanged.exchange(false)) soundDevices().SetSystemDevices(SystemDevices());
});

}  // namespace

AudioDeviceType TypeOfAudioDevice(std::string_view rawType) {
  using enum AudioDeviceType;
  static const std::unordered_map<std::string_view, AudioDeviceType> kTypes = {
      {"TYPE_BUILTIN_EARPIECE", Internal},
      {"TYPE_BUILTIN_SPEAKER", Internal},
      {"TYPE_BUILTIN_SPEAKER_SAFE", Internal},
      {"TYPE_BUILTIN_MIC", Internal},
      {"TYPE_WIRED_HEADSET", Wire},
      {"TYPE_WIRED_HEADPHONES", Wire},
      {"TYPE_LINE_ANALOG", Wire},
      {"TYPE_LINE_DIGITAL", Wire},
      {"TYPE_AUX_LINE", Wire},
      {"TYPE_HDMI", Wire},
      {"TYPE_HDMI_ARC", Wire},
      {"TYPE_HDMI_EARC", Wire},
      {"TYPE_USB_DEVICE", Wire},
      {"TYPE_USB_ACCESSORY", Wire},
      {"TYPE_USB_HEADSET", Wire},
      {"TYPE_DOCK", Wire},
      {"TYPE_TELEPHONY", Wire},
      {"TYPE_FM", Wireless},
      {"TYPE_FM_TUNER", Wireless},
      {"TYPE_IP", Wireless},
      {"TYPE_BLUETOOTH_A2DP", Bluetooth},
      {"TYPE_BLUETOOTH_SCO", Bluetooth},
      {"TYPE_BLE_HEADSET", Bluetooth},
      {"TYPE_BLE_SPEAKER", Bluetooth},
      {"TYPE_BLE_BROADCAST", Bluetooth},
  };
  // A type that is not in the table, or an empty one, is Unknown.
  const auto found = kTypes.find(rawType);
  return found == kTypes.end() ? Unknown : found->second;
}

SoundDevices& soundDevices() {
  return PerRun<SoundDevices>();
}

void SoundDevices::registerEvents() {
  if (registered_) return;
  if (HasSystemDevices()) {
    SetSystemDevices(SystemDevices());
    // SDL would keep the same watch twice; removing it first leaves one, also when an earlier
    // SoundDevices had added it.
    SDL_DelEventWatch(OnSystemEvent, nullptr);
    SDL_AddEventWatch(OnSystemEvent, nullptr);
  }
  // Set last, so that the devices which are there from the start enter the list without a call to
  // the listener.
  registered_ = true;
}

void SoundDevices::SetSystemDevices(const std::vector<std::string>& names) {
  std::vector<std::string> now;
  std::transform(names.begin(), names.end(), std::back_inserter(now), DescribeDevice);
  // Only what the computer had before is compared, so devices from a direct Add stay. With A and B
  // before and B and C now, A is removed and C added.
  const std::vector<std::string> before = std::exchange(system_, now);
  for (const std::string& device : before) {
    if (std::find(now.begin(), now.end(), device) == now.end()) Remove(device);
  }
  for (const std::string& device : now) {
    if (std::find(before.begin(), before.end(), device) == before.end()) Add(device);
  }
}

std::string SoundDevices::getAudioInfo() {
  if (HasSystemDevices()) {
    char* name = nullptr;
    SDL_AudioSpec spec{};
    if (SDL_GetDefaultAudioInfo(&name, &spec, 0) == 0 && name) {
      const std::string device = DescribeDevice(name);
      // SDL allocated the name and leaves it to the caller to free, so the text is made first.
      SDL_free(name);
      return device;
    }
  }
  return devices_.empty() ? "Speaker;" + std::string(kSpeaker) : devices_.back();
}

bool SoundDevices::_Detect() {
  // An answer from SetHeadset wins, also a false one; then comes the setting, and the device is
  // looked at last.
  if (headset_) return *headset_;
  if (Setting("headset") == "1") return true;
  const std::string device = getAudioInfo();
  // Without a ";" find gives npos, and adding 1 wraps it to 0, so the whole text is taken as the
  // type.
  const AudioDeviceType type = TypeOfAudioDevice(std::string_view(device).substr(device.find(';') + 1));
  return type == AudioDeviceType::Wireless || type == AudioDeviceType::Bluetooth;
}

std::string SoundDevices::getProperty(std::string_view name) {
  // A value from SetProperty goes before the mixer's own.
  if (const auto found = properties_.find(name); found != properties_.end()) return found->second;
  if (name == "android.media.property.OUTPUT_SAMPLE_RATE") return std::to_string(mixer().rate());
  if (name == "android.media.property.OUTPUT_FRAMES_PER_BUFFER")
    return std::to_string(mixer().bufferFrames());
  return {};
}

void SoundDevices::Add(const std::string& device) {
  devices_.push_back(device);
  Tell("OnAudioDeviceAddedAndroid", device);
}

void SoundDevices::Remove(const std::string& device) {
  // Takes out each entry with this text; the listener is told even if there was none.
  std::erase(devices_, device);
  Tell("OnAudioDeviceRemovedAndroid", device);
}

void SoundDevices::Tell(std::string_view method, const std::string& device) {
  if (!registered_) return;
  const Any text(device);
  if (SceneObject* listener = FindObject("AudioDeviceDetector")) {
    for (const auto& component : listener->components()) CallMethod(*component, method, &text);
  }
}
