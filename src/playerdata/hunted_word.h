#pragma once

#include <string>
#include <vector>

#include "engine/time/date.h"

// A word of the day, as far as it was found, and its place in a series of seven.
struct HuntedWord {
  static constexpr int kSeries = 7;

  std::string wordHuntLastCycleTime;  // when its day began
  int countCycleWordHunt = 0;         // 0 to 6
  std::string huntingWord;
  std::vector<std::string> huntedLetters;
  std::vector<int> claimedWordHunts;  // days of the series whose gifts the player has

  engine::LocalTime WordHuntLastCycleTime() const;  // absent, it reads as the earliest
  // For PlayerDataService::GiveOnce, the same on each device. The place isn't in it: a guest's word gets
  // another in the account's series.
  std::string GiftName() const { return "gift for " + huntingWord + " of " + wordHuntLastCycleTime; }
};

// One of DatedPages.
struct WordPage : HuntedWord {
  const std::string& Name() const { return wordHuntLastCycleTime; }
  engine::LocalTime Start() const { return WordHuntLastCycleTime(); }
  engine::LocalTime End() const { return Start().AddDays(1); }
  // A place is never nothing.
  int Progress() const { return 1 + countCycleWordHunt + int(huntedLetters.size()); }
  bool IsOwed() const;
};
