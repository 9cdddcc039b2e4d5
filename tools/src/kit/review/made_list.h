#pragma once

#include <string>

namespace songs {

// The song list that the game ships with. Needs a running app.
std::string OwnSongList();
// A song list of any length, for trying what a large one does; always the same one. The songs are called and
// unlocked in every way there is, and play the charts and sounds of the game's own songs in turn. Needs a
// running app.
std::string MadeSongList(int count);
// The albums that its songs lie in.
std::string MadeAlbumList(int count);

}  // namespace songs
