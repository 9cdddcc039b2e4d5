/*
 * Turns a finished run into lasting changes of the profile and then reports it. A run that is over
 * and has a song is first completed with the level and experience before and after, its best is
 * kept, and its rewards are paid. The result is then frozen as shared constant data and remembered
 * as the last run. Only a run that is over goes on to be announced, saved and ranked.
 */
#include "gameplay/scoring/run_booking.h"

#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "base/game_const.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/play_rules.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rankings/songs/level_ranking_service.h"
#include "session/own_best.h"

namespace {

// Who never opened a song with an advert is offered a pack of songs after some free ones.
void CountTowardsSongPack(PlayerDataModel& profile) {
  const auto& feature = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongPackReward;
  if (!feature.IsEnabled() || profile.IsUnlockSongByRewardAds()) return;
  // The count is raised before the offer is decided, so the decision includes this song.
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
  // The exchange empties the seconds gathered since the last booking, so they can't be added
  // twice.
  const float seconds = kept.GetFloat(kSecondsPlayed, 1) + std::exchange(newSeconds, 0.0f);
  kept.SetFloat(kSecondsPlayed, seconds);
  Orvane::Utils::AnalyticsHelper::Instance().AddFirebaseUserProperties("TimeSP", ToText(seconds));
}

// What else comes with a run whose best is kept with the song.
void NoteSong(PlayerDataModel& profile, const RunResult& run) {
  const ConfigSongDataItem& song = *run.song;
  if (whoPlays().IsGrownUp()) profile.SetLastSongPlayNewID(song.id, song.qrdID);
  // A local song is noted as the last one played, but is neither synced nor counted towards the
  // pack.
  if (song.GetTypeData() == ItemSongType::LOCAL_SONG) return;
  if (run.isNewBest) CloudSync::SyncLocalData();
  if (whoPlays().IsGrownUp()) CountTowardsSongPack(profile);
}

}  // namespace

void BookRun(RunResult run) {
  const bool isOver = run.end != RunEnding::Restarted && run.end != RunEnding::TrialOver;
  // A restart or the end of a trial leaves automatic play as it was.
  if (isOver) GameConst::Now().isPlayAuto = false;
  if (isOver && run.song) {
    PlayerDataService& player = *PlayerDataService::Instance();
    PlayerDataModel& profile = Profile();
    const PlayRules& rules = RulesOf(run.mode);
    // Read before the steps that may raise them; the second reading below follows those steps.
    run.levelBefore = profile.Level();
    run.experienceBefore = profile.xp;
    // Has to be asked now, because the end of this function marks the tutorial as done on the
    // strength of this answer.
    run.isFirst = !player.isTutorialDone();
    KeepBest(run);
    if (rules.keepsBest) NoteSong(profile, run);
    if (rules.countsAsPlayed) profile.MarkSongPlayed(run.song->id);
    run.level = profile.Level();
    run.experience = profile.xp;
    if (run.coins > 0) player.AddCoin(run.coins);
    if (run.diamonds > 0) player.AddRuby(run.diamonds);
    profile.boxes += run.boxes;
    profile.NeedSave();
    CountRun(run);
    if (run.isNewBest) MessageBus::Announce(Message(MessageBusType::UserDataChanged));
  }
  // The run is moved away here, so everything after this reads the booked copy.
  const auto booked = std::make_shared<const RunResult>(std::move(run));
  BookLastRun(booked);
  // A run that is over but has no song gets past this too, without any of the profile changes
  // above.
  if (!isOver) return;
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::RunBooked, booked));
  PlayerDataService::Instance()->ForceSave(true);
  if (booked->isFirst) PlayerDataService::Instance()->SetIsTutorialDone(true);
  LevelRankingService::Instance()->TakeRun(*booked);
}
