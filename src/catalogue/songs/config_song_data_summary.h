#pragma once

#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "catalogue/songs/config_song_data_item.h"
#include "config/holder/song_table_work.h"
#include "engine/data/ordered_map.h"

// What the summary keeps of a song.
struct ConfigSongDataSimple {
  int ID = 0;
  std::string songName, singerName;
  std::string genre;  // in lower case
  SongTypes songUnlockType = SongTypes::NONE;
  SongConfigType songConfigType = SongConfigType::Main;  // the kind of table that it stands in
  bool ignoreQRD = false;                                // not to be taken from the content service
  std::string singerID, qrdId, countryCode;

  ConfigSongDataSimple() = default;
  explicit ConfigSongDataSimple(const ConfigSongDataItem& song, SongConfigType table = SongConfigType::Main);
};

// One index over all song tables: finds a song by its number without knowing which table has it.
class ConfigSongDataSummary {
 public:
  using Song = std::shared_ptr<ConfigSongDataItem>;
  using Entries = engine::OrderedMap<int, std::shared_ptr<ConfigSongDataSimple>>;

  std::unordered_map<SongConfigType, std::vector<int>> TotalIDConfig;  // what each kind of table brought
  Entries& ListSongDataSimple() { return listSongDataSimple_; }

  // A table's songs take the place of those that tables of its kind brought before. One that another table
  // has already stays that table's.
  void Register(std::span<const Song> songs, SongConfigType table);
  void ClearData();
  void CleanSongType(SongConfigType table);

  // Songs of albums are to be had only where an album has them.
  bool isSongAvailable(int id) const;
  Song GetSongDataItem(int id) const;  // or none
  bool CheckSonglistAvailable(std::span<const int> ids) const;
  // Empty entries stand for songs whose table has gone. `None` takes those of every table.
  std::vector<Song> ListSongDataByGenre(std::string_view genre, SongConfigType table) const;

  void SetIgnoreQRD(std::span<const int> ids);
  bool IsUsingQRD(int id) const;
  void RemoveSongFromMainList(int id);

 private:
  const ConfigSongDataSimple* Find(int id) const;
  Entries listSongDataSimple_;
};
