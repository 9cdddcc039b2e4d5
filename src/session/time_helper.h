#pragma once

#include <string_view>

#include "engine/time/date.h"

// Reckoning with dates. Ticks are of local time unless a name says otherwise, spans are in seconds.
struct TimeHelper {
  static constexpr engine::UtcTime dtEpoch{engine::kUnixEpochTicks};

  static engine::UtcTime UnixTimeStampToDateTime(double seconds) { return dtEpoch.AddSeconds(seconds); }
  static double DateTimeToUnixTimeStamp(engine::UtcTime time) { return time.SecondsSince(dtEpoch); }
  static engine::LocalTime ParseLongToDateTime(int64_t ticks) { return {ticks}; }
  // Year, month and day; 1970-01-01 when that is no date.
  static engine::LocalTime ConvertStringToDate(std::string_view text, char separator);

  // Whole days from then to the device's time; 0 when the text is no number.
  static int GetDifferenceDayBetweenTimestampsWithNow(std::string_view ticks);
  static int GetDifferenceDayBetweenTimestampsWithNow(int64_t ticks);
  // Until then, on the device's clock.
  static double GetTimeSpanCountDownLocal(int64_t ticks, int addMoreMin);
  // Whether `next` lies on a later day.
  static bool IsNextDay(engine::LocalTime prev, engine::LocalTime next);

  // By the server's time, which the player can't set.
  static engine::LocalTime GetCurrentTime();  // the device's where the configuration wants that
  static double GetDifferenceTimeSpanBetweenTimestampsWithNow(int64_t ticks);  // never negative
  static double GetTimeSpanUTCInServer(int64_t utcTicks, int addMoreHours);
  static bool IsClosingDate(int64_t utcTicks);  // it is still to come
};

struct DateTimeExtensions {
  // Whole seconds since 1970 on that clock.
  template <class Zone>
  static int64_t TotalSeconds(engine::Moment<Zone> time) {
    return (time.ticks - engine::kUnixEpochTicks) / engine::kTicksPerSecond;
  }
};

namespace Norq::Gdk::Extension {

struct DateTimeExtensions {
  // The day on which its week began; Sunday is 0.
  template <class Zone>
  static engine::Moment<Zone> StartOfWeek(engine::Moment<Zone> time, int firstDayOfWeek) {
    return time.Date().AddDays(-((time.DayOfWeek() - firstDayOfWeek + 7) % 7));
  }
};

}  // namespace Norq::Gdk::Extension
