#pragma once

#include <functional>

#include "kit/songs/notation.h"
#include "kit/songs/score.h"

namespace songs {

// How a passage turns its notes into tiles.
struct TileRules {
  std::function<uint32_t(double)> tickOf;  // of a place in units
  std::function<bool(double)> onGrid;      // whether a note there is tapped without being marked
  double holds = 2;                        // units from which a note is held
  bool support = false, motif = false;
  unsigned lanes = 0b1111;  // that may be used, the first in the lowest bit
};
void AddTiles(Song& song, const std::vector<Written>& notes, const TileRules& rules, Complaints& complaints);

// Once all are there: gives each the length that the game reads as its kind, keeps them to two fingers and
// draws the lanes along the melody.
void FinishTiles(Song& song, Complaints& complaints);

}  // namespace songs
