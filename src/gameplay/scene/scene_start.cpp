/*
 * Brings in the tile that a play starts from, explains new tiles before the first tap, and answers
 * each new star with a mood and a checkpoint. CreateStartTile has to run first, since the
 * visibility and lane methods use startTile unchecked. The checkpoint tile is optional, and where
 * it exists it shares the line with the start tile.
 */
#include "charts/midi_generator_new.h"
#include "config/abtest/abtest_controller.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

// The start tile, and the moods that the stars bring.

void GamePlaySceneController::CreateStartTile(const TileSet& set) {
  const Ref<Template> hint = lesson ? lesson->StartTile() : nullptr;
  startTile = hint ? *Instantiate(*hint, &object()).Get<TileStart>() : Instantiate(*set.tileStart, &object());
}

// Before the first tap. The experiment's card takes the place of the start tiles until it is closed.
void GamePlaySceneController::ExplainTiles() {
  const int newTiles = MidiGeneratorNew::played().music_tut;
  if (IsTutorialImproved()) {
    const bool isFirstSong = !PlayerDataService::Instance()->isTutorialDone();
    // The first song gets the card even without new tiles, and passes 0; later songs need a
    // positive count.
    if (!isFirstSong && newTiles <= 0) return;
    SetVisibleStartTile(false);
    tutImprov->ShowTut(isFirstSong ? 0 : newTiles, [self = Ref(this)] {
      if (self) self->SetVisibleStartTile(true);
    });
  } else if (musicTut && newTiles > 0 && !GlobalService::Instance()->isSkipCheckPointOnboarding) {
    musicTut->ShowTut(newTiles, {});
  }
}

void GamePlaySceneController::SetVisibleStartTile(bool visible) {
  startTile->object().SetActive(visible);
  if (!startTileCheckPoint) return;
  SceneObject& checkpoint = startTileCheckPoint->object();
  // The flag is raised before the tile is hidden, so a checkpoint seen active once comes back with
  // the next call for true. One that was never active stays hidden.
  _cacheShowCheckPoint |= checkpoint.IsActive();
  checkpoint.SetActive(visible && _cacheShowCheckPoint);
}

bool GamePlaySceneController::IsTutorialImproved() const {
  return tutImprov && AbtestController::Instance()->GetOptionAb(ABName::AB_TUT_IMPROVEMENT) >= 0;
}

void GamePlaySceneController::setLaneDefault() {
  constexpr int kStartLane = 2, kBesideCheckpoint = 1, kCheckpointLane = 3;
  startTile->ShowAtLane(startTileCheckPoint ? kBesideCheckpoint : kStartLane);
  if (startTileCheckPoint) startTileCheckPoint->ShowAtLane(kCheckpointLane);
}

void GamePlaySceneController::onStarChanged(int star, bool manual) {
  if (!GlobalService::Instance()->Rules().keepsCheckpoint || !songItem) return;
  if (!songItem->IsBlueprint) ChangeBGAB(star);
  if (manual) KeepCheckpoint(star);
}

void GamePlaySceneController::ChangeBGAB(int star) {
  if (ConfigABThemeSelection::RunSelectionTheme() || GlobalService::IsMoodChangeAvailable()) return;
  const std::optional<int> phase = PlayBackground::PhaseOf(star);
  // A star without a phase leaves both the mood and the slice animation as they are.
  if (!phase) return;
  MessageBus::Announce(Message(MessageBusType::MoodChange, *phase));
  if (loading->sliceAnim) loading->sliceAnim->RunPhase(*phase);
}
