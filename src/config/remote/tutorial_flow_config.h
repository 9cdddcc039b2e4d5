#pragma once

#include <string>
#include <vector>

// How a new player is led into the game: configsFrb->tutorialFlow().
struct TutorialFlowConfig {
  bool genreSelect = false;   // by the music they like
  bool newSong1m = false;     // with songs from the table of tutorial songs
  bool phases = false;        // the first song teaches in phases
  bool freeRecmd = false;     // with songs to choose from, free
  bool skipTutorial = false;  // without the lesson in the field
  bool freeRevive = false;
  int resultScreen = 0;  // which buttons the first result has

  // The song list changes with what the player chose.
  bool NeedRearrange() const { return genreSelect || freeRecmd; }
};

// Songs to begin with, under a name: configsFrb->TutSongList<TutorialSongList>().
struct TutorialSongList {
  int id = 0;
  std::string name;
  std::vector<int> song_ids;
};

// How much a new player may choose: configsFrb->sr_config_.As<sr_config>().
struct sr_config {
  int minArtistSelect = 0, maxArtistSelect = 0;
  int minGenreSelect = 0, maxGenreSelect = 0;
  int isBlockLevelUp = 0;
  int NumberArtistDefault = 0, MaxArtistExpand = 0;
  int TutResult = 0;
  float TutResultTimer = 15;  // seconds
  int NumberDaysFreeDailyMix = 2;
  int NotiDay = 0;
  int totalUnlockSongs = 3, totalLockSongs = 2;
};
