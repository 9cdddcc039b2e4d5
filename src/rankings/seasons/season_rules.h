#pragma once

#include "rankings/seasons/api_ranking_controller.h"

// What a band of places wins, as the rules tell it.
struct PattenReward {
  std::string id;       // its title
  std::string content;  // a line for each reward
};

// A block for each band from the tenth place on; none while fewer than four bands are known.
std::vector<PattenReward> RuleRewards(const std::vector<BattleMode::SeasonReward>& bands, int days);
// The same lines for one band.
std::string RewardLines(const BattleMode::SeasonReward& band, int days);
