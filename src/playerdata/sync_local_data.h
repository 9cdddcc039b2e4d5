#pragma once

#include <climits>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/json.h"
#include "engine/data/ordered_map.h"
#include "engine/time/date.h"
#include "playerdata/local_rank_bm_data.h"

// Songs that a player got for watching ads between plays.
struct RewardSongData {
  struct SongID {
    int id = 0;
    std::string qrdId;
  };
  int CurrentWatched = 0;     // ads towards the next song
  int CurrentDailyClaim = 0;  // songs on the day that follows
  int DayOfYear = 0, Year = 0;
  std::vector<int> SongRewarded;  // by older versions
  std::vector<SongID> SongRewardedNew;
};

// The tiles and the theme that the player chose, and what was done for others.
struct ShopData {
  struct ShopItemProgress {
    int itemId = 0;
    int progressAmount = 0;  // videos watched for it, or kGivenInFull
  };
  static constexpr int kGivenInFull = INT_MAX;
  int currentTileId = 101, currentThemeId = 201;
  std::vector<ShopItemProgress> shopItemProgress;

  int GetItemProgress(int itemId) const;  // 0 without any
  // Both save the profile at once.
  void UpdateProgressAd(int itemId);
  void ForceFullUnlock(int itemId);
  // The share of that many videos, in steps of a tenth.
  float GetProgressInPercentage(int itemId, int amount) const;

 private:
  int& Progress(int itemId);
};

// How many videos were watched for a song that opens after several.
struct VideoAdsSongUnlock {
  engine::OrderedMap<std::string, int> counts;

  int SetVideoWatched(std::string_view songId) { return ++counts[songId]; }
};

// Players whose chat isn't shown, each by the id of a device or an account.
struct MuteUser {
  std::vector<std::string> listUserIdMuted;

  bool CheckUserMute(std::string_view userId, std::string_view deviceId) const;
  void AddUserMute(const std::string& id);
  void RemoveUserMute(std::string_view userId, std::string_view deviceId);
};

// The part of the profile that younger features keep. Its members' names are keys of the file.
struct SyncLocalData {
  std::vector<std::string> songFirstPlayed;  // content ids
  int64_t current_game_time = 0;             // ticks
  std::optional<::RewardSongData> RewardSongData;
  std::optional<ShopData> shopData;
  int CurrentSongShard = 0, CurrentDailyShard = 0;
  engine::LocalTime LastDate;  // the day of the daily ones
  int& ShardsOfToday();
  // A day of the word hunt has won songs, which the player hasn't collected yet. Those that are given are
  // named here.
  bool wordHuntReward = false;
  int wordHuntCycle = 0;
  std::vector<std::string> wordHuntSongs;
  int wordHuntDiamonds = 0;
  VideoAdsSongUnlock CountVideoAdsSongUnlock;
  std::optional<LocalRankBMData> battleModeRanking;
  MuteUser muteUser;

  engine::Json unknown;  // members of the file that this version doesn't know
};

// Makes sure that the player's reward songs are counted.
struct JsonSaveSystemForAdRewardSong {
  JsonSaveSystemForAdRewardSong();
};
