#pragma once

#include "online/net/battle_records.h"

namespace Mutiplayer {

using BattlePlayers = std::vector<std::shared_ptr<ServerPlayerView>>;  // the first place first

// The player's place, from 0; -1: not among them. Whoever has no point is last. Until the battle is over,
// those below who still play count as having passed.
int PlaceOf(const BattlePlayers& players, std::string_view sid, bool isOver);

// What that place does to the player's rating.
int RatingChange(const BattlePlayers& players, int place);

}  // namespace Mutiplayer
