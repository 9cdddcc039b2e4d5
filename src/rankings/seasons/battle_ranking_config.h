#pragma once

#include "config/remote/value_by_version.h"

// Whether there are battle seasons, for which versions, and from how many crowns on.
struct BattleRankingConfig {
  BoolConfigByVersion enable;
  int crown = 0;
  int localCrown = 0;  // the player's, as counted once in a run

  bool IsEnable();
};

// Whether there are seasons for this player.
bool IsBattleRankingOn();
