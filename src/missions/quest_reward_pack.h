/*
 * Holds a kind of booster with its amount, INVALID and 0 until filled in, and pays it out when
 * Reward is called.
 */
#pragma once

#include "playerdata/quest_reward.h"

// The boosters alone, as older configurations name them.
struct QuestRewardPack {
  static constexpr const char* RewardNames[] = {
      "Song Shard",          "Multiplier Boost",    "Checkpoint Boost", "Shiled Boost",
      "Infinite Multiplier", "Infinite Checkpoint", "Infinite Shield"};
  QuestRewardType type = QuestRewardType::INVALID;
  int quantity = 0;

  void Reward(const std::string& shard_source) const;
};
