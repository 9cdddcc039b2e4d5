/*
 * Picks the songs for a row of the discovery tab. SongsOfRow chooses a source by the kind of row:
 * the player's records, lists that the player service keeps, or the configuration. Where a source
 * gives ids, they are looked up as songs, and those without a song drop out. Several sources are
 * looked up whole and cut to the limit only afterwards, so that a missing song doesn't cost the
 * row a place.
 */
#include "cards/songs_of_rows.h"

#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "engine/data/text.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

// A name's place in the list is its value, so the list must keep the order of the enum in the
// header: "UNLOCKED_SONGS" stands at 23, as UNLOCKED_SONGS does there. A name put into one of them
// alone would shift all that follow.
DESCRIBE_ENUM(E_DISCOVERY) {
  constexpr const char* kNames[] = {
      "NONE",           "RECENTLY_PLAY", "POPULAR_SONG",     "ARTIST",         "GENRE",
      "ALBUM",          "FAVORITE",      "PROMOTION",        "BATTLE_SONGS",   "CROWNS",
      "SONG_SHARD",     "MY_PLAYLISTS",  "KID_RECENTLY",     "KID_FAVORITE",   "KID_FUN",
      "KID_NURSERY",    "KID_WORLD",     "KID_INSTRUMENTAL", "KID_ROAD",       "KID_PARTY",
      "KID_PLAYGROUND", "KID_POP",       "PLAYLIST_FOR_YOU", "UNLOCKED_SONGS", "NEAR_3_STAR",
      "DIFFICULTY",     "NEW_SONGS"};
  for (size_t i = 0; i < std::size(kNames); ++i) value(kNames[i], E_DISCOVERY(i));
}

namespace {

constexpr int kNewSongsAlbum = 1000036;
constexpr int kOpenFromTheStart = 1;  // a song's levelUnlock
using RowSongs = std::vector<SongRow>;

// The songs of the first entries, as many as the limit.
template <class Entries, class Find>
RowSongs FindSongs(const Entries& entries, int limit, Find find) {
  // The limit counts entries, not songs found: with a limit of 3 and a second entry that has no
  // song, two songs come back. Callers that want a full row look up with 0 first and cut with
  // FirstOf.
  RowSongs songs;
  // 0 or less means no limit.
  size_t left = limit > 0 ? size_t(limit) : SIZE_MAX;
  for (const auto& entry : entries) {
    // Tested before it is lowered: a limit of 2 lets entries pass at 2 and 1, and stops at 0.
    if (left-- == 0) break;
    if (SongRow song = find(entry)) songs.push_back(std::move(song));
  }
  return songs;
}

RowSongs FirstOf(const RowSongs& songs, int limit) {
  return FindSongs(songs, limit, [](const SongRow& song) { return song; });
}

// Looks up everything that was played before it cuts, so that older songs move up for those that
// are gone.
RowSongs PlayedSongs(int limit) {
  const RowSongs songs = FindSongs(Profile().ListSongPlayed(), 0, [](const auto& played) {
    return GlobalService::GetSongDataItemFromId(played.qrdID, played.songID);
  });
  return FirstOf(songs, limit);
}

// Those with a result, the latest first, then those that are open to everybody.
RowSongs UnlockedSongs(int limit) {
  RowSongs songs;
  std::unordered_set<int> known;
  for (const auto& [key, record] : Profile().PlayerSongs()) {
    // Noted even if the lookup below fails, so that the table can't bring back a song that has a
    // record.
    known.insert(record->id);
    if (SongRow song = GlobalService::GetSongDataItemFromId(record->qrdId, record->id)) songs.push_back(song);
  }
  // Turned round before the songs of the table are added; those keep the table's order and stand
  // behind.
  std::reverse(songs.begin(), songs.end());
  if (const auto table = ConfigManager::Instance()->configSongData()) {
    for (const SongRow& song : table->records) {
      if (song->levelUnlock == kOpenFromTheStart && !known.count(song->id)) songs.push_back(song);
    }
  }
  return FirstOf(songs, limit);
}

RowSongs Nearly3StarSongs(int limit) {
  RowSongs songs;
  for (const auto& played : Profile().ListSongPlayed()) {
    const auto record = Profile().GetPlayerSongData(played.songID, played.qrdID);
    // Leaves one or two stars. A song without a record, or with none or all three of the stars,
    // isn't in this row.
    if (!record || record->star < 1 || record->star >= 3) continue;
    if (SongRow song = GlobalService::GetSongDataItemFromId(record->qrdId, record->id)) songs.push_back(song);
  }
  return FirstOf(songs, limit);
}

// What wasn't played yet comes first.
RowSongs NewSongs(int limit) {
  const auto album = NewSongsAlbum();
  if (!album) return {};
  // The album's songs are an optional that may not be filled yet. If there are none even after the
  // refresh, the row is empty.
  if (!album->ChildSongItems) album->RefreshSongDataItems();
  // Cut before sorting, so the limit chooses by the album's order alone. With a limit of 2 and the
  // album A, B, C, of which A was played, the row is B, A, and C stays out.
  RowSongs songs = FirstOf(album->ChildSongItems.value_or(RowSongs()), limit);
  std::unordered_set<int> played;
  for (const auto& one : Profile().ListSongPlayed()) played.insert(one.songID);
  // Stable, so that both the unplayed and the played songs keep the album's order among
  // themselves.
  std::stable_partition(songs.begin(), songs.end(),
                        [&](const SongRow& song) { return !played.count(song->id); });
  return songs;
}

}  // namespace

std::shared_ptr<ConfigSongPackItem> NewSongsAlbum() {
  const auto& packs = ConfigManager::Instance()->configSongPack;
  return packs ? packs->GetPackById(kNewSongsAlbum) : nullptr;
}

std::vector<SongRow> FavouriteSongs(int limit) {
  std::vector<std::string> ids = Profile().GetListIdSongFavourite();
  // Turned round before the cut below, so that a limit keeps the newest and not the oldest.
  if (!ABTestManager::Instance()->IsInKidMode()) std::reverse(ids.begin(), ids.end());
  const RowSongs songs = FindSongs(ids, 0, [](const std::string& id) {
    // The lookup takes the id both as text and as a number; text that isn't a number gives 0 for
    // the second.
    return GlobalService::GetSongDataItemFromId(id, int(ParseInt(id).value_or(0)));
  });
  return FirstOf(songs, limit);
}

std::vector<SongRow> SongsOfRow(E_DISCOVERY kind, int limit) {
  const auto player = PlayerDataService::Instance();
  switch (kind) {
    case E_DISCOVERY::RECENTLY_PLAY: return PlayedSongs(limit);
    case E_DISCOVERY::POPULAR_SONG: return FirstOf(player->PopularPos, limit);
    case E_DISCOVERY::BATTLE_SONGS: return FirstOf(player->OnlinePos, limit);
    case E_DISCOVERY::FAVORITE: return FavouriteSongs(limit);
    case E_DISCOVERY::CROWNS:
      return FindSongs(player->GetMostProgressSong(), limit, [](const PlayerDataModel::SongId& song) {
        // The pair holds the number first and the text second, the other way round from what the
        // lookup takes.
        return GlobalService::GetSongDataItemFromId(song.second, song.first);
      });
    case E_DISCOVERY::SONG_SHARD: {
      const auto& shards = ConfigManager::Instance()->configSongShard();
      return shards ? shards->records : RowSongs();
    }
    case E_DISCOVERY::UNLOCKED_SONGS: return UnlockedSongs(limit);
    case E_DISCOVERY::NEAR_3_STAR: return Nearly3StarSongs(limit);
    case E_DISCOVERY::NEW_SONGS: return NewSongs(limit);
    // Kinds without a source here, such as ARTIST or the KID rows, give an empty row.
    default: return {};
  }
}
