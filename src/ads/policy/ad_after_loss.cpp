#include "ads/policy/ad_after_loss.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "session/global_service.h"

bool IsAdAfterLossTooSoon() {
  return ConfigManager::Instance()->configsFrb->ad_song_fail.isFSAdType() &&
         !GlobalService::Instance()->isShowFSAdsEndGameMode();
}
