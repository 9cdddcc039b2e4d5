#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "services/audio_device_info.h"
#include "services/event_params.h"

class ConfigSongDataItem;
class Session;

// What events tell of the play, asked of those who know it. They fill in their answers when the game starts;
// an event leaves out what nobody answers.
struct AnalyticsContext {
  using Fact = std::function<Orvane::Utils::ParamValue()>;
  static Orvane::Utils::ParamValue Unknown() { return {}; }

  // The session
  std::function<std::shared_ptr<ConfigSongDataItem>()> song = [] { return nullptr; };  // being played
  std::function<std::shared_ptr<Session>()> session = [] { return nullptr; };          // of its sound
  Fact playType = Unknown;                              // how the song came to be played
  Fact location = Unknown, detailedLocation = Unknown;  // from where it was started
  Fact theme = Unknown, themeLoading = Unknown, boosters = Unknown;
  std::function<bool()> isNewUser = [] { return false; };

  // The field
  Fact playTime = Unknown;  // seconds
  Fact progress = Unknown;  // per cent of the notes that were hit

  // Others
  std::function<std::optional<AudioDeviceInfo>()> soundDevice = [] { return std::nullopt; };
  Fact multiplierLevel = Unknown, completeMissions = Unknown;
};

// That of this run.
AnalyticsContext& analyticsContext();
