/*
 * Counts the videos watched today in the player's profile, beside the day they belong to.
 */
#include "ads/policy/daily_videos.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/time/clock.h"
#include "playerdata/player_data_service.h"

int DailyVideos::Limit() {
  return ConfigManager::Instance()->configsFrb->limitWatchVideoReward;
}

int DailyVideos::Left() {
  const DiamondVideos& kept = Profile().diamondVideos;
  return std::max(Limit() - (kept.day == Time().LocalNow().Date().ticks ? kept.watched : 0), 0);
}

bool DailyVideos::Spend() {
  const int left = Left();
  if (left < 1) return false;
  PlayerDataModel& profile = Profile();
  // With a limit of 5 and 3 left this stores 5 - 3 + 1 = 3; the first of a new day stores 1.
  profile.diamondVideos = {Time().LocalNow().Date().ticks, Limit() - left + 1};
  profile.NeedSave();
  return true;
}
