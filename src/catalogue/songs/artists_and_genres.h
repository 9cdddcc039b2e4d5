#pragma once

#include <map>
#include <string>

#include "config/tables/data_table.h"

// An artist or a genre.
struct ConfigArtistAndGenreItem {
  int ID = 0;
  std::string ArtistName, CoverURL;
  int Priority = 0, Position = 0;

  bool IsArtist() const { return ID > 20000; }
};

class ConfigArtistAndGenreData : public GConfigDataTable<ConfigArtistAndGenreItem> {
 public:
  ConfigArtistAndGenreData() : GConfigDataTable("ConfigArtistData") {}
  std::map<int, Row> ListArtistItem, ListGenreItem;

  void OnDataLoaded() override { RebuildIndexField<int>("ID"); }
  Row GetQuestItemById(int id) const { return isEmpty() ? nullptr : FindRecordByIndex<int>("ID", id); }
  void SplitArtistAndGenre();  // of two rows with one id the first counts
};

// A genre as the discovery screens show it.
struct GenreDataModel {
  std::string genre, name, path;
  int pos = 0;
};

// The covers of song cards without one of their own.
struct SongTypeABName {
  static constexpr const char* typesSongABName[] = {
      "songlist/cover|piano_premium", "songlist/cover|piano",          "songlist/cover|band_premium",
      "songlist/cover|band",          "songlist/cover|guitar_premium", "songlist/cover|guitar",
      "songlist/cover|piano_album",   "songlist/cover|band_album",     "songlist/cover|guitar_album",
      "songlist/cover|avatar_vip"};
};
