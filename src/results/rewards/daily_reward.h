#pragma once

#include <optional>

#include "catalogue/songs/config_song_data.h"

// What a day of the calendar gives. Of several things the first counts: coins, diamonds, a song.
struct ConfigDailyRewardModel {
  int day = 0;  // from 1
  int coin = 0, diamond = 0, song = 0, hightlight = 0, continue_item = 0;

  bool isHighLight() const { return hightlight > 0; }
  bool isSong() const { return song > 0; }
  bool isDiamond() const { return diamond > 0; }
  bool isCoin() const { return coin >= 1 && coin <= 99; }
  bool isBigCoin() const { return coin > 99; }
};

class ConfigDailyReward : public GConfigDataTable<ConfigDailyRewardModel> {
 public:
  ConfigDailyReward() : GConfigDataTable("ConfigDailyReward") {}
  void OnDataLoaded() override { RebuildIndexField<int>("day"); }
  const std::vector<Row>& GetTotalReward() const { return records; }
  Row GetDailyRewardWithDay(int day) const { return FindRecordByIndex("day", day); }  // or none
};

// The present table; that of the game while no other has come.
std::shared_ptr<const ConfigDailyReward> DailyRewardTable();

// The day that can be claimed, or today's once it is.
int DailyRewardDay();

// What that day gives this player. A day of a song gives what the one before it did, from the second round on
// and to a player who has all songs.
std::optional<ConfigDailyRewardModel> DailyRewardOf(int day);

// Gives what the present day has, once. The song, if it was one.
ConfigSongData::Row ClaimDailyReward();
