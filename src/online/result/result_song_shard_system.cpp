/*
 * Trades a full set of shards in the profile for a random song that isn't yet open. The count
 * before a battle is taken on construction, and a song won by SaveSong can be read from songData
 * afterwards.
 */
#include "online/result/result_song_shard_system.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "engine/data/random.h"
#include "playerdata/player_data_service.h"
#include "session/song_lock.h"

ResultSongShardSystem::ResultSongShardSystem() : before_(Held()) {}

int ResultSongShardSystem::Held() {
  return Profile().SyncLocalData().CurrentSongShard;
}
int ResultSongShardSystem::Needed() {
  return ABTestManager::Instance()->ABTestNextEvolution().unlockShard;
}

std::vector<ResultSongShardSystem::Song> ResultSongShardSystem::SongsToWin() {
  std::vector<Song> songs;
  const auto& table = ConfigManager::Instance()->configSongShard();
  if (!table) return songs;
  std::ranges::copy_if(table->records, std::back_inserter(songs),
                       [](const Song& song) { return !IsOpenEveryDay(*song); });
  return songs;
}

void ResultSongShardSystem::SaveSong() {
  // A price below 1 switches the trade off, since otherwise an empty purse would pass the second
  // test.
  if (Needed() < 1 || Held() < Needed()) return;
  const std::vector<Song> songs = SongsToWin();
  if (songs.empty()) return;
  songData_ = songs[size_t(Dice().Range(0, int(songs.size())))];
  PlayerDataService& player = *PlayerDataService::Instance();
  // The shards go before the unlock because UnlockWithShard forces the save, which then holds both
  // changes. With 12 held and 10 needed, 2 stay.
  Profile().SyncLocalData().CurrentSongShard -= Needed();
  player.UnlockWithShard(songData_.get());
  Orvane::Utils::AnalyticsHelper::Instance().LogSongShardUnlock();
}
