#pragma once

#include <functional>
#include <string_view>

class ConfigSongDataItem;

// What a run tells the features above it. They fill in what they want to hear when the game starts; until
// then nobody does.
struct RunNews {
  // Its first tap.
  std::function<void(const ConfigSongDataItem& song)> songBegins = [](auto&&) {};
  // So much more of a mission: "AchieveScore", "PerfectStreak", "CollectStar".
  std::function<void(std::string_view quest, float amount)> countQuest = [](auto&&...) {};
};

// That of this run.
RunNews& runNews();
