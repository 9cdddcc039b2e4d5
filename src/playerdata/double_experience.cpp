/*
 * Tells whether a period of double experience is running and how long it still lasts. The first
 * kind is kept as its starting ticks in the preferences, the daily one is worked out from the
 * profile's reward data. Running prefers the first, and BeginPlay fixes the answer, so a period
 * that ends midway still counts for that play.
 */
#include "playerdata/double_experience.h"

#include "base/time/time_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"

namespace {

constexpr const char* kFirstBegan = "CACHE_DOUBLE_EXP_MAR1";  // universal ticks, or nothing

double FirstSecondsLeft() {
  const std::string text = preferences().GetText(kFirstBegan);
  if (text.empty()) return 0;
  const UtcTime now = TimeManager::Instance()->GetCurrentUTCTime();
  const double since = now.SecondsSince(UtcTime{ParseInt(text).value_or(0)});
  // With 2 hours configured and 1800 seconds gone, 7200 - 1800 = 5400 are left.
  const double left = 3600.0 * ConfigManager::Instance()->configsFrb->timeForDoubleEXPMar1 - since;
  if (since >= 0 && left > 0) return left;
  // Reached when the time is over or the start lies in the future, as after a clock set back; an
  // emptied mark can't revive.
  preferences().SetText(kFirstBegan, "");
  return 0;
}

double DailySecondsLeft() {
  PlayerDataService& player = *PlayerDataService::Instance();
  if (!player.IsActveDailyRewardWithAds()) return 0;
  return 60.0 * ConfigManager::Instance()->configsFrb->dailyAdOffer().minutes -
         Time().LocalNow().SecondsSince(LocalTime{player.GetDailyRewardAdsData()->timeCache});
}

}  // namespace

DoubleExperience& DoubleExperience::Instance() {
  return PerRun<DoubleExperience>();
}

std::optional<DoubleExperience::Period> DoubleExperience::Running() {
  if (const double left = FirstSecondsLeft(); left > 0) return Period{Kind::First, left};
  if (const double left = DailySecondsLeft(); left > 0) return Period{Kind::Daily, left};
  return std::nullopt;
}

void DoubleExperience::BeginFirst() {
  preferences().SetText(kFirstBegan, std::to_string(TimeManager::Instance()->GetCurrentUTCTime().ticks));
  preferences().Save();
}

void DoubleExperience::EndFirst() {
  if (preferences().GetText(kFirstBegan).empty()) return;
  preferences().SetText(kFirstBegan, "");
  preferences().Save();
}

void DoubleExperience::BeginPlay() {
  // Comes first, so that Running sees the reward data as this call leaves them.
  PlayerDataService::Instance()->UpdateRealRewardAdsWhenPlaySong();
  isForPlay_ = Running().has_value();
}
