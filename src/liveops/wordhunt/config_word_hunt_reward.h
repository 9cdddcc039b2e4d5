#pragma once

#include "config/tables/data_table.h"
#include "playerdata/quest_reward.h"

// A gift of one day in a series of seven; a day may have several.
struct ConfigWordHuntRewardModel {
  int day = 0;  // from 1
  std::string description, mission_type;
  int mission_target = 0;
  std::string reward_type;  // the name of a QuestRewardType
  int reward_value = 0;
};

class ConfigWordHuntReward : public GConfigDataTable<ConfigWordHuntRewardModel> {
 public:
  ConfigWordHuntReward() : GConfigDataTable("ConfigWorldHuntReward") {}
  void OnDataLoaded() override;
  std::vector<QuestReward> GetRewardsByDay(int day) const;  // in the table's order

  // The game's own, or a newer one that was fetched.
  static const ConfigWordHuntReward& Present();
};
