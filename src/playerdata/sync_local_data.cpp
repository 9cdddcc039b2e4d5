#include "playerdata/sync_local_data.h"

#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"

DESCRIBE(RewardSongData::SongID) {
  field("id", &RewardSongData::SongID::id);
  field("qrdId", &RewardSongData::SongID::qrdId);
}
DESCRIBE(RewardSongData) {
  field("CurrentWatched", &RewardSongData::CurrentWatched);
  field("CurrentDailyClaim", &RewardSongData::CurrentDailyClaim);
  field("DayOfYear", &RewardSongData::DayOfYear);
  field("Year", &RewardSongData::Year);
  field("SongRewarded", &RewardSongData::SongRewarded);
  field("SongRewardedNew", &RewardSongData::SongRewardedNew);
}
DESCRIBE(ShopData::ShopItemProgress) {
  field("itemId", &ShopData::ShopItemProgress::itemId);
  field("progressAmount", &ShopData::ShopItemProgress::progressAmount);
}
DESCRIBE(ShopData) {
  field("currentTileId", &ShopData::currentTileId);
  field("currentThemeId", &ShopData::currentThemeId);
  field("shopItemProgress", &ShopData::shopItemProgress);
}
DESCRIBE(VideoAdsSongUnlock) {
  field("counts", &VideoAdsSongUnlock::counts);
}
DESCRIBE(MuteUser) {
  field("listUserIdMuted", &MuteUser::listUserIdMuted);
}
DESCRIBE(SyncLocalData) {
  field("songFirstPlayed", &SyncLocalData::songFirstPlayed);
  field("current_game_time", &SyncLocalData::current_game_time);
  field("RewardSongData", &SyncLocalData::RewardSongData);
  field("shopData", &SyncLocalData::shopData);
  field("CurrentSongShard", &SyncLocalData::CurrentSongShard);
  field("CurrentDailyShard", &SyncLocalData::CurrentDailyShard);
  field("LastDate", &SyncLocalData::LastDate);
  field("wordHuntReward", &SyncLocalData::wordHuntReward);
  field("wordHuntCycle", &SyncLocalData::wordHuntCycle);
  field("CountVideoAdsSongUnlock", &SyncLocalData::CountVideoAdsSongUnlock);
  field("battleModeRanking", &SyncLocalData::battleModeRanking);
  field("muteUser", &SyncLocalData::muteUser);
}

bool MuteUser::CheckUserMute(std::string_view userId, std::string_view deviceId) const {
  return std::ranges::any_of(listUserIdMuted, [&](const std::string& muted) {
    return !muted.empty() && (muted == userId || muted == deviceId);
  });
}
void MuteUser::AddUserMute(const std::string& id) {
  if (id.empty() || CheckUserMute(id, id)) return;
  listUserIdMuted.push_back(id);
  LogInfo("--add mute : " + id);
}
void MuteUser::RemoveUserMute(std::string_view userId, std::string_view deviceId) {
  std::erase_if(listUserIdMuted, [&](const std::string& muted) { return muted == userId || muted == deviceId; });
}

int ShopData::GetItemProgress(int itemId) const {
  const auto found = std::ranges::find(shopItemProgress, itemId, &ShopItemProgress::itemId);
  return found == shopItemProgress.end() ? 0 : found->progressAmount;
}

int& ShopData::Progress(int itemId) {
  const auto found = std::ranges::find(shopItemProgress, itemId, &ShopItemProgress::itemId);
  return found == shopItemProgress.end()
             ? shopItemProgress.emplace_back(ShopItemProgress{itemId}).progressAmount
             : found->progressAmount;
}

void ShopData::UpdateProgressAd(int itemId) {
  if (int& progress = Progress(itemId); progress != kGivenInFull) ++progress;
  PlayerDataService::Instance()->ForceSave(true);
}

void ShopData::ForceFullUnlock(int itemId) {
  Progress(itemId) = kGivenInFull;
  PlayerDataService::Instance()->ForceSave(true);
}

float ShopData::GetProgressInPercentage(int itemId, int amount) const {
  const int progress = GetItemProgress(itemId);
  return progress > 0 && amount > 0 ? float(int64_t(progress) * 10 / amount) / 10 : 0;
}

JsonSaveSystemForAdRewardSong::JsonSaveSystemForAdRewardSong() {
  PlayerDataService::Instance()->GetPlayerData().RewardSongData();
}
