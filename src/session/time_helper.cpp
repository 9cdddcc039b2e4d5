/*
 * Turns text and tick counts into dates, and dates into spans. Two clocks are in play: the
 * countdown, the day difference and the fallback in GetCurrentTime read the device's local time,
 * while the UTC methods ask the TimeManager. Spans to a coming moment are positive before it and
 * negative after it.
 */
#include "session/time_helper.h"

#include <cmath>

#include "base/time/time_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/text.h"

LocalTime TimeHelper::ConvertStringToDate(std::string_view text, char separator) {
  constexpr LocalTime kNone{kUnixEpochTicks};
  const std::vector<std::string> parts = Split(text, separator);
  if (parts.size() < 3) return kNone;
  int numbers[3];
  for (int i = 0; i < 3; ++i) {
    // A part that is no number counts as 0 and so fails the range check below.
    const int64_t number = ParseInt(parts[size_t(i)]).value_or(0);
    if (number < 1 || number > 9999) return kNone;
    numbers[i] = int(number);
  }
  const auto [year, month, day] = numbers;
  // Reckoned back, a day that its month doesn't have is another one.
  if (month > 12 || day > 31) return kNone;
  const LocalTime date = LocalTime::Of(year, month, day);
  // For 2023-02-30 no date can come back with day 30, so the answer is kNone.
  return date.Parts().day == day ? date : kNone;
}

int TimeHelper::GetDifferenceDayBetweenTimestampsWithNow(std::string_view ticks) {
  const std::optional<int64_t> number = ParseInt(ticks);
  return number ? GetDifferenceDayBetweenTimestampsWithNow(*number) : 0;
}
int TimeHelper::GetDifferenceDayBetweenTimestampsWithNow(int64_t ticks) {
  // The division cuts towards zero: 36 hours ago gives 1, 36 hours ahead gives -1, and less than a
  // day either way gives 0.
  return int((Time().LocalNow().ticks - ticks) / kTicksPerDay);
}

double TimeHelper::GetTimeSpanCountDownLocal(int64_t ticks, int addMoreMin) {
  return LocalTime{ticks}.SecondsSince(Time().LocalNow()) + addMoreMin * 60.0;
}

bool TimeHelper::IsNextDay(LocalTime prev, LocalTime next) {
  // Compares dates, not hours: 23:59 and 00:01 two minutes later are different days.
  return next.Date() > prev.Date();
}

LocalTime TimeHelper::GetCurrentTime() {
  return ConfigManager::Instance()->configs->IS_SERVER_TIME ? TimeManager::Instance()->GetCurrentTimeServer()
                                                            : Time().LocalNow();
}
double TimeHelper::GetDifferenceTimeSpanBetweenTimestampsWithNow(int64_t ticks) {
  return std::abs(GetCurrentTime().SecondsSince({ticks}));
}
double TimeHelper::GetTimeSpanUTCInServer(int64_t utcTicks, int addMoreHours) {
  return UtcTime{utcTicks}.SecondsSince(TimeManager::Instance()->GetCurrentUTCTime()) + addMoreHours * 3600.0;
}
bool TimeHelper::IsClosingDate(int64_t utcTicks) {
  // The very moment itself still counts as to come.
  return utcTicks >= TimeManager::Instance()->GetCurrentUTCTime().ticks;
}
