/*
 * Decides whether this player gets battle seasons: the app's version has to be allowed and the
 * player needs enough crowns over all songs.
 */
#include "rankings/seasons/battle_ranking_config.h"

#include "base/game_const.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"

DESCRIBE(BattleRankingConfig) {
  field("enable", &BattleRankingConfig::enable);
  field("crown", &BattleRankingConfig::crown);
}

bool BattleRankingConfig::IsEnable() {
  if (!PlayerDataService::IsInstanceValid() || !enable.GetValueGreaterEqualTo(GameConst::VERSION()))
    return false;
  // Adding stops as soon as the threshold is met, so localCrown is no total: with crown 10 and
  // songs of 4, 5 and 6 it ends at 15, whatever follows.
  if (localCrown == 0) {
    for (const auto& [key, record] : Profile().SongData()) {
      if (localCrown >= crown) break;
      if (record) localCrown += std::max(0, record->crown);
    }
  }
  return localCrown >= crown;
}

bool IsBattleRankingOn() {
  return ConfigManager::Instance()
      ->configsFrb->defaultConfig.battleRankConfig.As<BattleRankingConfig>()
      .IsEnable();
}
