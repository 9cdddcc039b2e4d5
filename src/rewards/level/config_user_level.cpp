/*
 * Names the fields that are read for a level's row, and finds the highest level by scanning the
 * rows, so their order doesn't matter and an empty table gives 0.
 */
#include "rewards/level/config_user_level.h"

DESCRIBE(ConfigUserLevelItem) {
  field("level", &ConfigUserLevelItem::level);
  field("expTotal", &ConfigUserLevelItem::expTotal);
  field("expNextToLevelUp", &ConfigUserLevelItem::expNextToLevelUp);
  field("rewardCoin", &ConfigUserLevelItem::rewardCoin);
  field("rewardRuby", &ConfigUserLevelItem::rewardRuby);
  field("rewardSong", &ConfigUserLevelItem::rewardSong);
}

int ConfigUserLevel::GetMaxLevelInConfig() const {
  int level = 0;
  for (const Row& row : records) level = std::max(level, row->level);
  return level;
}
