#include "gameplay/scoring/run_booking.h"

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "playerdata/player_data_service.h"

namespace {

// The song's best score, its stars and crowns, and the experience that they bring.
void BookRecord(PlayerDataModel& profile, RunResult& run) {
  const ConfigSongDataItem& song = *run.song;
  if (!ABTestManager::Instance()->IsInKidMode()) profile.SetLastSongPlayNewID(song.id, song.qrdID);
  const auto record = PlayerDataService::Instance()->GetSongData(&song);
  if (record)
    run.bestBefore = std::max(AskedByProfile().isUsingMultiplier() ? record->scoreMult : record->score, 0);
  run.isNewBest = profile.UpdateSongDataScore(song.id, run.crowns, run.stars, run.score,
                                              record && record->IsAdReward(), song.qrdID);
}

// Battles, weekly songs and themes on trial keep no records with the songs.
bool KeepsRecord(GAME_PLAY_MODE mode) {
  return mode != GAME_PLAY_MODE::ONLINE && mode != GAME_PLAY_MODE::WEEKLY_CHALLENGE &&
         mode != GAME_PLAY_MODE::TRIALTHEMES;
}

}  // namespace

void BookRun(RunResult run) {
  const bool isOver = run.end != RunEnding::Restarted;
  if (isOver && run.song) {
    PlayerDataService& player = *PlayerDataService::Instance();
    if (KeepsRecord(run.mode)) BookRecord(player.GetPlayerData(), run);
    player.GetPlayerData().MarkSongPlayed(run.song->id);
    player.Save();
  }
  const auto booked = std::make_shared<const RunResult>(std::move(run));
  BookLastRun(booked);
  if (isOver) MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::RunBooked, booked));
}
