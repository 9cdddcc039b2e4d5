#include "ads/policy/daily_videos.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"

namespace {

constexpr const char* kLeft = "LIMIT_VIDEO_COUNT";
constexpr const char* kDay = "LIMIT_VIDEO_DAY";

int Today() {
  return int(Time().LocalNow().ticks / kTicksPerDay);
}
bool IsNewDay() {
  return preferences().GetInt(kDay, -1) != Today();
}

}  // namespace

int DailyVideos::Limit() {
  return ConfigManager::Instance()->configsFrb->limitWatchVideoReward;
}

int DailyVideos::Left() {
  return IsNewDay() ? Limit() : preferences().GetInt(kLeft, Limit());
}

void DailyVideos::Renew() {
  if (!IsNewDay()) return;
  preferences().SetInt(kLeft, Limit());
  preferences().SetInt(kDay, Today());
}

bool DailyVideos::Spend() {
  const int left = preferences().GetInt(kLeft, Limit());
  if (Limit() < 1 || left < 1) return false;
  preferences().SetInt(kLeft, left - 1);
  return true;
}
