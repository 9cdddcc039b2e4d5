#pragma once

#include <string>
#include <vector>

#include "playerdata/quest_reward.h"

// Missions as the profile keeps them. What counts them is in missions/.

enum class QuestType : int32_t {
  INVALID = 0,
  CollectCrown = 1,
  CollectStar = 2,
  PlaySong = 3,
  PlaySongCrown = 4,
  PlayNewSong = 5,
  ReachAny3Stars = 6,
  ReachAny3Crowns = 7,
  PlayQuickMatch = 8,
  WinQuickMatch = 9,
  PlayCustomMatch = 10,
  AchieveScore = 11,
  AchieveNewHighscore = 12,
  PerfectStreak = 13,
  HaveSongsInArtistAlbum = 14,
  Wishlist = 15,
  Login = 16,
  PlayNewSongInDays = 17,
  ReachAny3StarsInDays = 18,
  PlayHotTagSong = 19,
  PlayNewTagSong = 20,
  Reach3Stars = 21,
  Reach3Crowns = 22,
};

struct Quest {
  int packId = 0;  // of the table, or the cycle for which it was drawn
  QuestType questType = QuestType::INVALID;
  float requirement = 0, count = 0;
  QuestReward rewards;
  std::string valueForQuest;  // the artist's or the song's id, where it is about one

  bool IsCompleted() const { return count >= requirement; }
  float GetProgress() const { return IsCompleted() ? 1 : count / requirement; }
  // Both answer whether it has come on. One that is complete stays as it is.
  bool Count(float amount);
  bool Set(float amount);  // a best value
};

struct QuestPack {
  std::vector<Quest> quests;  // as they are shown
  int previousPack = -1;      // which template of rewards it was drawn with

  int NumCompleted() const;
  std::vector<QuestReward> Rewards() const;  // those that pay something
  bool IsCompleted() const { return NumCompleted() == int(quests.size()); }
  float Progress() const { return quests.empty() ? 1 : float(NumCompleted()) / float(quests.size()); }
};
