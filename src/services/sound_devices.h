#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

enum class AudioDeviceType { Unknown, Internal, Wire, Wireless, Bluetooth };

// By the system's name for the type, such as "TYPE_WIRED_HEADSET".
AudioDeviceType TypeOfAudioDevice(std::string_view rawType);

// What the sound comes out of, as the phone's system tells it. A device is a text: its name, ";" and its
// type, "Buds;TYPE_BLUETOOTH_A2DP". The stand-in follows the devices of this computer, or those that a test
// plays.
class SoundDevices {
 public:
  // From now on each change calls OnAudioDeviceAddedAndroid or OnAudioDeviceRemovedAndroid, with the device's
  // text, on the object "AudioDeviceDetector".
  void registerEvents();
  // The one that plays now.
  std::string getAudioInfo();
  // Whether a headset is plugged in.
  bool _Detect();
  // Properties of the output as texts; empty where there is no answer.
  std::string getProperty(std::string_view name);

  // What a test plays. The device that came last plays; without any it is the built-in speaker.
  void Add(const std::string& device);
  void Remove(const std::string& device);
  void SetHeadset(std::optional<bool> plugged) { headset_ = plugged; }
  void SetProperty(const std::string& name, const std::string& value) { properties_[name] = value; }

  // The names of all devices that the computer has now: what differs from before came or went.
  void SetSystemDevices(const std::vector<std::string>& names);

 private:
  void Tell(std::string_view method, const std::string& device);

  std::vector<std::string> devices_;
  std::vector<std::string> system_;  // those of them that the computer has
  bool registered_ = false;
  std::optional<bool> headset_;
  std::map<std::string, std::string, std::less<>> properties_;
};

// Those of this run.
SoundDevices& soundDevices();
