#pragma once

#include <cstdint>
#include <string>

enum class QuestRewardType : int32_t {
  INVALID = 0,
  SONG_SHARD = 1,
  MULTIPLIER = 2,
  CHECKPOINT = 3,
  SHIELD = 4,
  INF_MULTIPLIER = 5,
  INF_CHECKPOINT = 6,
  INF_SHIELD = 7,
  SONGS = 9,
};

// What missions, tournaments and the word hunt pay.
struct QuestReward {
  static constexpr const char* kNoName = "No Name";
  // From that of SONG_SHARD on. They are also the keys of their translations.
  static constexpr const char* RewardNames[] = {
      "Song Shard",          "Multiplier Boost", "Checkpoint", "Shield",   "Infinite Multiplier",
      "Infinite Checkpoint", "Infinite Shield",  kNoName,      "Free Song"};

  QuestRewardType type = QuestRewardType::INVALID;
  int quantity = 0;

  // Gives it to the player; the profile is still to be saved. Analytics are told the source of shards.
  void Reward(const std::string& shard_source);

  std::string GetName() const;
  std::string GetDescription() const;
  std::string GetRewardTypeEventData() const;  // "shield_3"

  // What free songs came to when they were given: their titles, and diamonds for those that there weren't.
  std::string songs;
  int diamonds = 0;
};
