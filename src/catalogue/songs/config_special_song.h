#pragma once

#include <optional>

#include "catalogue/songs/config_song_data_item.h"
#include "config/holder/song_table_work.h"
#include "config/tables/data_table.h"

// A song that is offered on its own, in some countries.
struct ConfigSpecialSongItem {
  int index = 0;  // its place among them
  int id = 0;
  std::string name, author;
  std::string type;  // how it is unlocked
  int value = 0;
  std::string country;  // "all", or codes in lower case: "vn,th"
  int isLocal = 0, versionMidi = 0, versionMP3 = 0;
  std::string midiURL, mp3URL, previewURL;
  int isCrypto = 0;
  float speedIncreaseLoop = 0;
  std::string songTrackClip, songTrackSpeed;
  int beginDistanceBySecond = 0, startDistance = 0;
  int category = 0;
  std::string actionPhase;
  bool isChangePitch = false;
  std::string coverURL, qrdID;

  bool SongIsContry(std::string_view countryCode) const;
  // The same as a song of the catalogue; one object each time.
  const std::shared_ptr<ConfigSongDataItem>& GetSongItem() const;

 private:
  mutable std::shared_ptr<ConfigSongDataItem> songItemModel_;
};

class ConfigSpecialSong : public GConfigDataTable<ConfigSpecialSongItem> {
 public:
  ConfigSpecialSong() : GConfigDataTable("ConfigSpecialSong") {}
  SongConfigType mSongType = SongConfigType::Special;

  void OnDataLoaded() override { RebuildIndexField<int>("id"); }
  // All of these are for the player's country.
  const std::vector<Row>& GetSongSpecialDataItems();  // by their index
  std::vector<std::shared_ptr<ConfigSongDataItem>> GetFavoriteSongs() const;
  Row GetSongDataById(int id) const;
  // Enters them into the summary, over songs of other tables.
  void SummarySongID();

 private:
  std::vector<Row> OfThisCountry() const;
  std::optional<std::vector<Row>> sortedList_;
};
