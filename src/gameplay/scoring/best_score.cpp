/*
 * Reads the current song's record and returns its multiplied score if a multiplier is in use and
 * that score is above 0, otherwise the plain one; without song or record it is 0.
 */
#include "gameplay/scoring/best_score.h"

#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "session/global_service.h"

int BestScoreOfPlay() {
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  const auto record = song ? PlayerDataService::Instance()->GetSongData(song.get()) : nullptr;
  if (!record) return 0;
  return AskedByProfile().isUsingMultiplier() && record->scoreMult > 0 ? record->scoreMult : record->score;
}
