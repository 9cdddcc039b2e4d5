#pragma once

#include <vector>

#include "config/tables/data_table.h"
#include "playerdata/player_data_service.h"

// ---- What levels bring, once each

struct ConfigLevelRewardModel {
  int level = 0;
  int diamond = 0, coin = 0;
  int song = 0;  // its number, or none
  int continue_item = 0;
};

// In the order of the levels.
class ConfigLevelReward : public GConfigDataTable<ConfigLevelRewardModel> {
 public:
  ConfigLevelReward() : GConfigDataTable("ConfigLevelReward") {}
  void OnDataLoaded() override;

  Row GetLevelRewardByLevel(int level) const { return FindRecordByIndex("level", level); }  // or none
  // All levels with a reward.
  const std::vector<int>& GetDataLevel() const { return data; }
  int GetTotalRByLevel(int lvl) const;        // how many of them are reached
  int GetTotalRewardUnlocked(int lvl) const;  // and wait for the player
  // Of the first that lists still show; older ones that were claimed go.
  int GetIndexBycacheLevelItemRewardShow(int lvl) const;
  int GetDistanBetweenLevel(int targetLevel, int otherLevel) const;
  // The first that waits for the player, else the next to reach, else the last; none in an empty table.
  Row NextFor(int lvl) const;

 private:
  std::vector<int> data;
};

// What a level's gift brings this player. Who has its song already gets diamonds in its place. None: this
// level has no gift.
std::optional<LevelGift> GiftOfLevel(int level);
// Gives it, once; none: it isn't due.
std::optional<LevelGift> TakeGiftOfLevel(int level);

// ---- What days bring

struct ConfigDailyRewardModel {
  int day = 0;  // from 1
  int coin = 0, diamond = 0;
  int song = 0;  // above 0: some song
  int hightlight = 0;
  int continue_item = 0;

  bool isHighLight() const { return hightlight > 0; }
  bool isSong() const { return song > 0; }
  bool isDiamond() const { return diamond > 0; }
  bool isCoin() const { return coin > 0 && coin < 100; }
  bool isBigCoin() const { return coin >= 100; }
};

class ConfigDailyReward : public GConfigDataTable<ConfigDailyRewardModel> {
 public:
  ConfigDailyReward() : GConfigDataTable("ConfigDailyReward") {}
  void OnDataLoaded() override { RebuildIndexField<int>("day"); }

  const std::vector<Row>& GetTotalReward() const { return records; }
  Row GetDailyRewardWithDay(int day) const { return FindRecordByIndex("day", day); }  // or none
  // What a day brings. In a later round of the calendar a song's day brings the same as the day before it,
  // and diamonds while no song is left to win. It keeps its number and its colour.
  ConfigDailyRewardModel GiftOf(const ConfigDailyRewardModel& row, bool isFirstRound, bool hasSongs) const;
};
