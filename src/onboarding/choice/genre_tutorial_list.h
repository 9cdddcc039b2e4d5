#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/ordered_map.h"

class ConfigSongDataItem;

struct SongGenres {
  std::shared_ptr<ConfigSongDataItem> song;
  std::string genres;  // "Rock;Pop"
  std::vector<std::string> GetSplitedGenres() const;
};

struct GenreSongList {
  std::vector<std::shared_ptr<ConfigSongDataItem>> songs;
  std::string SongsIdToString() const;  // "12;7;33;"
  // The songs of the tutorial table with those ids; for "" its first four.
  static GenreSongList FromIds(const std::string& songsIdStr);
};

// Songs by their genres: each of them alone, and all of a song's together.
struct GenreTutorialList {
  using Song = std::shared_ptr<ConfigSongDataItem>;
  engine::OrderedMap<std::string, GenreSongList> genreSongLists;
  engine::OrderedMap<int, SongGenres> songsGenreDict;

  void AddToDic(const Song& song);
  int CountMatchedGenre(const std::vector<std::string>& choseGenres) const;
  Song GetMostGenresMatchedSong(const std::vector<std::string>& choseGenres,
                                const std::vector<Song>& excepts) const;
};

// Up to four songs of the table for one who likes those genres, in turn; `age` is a decade, or 0 for all.
GenreSongList GetSongsFromGenres(const std::vector<std::shared_ptr<ConfigSongDataItem>>& table,
                                 const std::vector<std::string>& choseGenres, int age);
std::string GetGenreById(std::string_view id);  // of an answer in the survey; "" for those without songs
