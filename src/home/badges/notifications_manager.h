#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "engine/time/event.h"

// What new things wait for the player behind a button. Kinds belong to a group by their names.
enum class NotificationType : int32_t {
  SONG_LIST = 0,  // the whole of G1
  SOCIAL = 1,     // the whole of G2
  G1_playSong = 2,
  G2_dailyReward = 3,
  G1_levelUpReward = 4,
  G2_onlineMode = 5,
  G2_leaderBoard = 6,
  G2_treasureHunt = 7,
  quest_popular = 8,
};

// Whether a kind counts for a group; each does for itself.
bool IsCountedIn(NotificationType type, NotificationType group);

// How many there are of each kind.
class NotificationsManager {
 public:
  engine::Event<NotificationType, int> NotifiChange;  // of a kind, then of its group
  std::map<NotificationType, int> DataNotifi;

  static NotificationsManager& Instance();
  int CountNotifi(NotificationType type) const;
  void SetNotifi(NotificationType type, int count);
  void CheckNotifi(NotificationType type);  // asks whoever knows

  std::function<int()> levelRewardsReady = [] { return 0; };

 private:
  int Sum(NotificationType group) const;
};
