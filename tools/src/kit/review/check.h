#pragma once

#include <string>
#include <vector>

#include "kit/songs/score.h"

namespace songs {

struct Review {
  std::vector<std::string> complaints;  // what an ear or two thumbs would notice
  std::string programme;                // one line: length, tiles a second by section, kinds of tiles
  std::vector<std::string> kinds;
};
// Plays the song as the game will and listens to the result.
Review Check(const Song& song);

// Where the game, reading the song's chart, makes other tiles than the song's text says, or one that begins
// in a held lane.
std::vector<std::string> Misread(const Song& song);

// The tiles a player meets, by the names of `NoteDataType`.
std::string KindOf(const Tile& tile);

// Tiles, chords and the sound over time, as an SVG drawing.
std::string Draw(const Song& song);

}  // namespace songs
