#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/tile_start.h"
#include "session/global_service.h"

// The start tile, and the moods that the stars bring.

void GamePlaySceneController::CreateStartTile(const TileSet& set) {
  const Ref<Template> hint = lesson ? lesson->StartTile() : nullptr;
  startTile = hint ? *Instantiate(*hint, &object()).Get<TileStart>() : Instantiate(*set.tileStart, &object());
}

void GamePlaySceneController::setLaneDefault() {
  constexpr int kStartLane = 2, kBesideCheckpoint = 1, kCheckpointLane = 3;
  startTile->ShowAtLane(startTileCheckPoint ? kBesideCheckpoint : kStartLane);
  if (startTileCheckPoint) startTileCheckPoint->ShowAtLane(kCheckpointLane);
}

void GamePlaySceneController::onStarChanged(int star, bool manual) {
  const GAME_PLAY_MODE mode = GlobalService::Instance()->playmode;
  if ((mode != GAME_PLAY_MODE::NORMAL && mode != GAME_PLAY_MODE::TRIALTHEMES) || !songItem) return;
  if (!songItem->IsBlueprint) ChangeBGAB(star);
  if (manual) KeepCheckpoint(star);
}

void GamePlaySceneController::ChangeBGAB(int star) {
  if (ConfigABThemeSelection::RunSelectionTheme() || GlobalService::IsMoodChangeAvailable()) return;
  const std::optional<int> phase = PlayBackground::PhaseOf(star);
  if (!phase) return;
  MessageBus::Announce(Message(MessageBusType::MoodChange, *phase));
  if (sliceAnim) sliceAnim->RunPhase(*phase);
}
