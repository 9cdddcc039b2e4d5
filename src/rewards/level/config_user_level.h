#pragma once

#include <string>

#include "config/tables/data_table.h"

struct ConfigUserLevelItem {
  int level = 0;
  int expTotal = 0, expNextToLevelUp = 0;
  int rewardCoin = 0, rewardRuby = 0;  // coins and diamonds
  std::string rewardSong;
  int maxTurn = 15;
};

// What each level of a player asks for and gives.
class ConfigUserLevel : public GConfigDataTable<ConfigUserLevelItem> {
 public:
  ConfigUserLevel() : GConfigDataTable("ConfigUserLevel") {}
  Row GetConfigUserByLevel(int level) const { return FindRecordByIndex("level", level); }  // or none
  int GetMaxLevelInConfig() const;
  void OnDataLoaded() override { RebuildIndexField<int>("level"); }
};
