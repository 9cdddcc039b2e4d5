#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/data/json.h"

class ConfigSongDataItem;

// What a run tells those who count. They fill in what they want to hear when the game starts; until then
// nobody does.
struct RunNews {
  using Song = std::shared_ptr<ConfigSongDataItem>;

  using Log = std::function<void(const std::string& name, const engine::Json& values)>;
  Log logEvent = [](auto&&...) {};
  Log logLoadingEvent = [](auto&&...) {};      // gets the id of the present loading of a song, too
  std::function<void()> beginLoading = [] {};  // the next loading event has a new id
  struct LoadingResult {
    std::string type, songId, songName;
    float seconds = 0;
    std::string result;
  };
  std::function<void(const LoadingResult&)> logLoadingResult = [](auto&&...) {};

  std::function<void(const Song&, bool isPackageShown)> logSongAP = [](auto&&...) {};
  std::function<void(const Song&)> logSongResult = [](auto&&...) {};
  std::function<void(const Song&, int score, float percent)> logMeResult = [](auto&&...) {};
  std::function<void(const std::string& reason)> endPlayback = [](auto&&...) {};  // of the song's sound

  // So much more of a mission: "AchieveScore", "PerfectStreak".
  std::function<void(std::string_view quest, float amount)> countQuest = [](auto&&...) {};
};

// That of this run of the game.
RunNews& runNews();
