#pragma once

#include <cstdint>
#include <functional>
#include <memory>

class ConfigArtistAndGenreData;
class ConfigCosmeticsShop;
class ConfigSongData;
class ConfigSongDataSummary;
class ConfigSpecialSong;

enum class SongConfigType : int32_t {
  Main = 0,
  Genre = 1,
  Package = 2,
  Special = 3,
  Online = 4,
  Amazon = 5,
  SongShard = 6,
  QRD = 7,
  None = 8,
};

// What becomes of a table when the configuration holder gets it. The catalogue and the shop, which know the
// tables, fill these in when the game starts.
struct SongTableWork {
  std::function<std::shared_ptr<ConfigSongDataSummary>()> newSummary = [] { return nullptr; };
  std::function<std::shared_ptr<ConfigCosmeticsShop>()> newCosmeticsShop = [] { return nullptr; };

  // Notes in the table which kind it is.
  std::function<void(ConfigSongData&, SongConfigType)> stamp = [](auto&&...) {};
  std::function<void(ConfigSpecialSong&, SongConfigType)> stampSpecial = [](auto&&...) {};

  // The four passes over a new main table, in their order.
  std::function<void(ConfigSongData&)> SummarySongID = [](auto&&) {};
  std::function<void(ConfigSongData&)> FixWrongData = [](auto&&) {};
  std::function<void(ConfigSongData&)> FilterCountry = [](auto&&) {};
  std::function<void(ConfigSongData&)> FilterOutTutorialSongs = [](auto&&) {};
  // Then the songs learn of it, or of none.
  std::function<void(const std::shared_ptr<ConfigSongData>&)> cacheSongMainList = [](auto&&) {};

  std::function<void(ConfigArtistAndGenreData&)> SplitArtistAndGenre = [](auto&&) {};
};

// That of this run.
SongTableWork& AskedByConfigManager();
