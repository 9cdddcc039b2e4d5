#pragma once

#include "base/bus/watched.h"

struct PlayerLevel {
  int level = 1;
  int experience = 0, needed = 0;  // in this level, and for the next one
  friend bool operator==(const PlayerLevel&, const PlayerLevel&) = default;
};

// What the player has, for those who show it. It follows the profile, which is where it is changed.
struct Balances {
  Watched<int> diamonds, coins;
  Watched<PlayerLevel> level;
};
const Balances& PlayerBalances();
