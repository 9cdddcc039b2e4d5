/*
 * Pays out a booster through QuestReward; kinds past SHIELD, and song shards while their test is
 * off, pay nothing.
 */
#include "missions/quest_reward_pack.h"

#include "config/abtest/ab_test_manager.h"

void QuestRewardPack::Reward(const std::string& shard_source) const {
  if (type > QuestRewardType::SHIELD) return;
  if (type == QuestRewardType::SONG_SHARD &&
      !ABTestManager::Instance()->ABTestNextEvolution().isUsingSongShard)
    return;
  QuestReward{type, quantity}.Reward(shard_source);
}
