#pragma once

#include "catalogue/songs/config_song_data_item.h"

// The shards that a battle brings, and the song that a full set becomes.
class ResultSongShardSystem {
 public:
  using Song = std::shared_ptr<ConfigSongDataItem>;

  ResultSongShardSystem();                // before they are added
  static std::vector<Song> SongsToWin();  // those that the player lacks
  // Turns a full set into a song, in one save. One a battle.
  void SaveSong();

  int Before() const { return before_; }
  static int Held();
  static int Needed();
  const Song& songData() const { return songData_; }  // or none

 private:
  int before_;
  Song songData_;
};
