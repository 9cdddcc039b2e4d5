#pragma once

#include <string>

// The catalogue's other source: where its tables and recommendations come from while it is on.
struct KVBConfig {
  std::string recommendAPI, urlTutorial, urlMainSong, urlSongpack, urlArtist, botPos;
  std::string localizeIntro;  // the key of the welcome survey's introduction, or none
  int versionMain = 0, versionTutorial = 0, versionPack = 0, versionArtist = 0;
  int limitRecentID = 0;             // played songs that a recommendation is asked with
  int minSongStartForRecommend = 0;  // songs played before the first
  bool useLongRecommendList = false;
  std::string songLengthToDisplay;  // "full" or "short", in any letter case
  bool forceMotif = false;
  bool removeTile = false;
  bool enable = false;

  // That of this run.
  static const KVBConfig& GetCurrentConfig();
};
