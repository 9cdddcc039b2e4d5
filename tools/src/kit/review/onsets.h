#pragma once

#include <string>
#include <string_view>

#include "kit/songs/score.h"

namespace songs {

// What an analysis would find in the song, as the file that the game makes tiles from. `key` is its
// `onsetKey`.
std::string MakeOnsetFile(const Song& song, std::string_view key);
// The game's song list, in which that song is open to everybody and has its notes at that address. In an app.
std::string OnsetSongList(const Song& song, const std::string& address, std::string_view file);

}  // namespace songs
