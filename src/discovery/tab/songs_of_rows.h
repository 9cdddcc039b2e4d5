#pragma once

#include "discovery/tab/discovery_bases.h"

class ConfigSongDataItem;
class ConfigSongPackItem;
using SongRow = std::shared_ptr<ConfigSongDataItem>;

// The songs of a row of the discovery tab; what no longer exists is left out. A limit of 0 takes all of them.
std::vector<SongRow> SongsOfRow(E_DISCOVERY kind, int limit);

std::vector<SongRow> FavouriteSongs(int limit = 0);  // the newest first; a child's stand as it chose them
// The album of new songs, or none.
std::shared_ptr<ConfigSongPackItem> NewSongsAlbum();
