#include "gameplay/scoring/run_booking.h"

#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "catalogue/songs/local_song.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/player_data_service.h"

namespace {

// Who never opened a song with an advert is offered a pack of songs after some free ones.
void CountTowardsSongPack(PlayerDataModel& profile) {
  const auto& feature = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongPackReward;
  if (!feature.IsEnabled() || profile.IsUnlockSongByRewardAds()) return;
  profile.SetTotalFreeSongPlayedContinues(profile.TotalFreeSongPlayedContinues() + 1);
  profile.SetIsUserInOfferSongPackReward(
      feature.Config()->CanOfferSongPackReward(profile.TotalFreeSongPlayedContinues()));
}

// What analytics know of a player over all runs.
void CountRun(const RunResult& run) {
  Preferences& kept = preferences();
  constexpr const char* kEnoughNotes = "BADPERCENT";
  if (kept.GetText(kEnoughNotes).empty() &&
      run.perfect + run.good + run.bad >= ConfigManager::Instance()->configsFrb->numNotesStartAnalytic)
    kept.SetText(kEnoughNotes, "NOTED");
  constexpr const char* kSecondsPlayed = "INC_TIME_GAMEPLAY";
  float& newSeconds = CantrelGameplayData::Instance()->timeInGamePlay;
  const float seconds = kept.GetFloat(kSecondsPlayed, 1) + std::exchange(newSeconds, 0.0f);
  kept.SetFloat(kSecondsPlayed, seconds);
  Orvane::Utils::AnalyticsHelper::Instance().AddFirebaseUserProperties("TimeSP", ToText(seconds));
}

// The song's best score, its stars and crowns, and the experience that they bring.
void BookRecord(PlayerDataModel& profile, RunResult& run) {
  const ConfigSongDataItem& song = *run.song;
  if (!ABTestManager::Instance()->IsInKidMode()) profile.SetLastSongPlayNewID(song.id, song.qrdID);
  const auto record = PlayerDataService::Instance()->GetSongData(&song);
  if (record)
    run.bestBefore = std::max(AskedByProfile().isUsingMultiplier() ? record->scoreMult : record->score, 0);
  const bool isFromAd = record && record->IsAdReward();
  if (song.GetTypeData() == ItemSongType::LOCAL_SONG) {
    run.isNewBest = LocalSong::Instance().UpdateSongData(song.id, run.crowns, run.stars, run.score, isFromAd);
    return;
  }
  run.isNewBest =
      profile.UpdateSongDataScore(song.id, run.crowns, run.stars, run.score, isFromAd, song.qrdID);
  if (run.isNewBest) CloudSync::SyncLocalData();
  CountTowardsSongPack(profile);
}

// Battles and weekly songs keep no records with the songs.
bool KeepsRecord(GAME_PLAY_MODE mode) {
  return mode != GAME_PLAY_MODE::ONLINE && mode != GAME_PLAY_MODE::WEEKLY_CHALLENGE;
}

}  // namespace

void BookRun(RunResult run) {
  const bool isOver = run.end != RunEnding::Restarted && run.end != RunEnding::TrialOver;
  if (isOver && run.song) {
    PlayerDataService& player = *PlayerDataService::Instance();
    run.levelBefore = player.GetPlayerData().Level();
    if (KeepsRecord(run.mode)) BookRecord(player.GetPlayerData(), run);
    player.GetPlayerData().MarkSongPlayed(run.song->id);
    run.level = player.GetPlayerData().Level();
    if (run.coins > 0) player.AddCoin(run.coins);
    if (run.diamonds > 0) player.AddRuby(run.diamonds);
    player.Save();
    CountRun(run);
    if (run.isNewBest) MessageBus::Announce(Message(MessageBusType::UserDataChanged));
  }
  const auto booked = std::make_shared<const RunResult>(std::move(run));
  BookLastRun(booked);
  if (isOver) MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::RunBooked, booked));
}
