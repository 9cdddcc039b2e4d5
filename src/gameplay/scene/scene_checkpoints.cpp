/*
 * Lets a song start from a star reached earlier, by means of a second start tile and a stored star
 * with its score. SetupGame has the tile created first, then CheckAndShowCheckpoint brings the
 * stored entry up to date and hands it to the field; KeepCheckpoint later moves the entry forward.
 * IsShowCheckpoint gates these steps, and where it is false startTileCheckPoint isn't created
 * here, so its users test it.
 */
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/scene/scenes.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start_check_point.h"
#include "playerdata/player_data_service.h"
#include "playlists/model/playlist_manager.h"
#include "session/global_service.h"

// Who finishes a round of a song can start there the next time: beside the start tile stands another one.

namespace {

const CheckpointDataModel* CheckpointOf(const ConfigSongDataItem& song) {
  return Profile().GetSongCheckpoint(song.GetCorrectSongId());
}

// Long tiles pay by their length, and that is the same in a faster round.
float ScaleOfScore() {
  // At a CurrentScale of 2 the factor is 0.5.
  return 1 / GamePlayCore::Instance()->CurrentScale();
}

}  // namespace

bool GamePlaySceneController::InAbTestCheckPoint() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_CHECKPOINT) >= 0;
}

bool GamePlaySceneController::IsShowCheckpoint() {
  return InAbTestCheckPoint() && ConfigManager::Instance()->configsFrb->enableIAP &&
         GlobalService::Instance()->Rules().offersCheckpoint &&
         ABTestManager::Instance()->ABTestNextEvolution().isUsingBooster &&
         !Orvane::Playlist::PlaylistManager::IsPlayingPlaylist();
}

// Goes by the session's song, which OnSet puts there, and not by songItem, which SetupGame sets
// later.
bool GamePlaySceneController::IsShowCheckPointHaveData() {
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  return song && IsShowCheckpoint() && CheckpointOf(*song);
}

void GamePlaySceneController::CreateCheckpointTile(const TileSet& set) {
  if (!IsShowCheckpoint()) return;
  if (set.tileStartCheckPoint) {
    startTileCheckPoint = Instantiate(*set.tileStartCheckPoint, &object());
  } else {
    const Ref<Template> plain = LoadResource<Template>("templates/tiles/TileStartCheckPoint");
    startTileCheckPoint = Instantiate(*plain, &object()).Get<TileStart>();
  }
}

void GamePlaySceneController::CheckAndShowCheckpoint() {
  if (!IsShowCheckpoint()) return;
  PlayerDataService& player = *PlayerDataService::Instance();
  // Some earned their stars before there were checkpoints.
  player.GenerateCheckpointForOldUser(loading->notes(), player.GetSongData(songItem.get()), songItem.get(),
                                      ScaleOfScore(), coreGamePlay->BeginSpeed(), coreGamePlay->tileSizeY);
  // Read after the call above, so that an entry made there is found.
  const CheckpointDataModel* const stored = CheckpointOf(*songItem);
  // The chart may have changed since.
  if (stored && stored->score != ScoreAt(stored->star))
    Profile().SaveSongCheckpoint(songItem->GetCorrectSongId(), ScoreAt(stored->star), stored->star, true);
  // Looked up once more, since the save may have changed the entry.
  coreGamePlay->OnCalculateCheckpointComplete(CheckpointOf(*songItem));
}

int GamePlaySceneController::ScoreAt(int star) const {
  return PlayerDataService::Instance()->GetTotalScoreAtStar(
      star, loading->notes(), ScaleOfScore(), coreGamePlay->BeginSpeed(), coreGamePlay->tileSizeY);
}

void GamePlaySceneController::KeepCheckpoint(int star) {
  if (!IsShowCheckpoint()) return;
  const int reached = TileStartCheckPoint::ClampCheckpointToEndLoop(star);
  const CheckpointDataModel* const stored = CheckpointOf(*songItem);
  // The entry only moves forward: with star 3 stored, reaching 2 or 3 again changes nothing. A
  // missing entry counts as 0.
  if (reached <= (stored ? stored->star : 0)) return;
  Profile().SaveSongCheckpoint(songItem->GetCorrectSongId(), ScoreAt(reached), reached, false);
  // If the clamp turns, say, 5 into 4, then 4 is stored but the field isn't told of a checkpoint.
  if (reached == star) coreGamePlay->OnCheckpointReached(star);
}

void GamePlaySceneController::OnStartFromCheckPoint(int, int) {
  startTile->Hide();
  if (startTileCheckPoint) startTileCheckPoint->Hide();
  // A loop above 0 would make OnGameStarted return before it hides the revive package and logs the
  // start.
  OnGameStarted(0);  // the play begins, though not in its first round
}

void GamePlaySceneController::OnSkipCheckPointOnboardingTooltip(Message&) {
  if (startTileCheckPoint) TileStartCheckPoint::SetSortingLayer(startTileCheckPoint->object(), "TopLayer");
}
