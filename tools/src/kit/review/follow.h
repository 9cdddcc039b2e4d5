#pragma once

#include <string>
#include <vector>

#include "kit/songs/score.h"

namespace engine {
class SoundData;
}

namespace songs {

// A way to play a song.
struct Way {
  const char* name = "1";
  double speed = 1, sway = 0;  // the share by which the speed comes and goes

  double PlaceAt(double seconds) const;  // in the song's own sound
};

// How well tiles made from a song's sound alone follow its notes.
struct Followed {
  std::string how;                     // it was played: "1.004", "swaying"
  double onNotes = 0;                  // share of the tiles that lie within 50 ms of a note
  double late = 0;                     // seconds that those lie behind their notes, on average
  double perSecond = 0;                // tiles
  double longestRest = 0, restAt = 0;  // seconds from one tile to the next
  double held = 0;                     // share
  int tempo = 0;                       // by which they scroll
  bool FallsShortOf(const Followed& chart) const {
    return onNotes < 0.95 || longestRest > chart.longestRest + 1.5;
  }
};
// Of one way to play that sound of the song, or its beginning.
Followed FollowPlayed(const Song& song, const engine::SoundData& sound, const Way& way);
// The song's own chart first, then five ways of playing it.
std::vector<Followed> Follow(const Song& song);

// The sound with a click on each tile that is made from it.
std::string MakeFollowedSound(const Song& song);

}  // namespace songs
