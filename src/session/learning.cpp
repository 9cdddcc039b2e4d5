/*
 * Answers yes only while the tutorial is unfinished and the remote tutorial flow asks for phases.
 */
#include "session/learning.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "playerdata/player_data_service.h"

bool IsLearningInPhases() {
  return !PlayerDataService::Instance()->isTutorialDone() &&
         ConfigManager::Instance()->configsFrb->tutorialFlow().phases;
}
