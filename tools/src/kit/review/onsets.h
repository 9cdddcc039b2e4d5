#pragma once

#include <string>
#include <string_view>

#include "kit/songs/score.h"

namespace songs {

// What an analysis would find in the song, as the file that the game makes tiles from. `key` is its `onsetKey`.
std::string MakeOnsetFile(const Song& song, std::string_view key);
// A song list with that song alone, open to everybody, whose notes are at that address.
std::string OnsetSongList(Song song, const std::string& address, std::string_view file);

}  // namespace songs
