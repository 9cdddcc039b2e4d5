#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ConfigSongDataItem;
struct GenreDataModel;
using SongRow = std::shared_ptr<ConfigSongDataItem>;

// A genre as the settings describe it. Pictures are names of built-in ones.
struct GenreConfigInfo {
  std::string genre;  // its key, as songs have it
  std::string coverPath, iconPath, iconrectPath;
  std::string songCover;       // for songs of the genre without one of their own
  std::string order = "1000";  // a number, or one for each of two places: "1|5"
  std::string name;            // the key of a text
  std::string playlistId;      // at the content service

  int GetOrder(int position) const;
};

struct GenreConfig {
  GenreConfig();
  std::string genre_song_url;  // of the table of their songs
  std::vector<GenreConfigInfo> genreInfos;
};

// Which genres there are, in which order, and their songs. It asks the settings once.
struct GenreController {
  using Genre = std::shared_ptr<const GenreConfigInfo>;

  static const GenreConfig& CurrentGenreConfig();
  static std::vector<std::string> GetActiveGenre();
  static Genre GetGenreConfigInfo(std::string_view genre);  // or none
  static int GetGenreOrder(std::string_view genre);
  static const std::vector<Genre>& SortedGenre();
  // From the table of genre songs, numbered in their order.
  static const std::vector<SongRow>& GetAndCacheSongsByGenre(std::string_view genre);
  static void ClearGenreData();
  // Those of the discovery tab's row, in an order of chance.
  static const std::vector<GenreDataModel>& genreData();
  static void LoadGenreData();

  // The address of a genre's picture. Its name comes from afar: one that is more than a name gives none.
  static std::string Picture(std::string_view name);
};
