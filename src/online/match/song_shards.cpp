/*
 * Books the shards earned in a quick match into the player's profile and saves it at once, unless
 * the room is custom, the rule is off or no song is left to win.
 */
#include "analytics/analytics_helper.h"
#include "config/abtest/ab_test_manager.h"
#include "online/match/match_result.h"
#include "online/result/result_song_shard_system.h"
#include "playerdata/player_data_service.h"

// A quick match brings shards of a song, so many a day, and turns a full set into its song on any day.
void MatchLink::RewardShard(MatchResult& result, int position) const {
  const AbTestNextEvolution& rules = ABTestManager::Instance()->ABTestNextEvolution();
  if (IsCustomRoom() || !rules.isUsingSongShard) return;
  result.Init(position);
  if (ResultSongShardSystem::SongsToWin().empty()) return;
  PlayerDataModel& profile = Profile();
  SyncLocalData& held = profile.SyncLocalData();
  if (int& today = held.ShardsOfToday(); today < rules.dailyShard) {
    const size_t place = size_t(position);
    const int forPlace = place < rules.shardClaimPerRank.size() ? rules.shardClaimPerRank[place] : 0;
    // What a full shardClaim would exceed the day's limit by is taken off the place's share. With
    // a limit of 10, a claim of 5 and 8 today, 3 is too much, so a place worth 4 yields 1.
    const int beyond = std::max(0, today + rules.shardClaim - rules.dailyShard);
    const int gained = std::max(forPlace - beyond, 0);
    held.CurrentSongShard += gained;
    today += gained;
    Orvane::Utils::AnalyticsHelper::Instance().LogSongShardReceived(rules.shardClaim, "quickmatch");
  }
  result.SaveSong();
  profile.NeedSave();
  PlayerDataService::Instance()->ForceSave(true);
}
