/*
 * Works out what a day of the reward calendar gives and hands it out. The table is loaded on first
 * use and kept in ConfigManager, while the day comes from the player's record. DailyRewardOf turns
 * a row into what this player gets; ClaimDailyReward builds on it, marks the day and, on a song
 * day, picks one of the songs the player lacks.
 */
#include "results/rewards/daily_reward.h"

#include "base/bus/message_bus.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/time/clock.h"
#include "playerdata/player_data_service.h"

DESCRIBE(ConfigDailyRewardModel) {
  using Model = ConfigDailyRewardModel;
  field("day", &Model::day);
  field("coin", &Model::coin);
  field("diamond", &Model::diamond);
  field("song", &Model::song);
  field("hightlight", &Model::hightlight);
  field("continue_item", &Model::continue_item).IfEmpty("0").MayEnd();
}

namespace {

// Those that open by a video, and that the player doesn't have for good.
ConfigSongData::Songs SongsToGive() {
  const auto songs = ConfigManager::Instance()->configSongData();
  ConfigSongData::Songs given;
  // While the song table isn't loaded there is nothing to give, and DailyRewardOf treats a song
  // day as if no song were left.
  if (!songs) return given;
  for (const ConfigSongData::Row& song : songs->records) {
    if (song->UnlockWithVideo() && !PlayerDataService::Instance()->IsSongPurchased(song->IdToString()))
      given.push_back(song);
  }
  return given;
}

}  // namespace

std::shared_ptr<const ConfigDailyReward> DailyRewardTable() {
  ConfigManager& config = *ConfigManager::Instance();
  if (!config.config_daily_reward) {
    const auto shipped = std::make_shared<ConfigDailyReward>();
    shipped->LoadFromAssetPath(config.configs->FILE_LOCAL_CONFIG_DAILY_REWARD);
    config.config_daily_reward = shipped;
  }
  return config.config_daily_reward;
}

int DailyRewardDay() {
  const DailyRewardNormalUserClaimed& record = PlayerDataService::Instance()->GetUserDailyReward();
  // With 9 days claimed and claimed false, day 10 is due. Once claimed is set, the count is the
  // day itself.
  return record.currentClaimed + (record.claimed ? 0 : 1);
}

std::optional<ConfigDailyRewardModel> DailyRewardOf(int day) {
  const auto table = DailyRewardTable();
  ConfigDailyReward::Row row = table->GetDailyRewardWithDay(day);
  if (!row) return std::nullopt;
  // A copy, so that the changes below don't reach the shared table.
  ConfigDailyRewardModel reward = *row;
  if (!reward.isSong() || (!PlayerDataService::Instance()->GetUserDailyReward().loop && !SongsToGive().empty()))
    return reward;
  while (row && row->isSong()) row = table->GetDailyRewardWithDay(row->day - 1);
  // If day 7 is a song and day 6 gives 50 coins, day 7 now gives 50 coins but keeps its own number
  // and highlight. If the search runs out of rows, its own coins and diamonds stay.
  reward.song = 0;
  if (row) reward.coin = row->coin, reward.diamond = row->diamond;
  return reward;
}

ConfigSongData::Row ClaimDailyReward() {
  PlayerDataService& player = *PlayerDataService::Instance();
  // Comes first, so that claimed is judged on the refreshed record.
  player.ResetDailyRewardState();
  if (player.GetUserDailyReward().claimed) return nullptr;
  const int day = DailyRewardDay();
  const std::optional<ConfigDailyRewardModel> reward = DailyRewardOf(day);
  // Coins and diamonds go before a song, so a row that has both gives no song here.
  const bool isSong = reward && reward->isSong() && reward->coin < 1 && reward->diamond < 1;
  const ConfigSongData::Songs songs = isSong ? SongsToGive() : ConfigSongData::Songs();
  // Day, reward and songs are settled before this, since they were worked out from the record that
  // it updates.
  player.UpdateDayClaimDailyReward(day);
  if (songs.empty()) return nullptr;
  const ConfigSongData::Row& song = songs[size_t(Dice().Range(0, int(songs.size())))];
  player.GetPlayerData().song_buy.Set(song->IdToString(), Time().LocalNow().ticks);
  player.GetPlayerData().NeedSave();
  // Told last, so that a listener already finds the song in song_buy.
  MessageBus::Announce(Message(MessageBusType::OnBuySong));
  return song;
}
