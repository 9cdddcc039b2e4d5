#pragma once

#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/abtest_controller.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

// A small catalogue: songs 1 to 10 with the content ids "c1" to "c10", of artists "even" and "odd".
struct ProfileSongs {
  std::vector<SongRow> rows;

  ProfileSongs() {
    for (int id = 1; id <= 10; ++id) {
      auto row = std::make_shared<ConfigSongDataItem>();
      row->id = id;
      row->qrdID = "c" + std::to_string(id);
      row->songName = "Song " + std::to_string(id);
      row->artistId = id % 2 ? "odd" : "even";
      row->SetTypes_S(SongTypes::LEVEL);
      rows.push_back(row);
    }
    Fill();
  }
  // Again after a restart.
  void Fill() {
    AskedByProfile().mainSongs.Anew() = [this] { return &rows; };
    AskedByProfile().popularSongs.Anew() = [this] { return &rows; };
    AskedByProfile().findSong.Anew() = [this](std::string_view id) -> SongRow {
      for (const SongRow& row : rows) {
        if (row->IdToString() == id || row->qrdID == id) return row;
      }
      return nullptr;
    };
  }
  const ConfigSongDataItem* operator[](int id) const {
    return AskedByProfile().findSong(std::to_string(id)).get();
  }
  std::string Order() const {
    std::string order;
    for (const SongRow& row : rows) order += row->IdToString() + " ";
    return order;
  }
};

// The player is in the test that offers it, and has turned it on: the child's songs are in.
inline void SetKidMode(bool on) {
  const auto test = std::make_shared<AbTestModel>();
  test->abName = "AB_KID_MODE";
  AbtestController::Instance()->listAllAbtestModel = {test};
  preferences().SetInt("PREF_KID_MODE", on);
  whoPlays().areChildsSongsIn = on;
}

inline PlayerDataService& Service() {
  return *PlayerDataService::Instance();
}
