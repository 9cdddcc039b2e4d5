// What the configuration holder knows of song tables.
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "catalogue/songs/config_special_song.h"
#include "config/holder/song_table_work.h"
#include "game.h"

namespace {

// Fills in the functions through which the configuration holder works on song tables. The constant
// exists only so that its initialisation registers the step; the functions are set when the step
// runs, and a call before that would find them unset.
[[maybe_unused]] const bool toldToConfigRegistered = AddStartStep(StartStage::TypesDescribed, [] {
  SongTableWork& work = AskedByConfigManager();
  work.newSummary = [] { return std::make_shared<ConfigSongDataSummary>(); };
  work.stamp = [](ConfigSongData& table, SongConfigType type) { table.mSongType = type; };
  work.stampSpecial = [](ConfigSpecialSong& table, SongConfigType type) { table.mSongType = type; };
  work.SummarySongID = [](ConfigSongData& table) { table.SummarySongID(); };
  work.FixWrongData = [](ConfigSongData& table) { table.FixWrongData(); };
  work.FilterCountry = [](ConfigSongData& table) { table.FilterCountry(); };
  work.FilterOutTutorialSongs = [](ConfigSongData& table) { table.FilterOutTutorialSongs(); };
  // Collects pointers, not clones: a row changed through the shard table changes in the full table
  // too.
  work.shardSongs = [](const ConfigSongData& table) {
    const auto shards = std::make_shared<ConfigSongData>();
    std::ranges::copy_if(table.records, std::back_inserter(shards->records),
                         [](const auto& song) { return song->levelUnlock == unlock_code::kShard; });
    // Null stands for no shard songs, so the holder needn't look into an empty table.
    return shards->records.empty() ? nullptr : shards;
  };
  // Replaces the one main list that all song items share through a static function.
  work.cacheSongMainList = [](const std::shared_ptr<ConfigSongData>& table) {
    ConfigSongDataItem::cacheSongMainList() = table;
  };
  work.SplitArtistAndGenre = [](ConfigArtistAndGenreData& table) { table.SplitArtistAndGenre(); };
});

}  // namespace
