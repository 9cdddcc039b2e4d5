#pragma once

#include <functional>
#include <string_view>

#include "engine/time/event.h"

class ConfigSongDataItem;

// What a run tells the others.
struct RunNews {
  engine::Event<> startsFromTile;  // from its beginning, not from a checkpoint
  bool isReviveShown = false;      // the player may go on after a loss

  // ---- One listener each, who sets them when the game starts

  // Its first tap.
  std::function<void(const ConfigSongDataItem& song)> songBegins = [](auto&&) {};
  // So much more of a mission: "AchieveScore", "PerfectStreak", "CollectStar".
  std::function<void(std::string_view quest, float amount)> countQuest = [](auto&&...) {};
};

// That of this run.
RunNews& runNews();
