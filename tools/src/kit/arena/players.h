#pragma once

#include <string>

#include "config/tables/data_table.h"

namespace arena {

// Somebody whom one meets in the arena: in battles, on boards, in seasons.
struct MadePlayer {
  std::string id, name, country;
  std::string picture;  // one of the game's avatars
  int level = 1, crowns = 0, rating = 0;
  int skill = 0;  // from 0, worse than a beginner, to 100
};

// The rows of assets/arena/players.txt.
class MadePlayers : public GConfigDataTable<MadePlayer> {
 public:
  MadePlayers() : GConfigDataTable("MadePlayers") {}
};

}  // namespace arena
