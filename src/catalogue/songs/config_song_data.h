#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "catalogue/songs/config_song_data_item.h"
#include "config/holder/song_table_work.h"
#include "config/tables/data_table.h"
#include "engine/data/ordered_map.h"
#include "engine/time/routine.h"

// The tabs of a song list.
enum class SongListTabType : int32_t {
  NORMAL,
  PREMIUM,
  FARIVOTE,
  NONE,
  SONGS,
  EVENT,
  CHART,
  ALBUM,
  VIP,
  DAILYMIX,
};

// A table of songs, and what screens ask of it. Lists are in the table's order unless they say otherwise. A
// song that was taken out for its country is still found by its number, its badge and its category.
class ConfigSongData : public GConfigDataTable<ConfigSongDataItem> {
 public:
  using Songs = std::vector<Row>;
  static constexpr int kEveryCategory = -2;

  ConfigSongData();

  SongConfigType mSongType = SongConfigType::Main;
  Songs positions;  // the popular ones, the most popular first

  // ---- Filling it: one line a song below a header

  bool ManualParseFromString(std::string_view text);
  // The same in slices, one a frame; then tells whether there is any song.
  engine::Routine ManualParseDataSequence(std::string text, std::function<void(bool)> callback);
  bool HasSongs() const;             // the lines of any text become rows: a server's excuse, too
  void SetData(const Songs& songs);  // the first 65 of them
  void OnDataLoaded() override;

  // ---- What becomes of the main table

  void SummarySongID();
  void FixWrongData();
  void FilterCountry();
  void FilterOutTutorialSongs();

  // ---- Single songs, or none

  Row GetSongDataItemById(int id) const;
  Row GetSongDataItemById(int id, std::string_view qrdId) const;  // the content id counts where id is below 1
  Row GetSongDataItemById(std::string_view id) const;
  bool CheckExistInRecord(int id) const { return PlaceOf(id) >= 0; }
  int GetIndexSong(int id) const { return PlaceOf(id) + 1; }  // from 1; 0 for none
  Row GetLastSong() const { return records.back(); }
  Row GetSongByTypeSong(std::string_view badge) const;

  // ---- Lists

  std::span<const Row> GetAllHotSong() const { return FiledUnder<std::string>("typeSong", "HOT"); }
  std::span<const Row> GetAllNewSong() const { return FiledUnder<std::string>("typeSong", "NEW"); }
  std::span<const Row> GetListSongsWithCategory(int category) const {
    return FiledUnder<int>("Category", category);
  }
  Songs GetAllSong() const { return records; }
  Songs& GetAllSongInRecord() { return records; }
  std::vector<std::string> GetAllIdSongs() const;  // their keys
  Songs GetAllLocalSong() const;
  Songs GetSongsUnlockByLevel(int level) const;
  Songs GetSongNormalWithLevel(int level) const;  // free ones that are open at that level
  Songs GetSongLockByAds(int count) const;        // new to the player; 0 takes them all
  const Songs& GetPopularSongs();
  Songs GetSongsByGenre(std::string_view genre) const;
  Songs GetListFavorite() const;
  Songs GetListChart() const;  // in the chart's order; each song gets its place
  Songs GetAllSongCollected() const { return Owned(false); }
  Songs GetAllSongNewCollected() const { return Owned(true); }  // and not played yet
  Songs GetAllSongDailyReward() const { return {}; }
  Songs GetSongEventOpenFromBox() const { return {}; }
  Songs GetSongListFilter(SongListTabType tab, int category) const;
  Songs GetSongListByCountry(std::string_view countryCode) const;  // by where its rights hold
  int GetMinimumPriceSong() const;                                 // in diamonds

  // The tabs that have songs for this player, key to title, from the main table.
  const engine::OrderedMap<std::string, std::string>& GetFilterSongTab();
  // The songs of such a tab; the list is kept.
  const Songs& GetSongListFilter2(std::string_view key);
  bool bIsUseCachedFilterList = true;

  // Songs whose title or artist holds the text; all of them for an empty one. Good until the next search.
  const Songs& FilterSong(std::string_view text);
  bool ValidatorItemFilter(const ConfigSongDataItem& song, std::string_view lowerText);

  // ---- Changes

  // Moves what the player has played to the place that the feature names.
  void PushUnplayedSongsToTop();
  static int ParsePlayedSongsInsertIndex(int index);
  void RemoveFromLists(const ConfigSongDataItem& song);  // it is still found by its number
  void RemoveFromIndex(const ConfigSongDataItem& song);
  void AppendAutoContentForTest(Row song, int position);
  void SwapFirstSongs();  // opens the first two to a new player

 private:
  struct SearchTexts {
    std::string songName, singerName, lowerSongName, lowerSingerName;
  };

  template <class Key>
  std::span<const Row> FiledUnder(std::string_view index, const Key& key) const {
    return IsFieldIndexed(index) ? FindRecordsByIndex<Key>(index, key) : std::span<const Row>();
  }
  template <class Take>
  Songs Select(Take take) const {
    Songs songs;
    std::copy_if(records.begin(), records.end(), std::back_inserter(songs), take);
    return songs;
  }
  Row ReadLine(std::string_view line);
  void SortPositions();
  Songs Owned(bool onlyNew) const;

  // Places in the table; -1 for none.
  int PlaceOf(int id) const;
  int PlaceOf(std::string_view qrdId) const;
  template <class Key, class KeyOf>
  int PlaceOf(const std::unordered_map<Key, int>& places, const Key& key, KeyOf keyOf) const;

  // Where the first song with a number or content id stands. Others may change the table's order: a place
  // that doesn't hold makes them anew.
  mutable std::unordered_map<int, int> placesById_;
  mutable std::unordered_map<std::string, int> placesByContentId_;
  mutable size_t placed_ = 0;  // the table's length when they were made

  std::vector<std::string_view> cells_;
  engine::OrderedMap<std::string, std::string> filterTabs_;
  std::unordered_map<std::string, Songs> filterLists_;
  std::optional<Songs> popularSongs_;
  Songs found_;
  std::unordered_map<const ConfigSongDataItem*, SearchTexts> searchTexts_;
};

struct SortConfigSongDataItem {
  bool operator()(const ConfigSongData::Row& a, const ConfigSongData::Row& b) const { return a->id < b->id; }
};
