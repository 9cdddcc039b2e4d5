#pragma once

#include <string>
#include <vector>

#include "kit/songs/score.h"

namespace engine {
class SoundData;
}

namespace songs {

// How well tiles made from a song's sound alone follow its notes.
struct Followed {
  std::string how;        // it was played: "1.004", "swaying"
  double onNotes = 0;     // share of the tiles that lie within 50 ms of a note
  double perSecond = 0;   // tiles
  double longestRest = 0, restAt = 0;  // seconds from one tile to the next
  double held = 0;        // share
  int tempo = 0;          // by which they scroll
  bool FallsShortOf(const Followed& chart) const {
    return onNotes < 0.95 || longestRest > chart.longestRest + 1.5;
  }
};
// The song's own chart first, then each way of playing it.
std::vector<Followed> Follow(const Song& song);

// The sound with a click on each tile that is made from it.
std::string MakeFollowedSound(const Song& song);

}  // namespace songs
