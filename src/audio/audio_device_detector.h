#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/described.h"
#include "game.h"
#include "services/audio_device_info.h"

// What tells of the sound devices of one kind of phone.
class IAudioDevice {
 public:
  virtual ~IAudioDevice() = default;
  virtual void RegisterEvents() = 0;
  virtual std::optional<AudioDeviceInfo> GetInfo() = 0;
  // From "name;TYPE_...".
  virtual std::optional<AudioDeviceInfo> ParseStringInfo(std::string_view device) = 0;
};

class AudioDeviceAndroid : public IAudioDevice {
 public:
  void RegisterEvents() override;
  std::optional<AudioDeviceInfo> GetInfo() override;
  std::optional<AudioDeviceInfo> ParseStringInfo(std::string_view device) override;
};

// Follows what the sound comes out of, for the whole run.
class AudioDeviceDetector : public Component {
  DESCRIBED;

 public:
  AudioDeviceDetector();

  // None while the app isn't running; else found, or made, once.
  static AudioDeviceDetector* Instance();

  // For external devices only.
  Event<const AudioDeviceInfo&> OnAudioDeviceAdded, OnAudioDeviceRemoved;

  // Starts the news of changes, once.
  void RegisterAudioDeviceEvents();
  // The device that plays now.
  std::optional<AudioDeviceInfo> GetInfo();

  // Called by the system.
  void OnAudioDeviceAddedAndroid(const std::string& device);
  void OnAudioDeviceRemovedAndroid(const std::string& device);

  // With `replacement` for each sign beyond the basic plane of Unicode, such as an emoji.
  static std::string RemoveSurrogatePairs(std::string_view text, std::string_view replacement);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnChange(const std::string& device, bool added);

  std::optional<AudioDeviceInfo> currentDeviceInfo_;
  std::unique_ptr<IAudioDevice> audioDevice_;
  bool isRegistered_ = false;
};
