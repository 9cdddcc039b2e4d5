#include "gameplay/scene/game_play_scene_controller.h"

// What follows a loss.

bool GamePlaySceneController::SetUpRevive() {
  return false;
}

void GamePlaySceneController::ProgressWhenGameLose() {
  constexpr double kLossShown = 1;  // seconds
  CallLater(kLossShown, [this] { EndGame("saga_failed"); }, {.owner = this, .gameTime = true});
}

void GamePlaySceneController::OnGameResumed() {}
