/*
 * Logs the two game ids held in ConfigManager's configs and describes typeReward; Init
 * dereferences configs, so they must be loaded before it runs.
 */
#include "ads/policy/legacy_video_ads_manager.h"

#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"

DESCRIBE(LegacyVideoAdsManager) {
  field("typeReward", &LegacyVideoAdsManager::typeReward);
}

void LegacyVideoAdsManager::Init() {
  const GameConfigModel& config = *ConfigManager::Instance()->configs;
  LogInfo("Earlier video ads, game id: " + config.unityAndroidID);
  LogInfo("Earlier video ads, game id of the other store: " + config.unityIOSID);
}
