/*
 * Reads and raises the best result of a song, with the rules of the play mode deciding where it
 * lives: the week's best, the profile, or the store for local songs. BeginRecord creates the
 * record with zeros, and KeepBest later compares a finished run with it. Both write through
 * KeepWithSong, except for the week's best.
 */
#include "session/own_best.h"

#include "catalogue/songs/local_song.h"
#include "playerdata/play_rules.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "session/global_service.h"
#include "session/run_result.h"
#include "session/session_questions.h"

namespace {

// Answers whether anything is new.
bool KeepWithSong(const ConfigSongDataItem& song, int crowns, int stars, int score, bool isOpenedByAd) {
  if (song.GetTypeData() == ItemSongType::LOCAL_SONG)
    return LocalSong::Instance().UpdateSongData(song.id, crowns, stars, score, isOpenedByAd);
  return Profile().UpdateSongDataScore(song.id, crowns, stars, score, isOpenedByAd, song.qrdID);
}

}  // namespace

std::shared_ptr<PlayerSongModel> OwnBest(const ConfigSongDataItem* song, GAME_PLAY_MODE mode) {
  // The week's best goes first if a mode has both rules.
  if (song && RulesOf(mode).keepsBestOfWeek) return AskedBySession().bestOfWeek(song->id);
  const auto best = RulesOf(mode).keepsBest ? PlayerDataService::Instance()->GetSongData(song) : nullptr;
  // Older records know no score with a multiplier.
  if (best && best->scoreMult == 0) best->scoreMult = std::max(best->score, 0);
  return best;
}

std::shared_ptr<PlayerSongModel> OwnBestOfPlay() {
  GlobalService& session = *GlobalService::Instance();
  return OwnBest(session.CurrentSongPlay().get(), session.playmode);
}

int ScoreOf(const std::shared_ptr<PlayerSongModel>& best) {
  if (!best) return 0;
  return std::max(AskedByProfile().isUsingMultiplier() ? best->scoreMult : best->score, 0);
}

void BeginRecord(const ConfigSongDataItem& song, bool isOpenedByAd) {
  PlayerDataService& player = *PlayerDataService::Instance();
  const auto record = player.GetSongData(&song);
  // The zeros claim no result. An ad reward noted earlier is passed on, so that a later start
  // without an ad doesn't drop it.
  KeepWithSong(song, 0, 0, 0, isOpenedByAd || (record && record->isWatchRewarded));
  player.Save();
}

void KeepBest(RunResult& run) {
  const PlayRules& rules = RulesOf(run.mode);
  if (!rules.keepsBest && !rules.keepsBestOfWeek) return;
  const auto best = OwnBest(run.song.get(), run.mode);
  // This has to be read before the best is raised below, or it would already hold the new score.
  run.bestBefore = ScoreOf(best);
  run.isNewBest = rules.keepsBestOfWeek
                      ? AskedBySession().keepBestOfWeek(run)
                      : KeepWithSong(*run.song, run.crowns, run.stars, run.score, best && best->IsAdReward());
}
