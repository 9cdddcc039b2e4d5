/*
 * Ties the members of SyncLocalData and its parts to their names in the file, and most of them to
 * a JoinKind that says how they are joined. The methods below work directly on that data: the mute
 * list, the shards of the day and the progress of shop items. Shards and progress are handed out
 * by reference after being reset or created where needed, so callers change the profile itself.
 * Shop changes save it at once; the mute list and the shards leave that to the caller.
 */
#include "playerdata/sync_local_data.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "playerdata/merge/join_kind.h"
#include "playerdata/player_data_service.h"

DESCRIBE(RewardSongData::SongID) {
  field("id", &RewardSongData::SongID::id);
  field("qrdId", &RewardSongData::SongID::qrdId);
}
DESCRIBE(RewardSongData) {
  Joined(field("CurrentWatched", &RewardSongData::CurrentWatched), JoinKind::Amount);
  // The claims mean something only together with their day and year, so all three share one kind.
  Joined(field("Year", &RewardSongData::Year), JoinKind::AdSongs);
  Joined(field("DayOfYear", &RewardSongData::DayOfYear), JoinKind::AdSongs);
  Joined(field("CurrentDailyClaim", &RewardSongData::CurrentDailyClaim), JoinKind::AdSongs);
  Joined(field("SongRewarded", &RewardSongData::SongRewarded), JoinKind::Owned);
  Joined(field("SongRewardedNew", &RewardSongData::SongRewardedNew), JoinKind::Owned);
}
DESCRIBE(ShopData::ShopItemProgress) {
  Joined(field("itemId", &ShopData::ShopItemProgress::itemId), JoinKind::Own);
  Joined(field("progressAmount", &ShopData::ShopItemProgress::progressAmount), JoinKind::Best);
}
DESCRIBE(ShopData) {
  Joined(field("currentTileId", &ShopData::currentTileId), JoinKind::Own);
  Joined(field("currentThemeId", &ShopData::currentThemeId), JoinKind::Own);
  Joined(field("shopItemProgress", &ShopData::shopItemProgress), JoinKind::Parts);
}
DESCRIBE(VideoAdsSongUnlock) {
  Joined(field("counts", &VideoAdsSongUnlock::counts), JoinKind::Best);
}
DESCRIBE(MuteUser) {
  Joined(field("listUserIdMuted", &MuteUser::listUserIdMuted), JoinKind::Chosen);
}
DESCRIBE(SyncLocalData) {
  Joined(field("songFirstPlayed", &SyncLocalData::songFirstPlayed), JoinKind::Owned);
  Joined(field("current_game_time", &SyncLocalData::current_game_time), JoinKind::Apart);
  Joined(field("RewardSongData", &SyncLocalData::RewardSongData), JoinKind::Parts);
  Joined(field("shopData", &SyncLocalData::shopData), JoinKind::Parts);
  Joined(field("CurrentSongShard", &SyncLocalData::CurrentSongShard), JoinKind::Amount);
  Joined(field("CurrentDailyShard", &SyncLocalData::CurrentDailyShard), JoinKind::Amount);
  Joined(field("LastDate", &SyncLocalData::LastDate), JoinKind::Own);
  Joined(field("wordHuntReward", &SyncLocalData::wordHuntReward), JoinKind::Own);
  Joined(field("wordHuntCycle", &SyncLocalData::wordHuntCycle), JoinKind::Own);
  Joined(field("wordHuntSongs", &SyncLocalData::wordHuntSongs), JoinKind::Own);
  Joined(field("wordHuntDiamonds", &SyncLocalData::wordHuntDiamonds), JoinKind::Own);
  Joined(field("CountVideoAdsSongUnlock", &SyncLocalData::CountVideoAdsSongUnlock), JoinKind::Parts);
  Joined(field("battleModeRanking", &SyncLocalData::battleModeRanking), JoinKind::Parts);
  Joined(field("muteUser", &SyncLocalData::muteUser), JoinKind::Parts);
}

bool MuteUser::CheckUserMute(std::string_view userId, std::string_view deviceId) const {
  return std::ranges::any_of(listUserIdMuted, [&](const std::string& muted) {
    // Empty entries are passed over, or they would match every player whose account or device id
    // is empty.
    return !muted.empty() && (muted == userId || muted == deviceId);
  });
}
void MuteUser::AddUserMute(const std::string& id) {
  // The list doesn't tell accounts from devices, so the id is checked in both roles before it is
  // added.
  if (id.empty() || CheckUserMute(id, id)) return;
  listUserIdMuted.push_back(id);
  LogInfo("--add mute : " + id);
}
// Removes both ids, since one that stayed behind would keep the player muted.
void MuteUser::RemoveUserMute(std::string_view userId, std::string_view deviceId) {
  std::erase_if(listUserIdMuted,
                [&](const std::string& muted) { return muted == userId || muted == deviceId; });
}

// Read and change the daily shards through here, not through the field, which may still hold the
// count of an earlier day. LastDate is cut to its date so that the day runs from midnight, not
// from the hour of the last reset.
int& SyncLocalData::ShardsOfToday() {
  const engine::LocalTime now = Time().LocalNow();
  if (IsDayOver(LastDate.Date().ticks, now.ticks, engine::kTicksPerDay))
    CurrentDailyShard = 0, LastDate = now;
  return CurrentDailyShard;
}

int ShopData::GetItemProgress(int itemId) const {
  const auto found = std::ranges::find(shopItemProgress, itemId, &ShopItemProgress::itemId);
  return found == shopItemProgress.end() ? 0 : found->progressAmount;
}

// An unknown item gets an entry with 0, which GetItemProgress avoids by returning a plain 0. Use
// the reference at once: adding another item can move the vector's contents.
int& ShopData::Progress(int itemId) {
  const auto found = std::ranges::find(shopItemProgress, itemId, &ShopItemProgress::itemId);
  return found == shopItemProgress.end()
             ? shopItemProgress.emplace_back(ShopItemProgress{itemId}).progressAmount
             : found->progressAmount;
}

void ShopData::UpdateProgressAd(int itemId) {
  // kGivenInFull is the largest int, so counting on from it would overflow and lose the mark of a
  // full unlock.
  if (int& progress = Progress(itemId); progress != kGivenInFull) ++progress;
  PlayerDataService::Instance()->ForceSave(true);
}

void ShopData::ForceFullUnlock(int itemId) {
  Progress(itemId) = kGivenInFull;
  PlayerDataService::Instance()->ForceSave(true);
}

// Whole-number division cuts to tenths: 2 of 3 is 20 / 3 = 6, so 0.6. The product is made in 64
// bits because kGivenInFull times 10 doesn't fit an int. The result isn't capped, so 5 of 4 gives
// 1.2. An amount of 0 or less gives 0.
float ShopData::GetProgressInPercentage(int itemId, int amount) const {
  const int progress = GetItemProgress(itemId);
  return progress > 0 && amount > 0 ? float(int64_t(progress) * 10 / amount) / 10 : 0;
}

JsonSaveSystemForAdRewardSong::JsonSaveSystemForAdRewardSong() {
  // Called for its effect alone; the result is dropped.
  Profile().RewardSongData();
}
