#pragma once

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
