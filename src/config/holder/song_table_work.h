#pragma once

#include <cstdint>
#include <memory>

#include "base/bus/question.h"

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
  Question<std::shared_ptr<ConfigSongDataSummary>()> newSummary = [] { return nullptr; };
  Question<std::shared_ptr<ConfigCosmeticsShop>()> newCosmeticsShop = [] { return nullptr; };

  // Notes in the table which kind it is.
  Question<void(ConfigSongData&, SongConfigType)> stamp = [](auto&&...) {};
  Question<void(ConfigSpecialSong&, SongConfigType)> stampSpecial = [](auto&&...) {};

  // The four passes over a new main table, in their order.
  Question<void(ConfigSongData&)> SummarySongID = [](auto&&) {};
  Question<void(ConfigSongData&)> FixWrongData = [](auto&&) {};
  Question<void(ConfigSongData&)> FilterCountry = [](auto&&) {};
  Question<void(ConfigSongData&)> FilterOutTutorialSongs = [](auto&&) {};
  // Those of its songs that music notes open, as a table of their own, or none.
  Question<std::shared_ptr<ConfigSongData>(const ConfigSongData&)> shardSongs = [](auto&&) {
    return nullptr;
  };
  // Then the songs learn of it, or of none.
  Question<void(const std::shared_ptr<ConfigSongData>&)> cacheSongMainList = [](auto&&) {};

  Question<void(ConfigArtistAndGenreData&)> SplitArtistAndGenre = [](auto&&) {};
};

// That of this run.
SongTableWork& AskedByConfigManager();
