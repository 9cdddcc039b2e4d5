/*
 * Holds the settings of single experiments as plain structs, whose initial values stand until
 * others are filled in. The fields get their outside names in ab_options.cpp, so a new one needs a
 * line there too. Only the red tile data has logic of its own, a sorted view of its list.
 */
#pragma once

#include <string>
#include <vector>

// What the options of single experiments carry.

struct AbTestNextEvolution {
  bool isUsingMultiplier = false, isUsingMission = false, isUsingLeaderboard = false;
  bool isUsingResultScreen = false, isUsingReviveScreen = false, isUsingBooster = false;
  bool isUsingTournament = false, isUsingEmoticon = false, isUsingSpectator = false;
  bool isUsingCustomMatch = false, isUsingSongShard = false;
  // Four entries to begin with, but a list filled in from outside may have another length, so
  // check the size before indexing.
  std::vector<int> shardClaimPerRank = {4, 3, 2, 1};
  int shardClaim = 0, unlockShard = 0, dailyShard = 0, maxSongResult = 0;
};

struct ABTestPlaylist {
  std::vector<std::string> giftedSongIds;
};

struct ABTestWordHunt {
  bool enabled = false;
  std::string linkUrl;
  int numSongs = 0, hourPush = 0;
  std::vector<std::string> words;
};

struct ABPerfectLineOptimization {
  int numSongsToOnboardingAP = 3;
  bool alwaysShowOnboardingSetting = true;
};

struct ABCosmeticShop {
  bool enable = false;
  int idRewardTile = 0, idRewardTheme = 0;  // 0: none
  int requiredME = 0;                       // songs started before the reward is offered
  int version = 0;                          // of the file at `url`
  std::string url;
};

struct AbConfigUrlModel {
  std::string songDataUrl, levelDataUrl, questDataUrl, gachaDataUrl, levelRewardDataUrl, dailyBonusDataUrl;
};

struct AbTestCheckPointModel {
  std::vector<int> DiamondForStartCheckPoint = {5, 20, 50};
  // Four entries against the three numbers above, so one index doesn't fit both lists.
  std::vector<std::string> CheckPointQueuePerDay = {"rewarded", "rewarded", "diamond", "diamond"};
};

struct AbTestRedTileData {
  std::string songDataUrl;
  std::vector<std::string> config;  // each a number, ":" and more

  std::vector<std::string> Config() const;  // the highest number first
};
