#pragma once

#include <cstdint>
#include <memory>
#include <vector>

class ConfigSongDataItem;
class ConfigSongPackItem;
// clang-format off
enum class E_DISCOVERY : int32_t {
  NONE, RECENTLY_PLAY, POPULAR_SONG, ARTIST, GENRE, ALBUM, FAVORITE, PROMOTION, BATTLE_SONGS, CROWNS, SONG_SHARD,
  MY_PLAYLISTS, KID_RECENTLY, KID_FAVORITE, KID_FUN, KID_NURSERY, KID_WORLD, KID_INSTRUMENTAL, KID_ROAD, KID_PARTY,
  KID_PLAYGROUND, KID_POP, PLAYLIST_FOR_YOU, UNLOCKED_SONGS, NEAR_3_STAR, DIFFICULTY, NEW_SONGS,
};
// clang-format on

using SongRow = std::shared_ptr<ConfigSongDataItem>;

// The songs of a row of the discovery tab; what no longer exists is left out. A limit of 0 takes all of them.
std::vector<SongRow> SongsOfRow(E_DISCOVERY kind, int limit);

std::vector<SongRow> FavouriteSongs(int limit = 0);  // the newest first; a child's stand as it chose them
// The album of new songs, or none.
std::shared_ptr<ConfigSongPackItem> NewSongsAlbum();
