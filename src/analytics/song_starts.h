#pragma once

#include <unordered_map>

// How many songs the player has started. The session shows it to everybody under its own names.
struct SongStarts {
  bool isPlayingANewSong = false;  // this start is the player's first of the song
  int inThisRun = 0;

  // Kept; one more is counted where that is asked for.
  static int Total(bool addOne);
  static int Unique(bool addOne);
  static int UniqueSpecial();
  static int UniqueNormal();
  static int UniqueRecommended(bool addOne);

  // Songs set up since midnight.
  static int PlayedInDay();
  static void AddPlayedInDay();

  // Plays of a song in this run; each call is one more, save from the result screen.
  int PlaysOf(int song, bool isResultScreen);

 private:
  std::unordered_map<int, int> plays_;
};
SongStarts& songStarts();

// A number among the preferences; `addOne` raises it first.
int CountPreference(const char* key, bool addOne = true);
