#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/math.h"

class ConfigSongDataItem;
class ConfigSongPackItem;
struct ConfigArtistDiscoveryItem;
struct GenreConfigInfo;

using SongRow = std::shared_ptr<ConfigSongDataItem>;

// Places in lists are a row and its distance from the top.

// A full list of songs, as it is opened and as it is found again.
struct BackupSongListDiscovery {
  enum Kind { kPlain = 0, kAlbum = 1, kGenre = 2, kFavourites = 3, kRecent = 4, kArtist = 5 };

  engine::Vec2 pos;
  std::string title, description;  // without a description it says how many songs were played
  int typePlayed = kPlain;
  int played = 0, total = 0;
  std::vector<SongRow> data;
  std::string genre;
  std::string qrdID;                            // of its collection at the content service, or ""
  std::shared_ptr<ConfigSongPackItem> forSale;  // the album itself, above its songs
};

// A full grid; one of its lists is filled.
struct BackupGridDiscovery {
  std::string title;
  std::vector<std::shared_ptr<ConfigSongPackItem>> album;
  std::vector<std::shared_ptr<ConfigArtistDiscoveryItem>> artist;
  std::vector<std::shared_ptr<const GenreConfigInfo>> genre;
  int playlists = 0;  // the E_DISCOVERY of their row: they are looked up anew, since they change
  engine::Vec2 pos;
};

// An artist's page.
struct StateListSuggestion {
  std::string artistId, title;
  float scrollPos = 0;
  engine::Vec2 artist;  // the place in the strip of other artists
  int total = 0;
  std::vector<SongRow> songs;
};

// Where the player stood in the discovery tab, which every song takes away. It lasts as long as the run.
struct DiscoveryState {
  static constexpr float kNothing = -99999;

  float BigScrollY = kNothing;  // of the rows; tells whether there is anything to find again
  std::unique_ptr<BackupSongListDiscovery> BackupSong;
  std::unique_ptr<BackupGridDiscovery> BackupGrid;
  std::vector<StateListSuggestion> BackUpStack;  // the last one is in front
  int Suggestion = 0;                            // how many pages were open
  std::string SearchText;
  engine::Vec2 PosSearch;
  std::string language;          // of the titles
  std::string DiscoverySection;  // the row from which the player chose last

  void Clear();
};
DiscoveryState& discoveryState();
