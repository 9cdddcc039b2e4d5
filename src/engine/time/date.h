#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Moments count ticks of 100 ns since the start of year 1; tick 0 means "not set".
inline constexpr int64_t kTicksPerMillisecond = 10'000;
inline constexpr int64_t kTicksPerSecond = 10'000'000;
inline constexpr int64_t kTicksPerDay = 864'000'000'000;
inline constexpr int64_t kUnixEpochTicks = 621'355'968'000'000'000;

struct DateParts {
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  int tick = 0;  // within the second
};
int64_t TicksOf(const DateParts& parts);
DateParts PartsOf(int64_t ticks);

// Local and universal time are two types, so that one is never taken for the other.
template <class Zone>
struct Moment {
  int64_t ticks = 0;

  static Moment Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0) {
    return {TicksOf({year, month, day, hour, minute, second})};
  }
  DateParts Parts() const { return PartsOf(ticks); }
  Moment Date() const { return {ticks - ticks % kTicksPerDay}; }
  int DayOfYear() const { return int((ticks - Of(Parts().year, 1, 1).ticks) / kTicksPerDay) + 1; }
  int DayOfWeek() const { return int((ticks / kTicksPerDay + 1) % 7); }  // Sunday is 0
  Moment AddSeconds(double seconds) const { return {ticks + int64_t(seconds * kTicksPerSecond)}; }
  Moment AddDays(double days) const { return {ticks + int64_t(days * kTicksPerDay)}; }
  double SecondsSince(Moment earlier) const { return double(ticks - earlier.ticks) / kTicksPerSecond; }
  friend auto operator<=>(Moment, Moment) = default;
};
using UtcTime = Moment<struct Utc>;
using LocalTime = Moment<struct Local>;

inline int64_t UnixSeconds(UtcTime t) {
  return (t.ticks - kUnixEpochTicks) / kTicksPerSecond;
}
inline int64_t UnixMilliseconds(UtcTime t) {
  return (t.ticks - kUnixEpochTicks) / kTicksPerMillisecond;
}
inline UtcTime FromUnixSeconds(int64_t s) {
  return {kUnixEpochTicks + s * kTicksPerSecond};
}
inline UtcTime FromUnixMilliseconds(int64_t ms) {
  return {kUnixEpochTicks + ms * kTicksPerMillisecond};
}

// Whether a remembered day is over, in units of which a day has so many. One beyond tomorrow is, too: the
// clock was wrong then.
inline bool IsDayOver(int64_t then, int64_t now, int64_t day = 1) {
  return now - then >= day || now - then < -day;
}

// A date as written in a text: with no zone, as universal time ("Z") or with an offset. Who reads it
// converts.
struct WrittenDate {
  enum class Zone { None, Utc, Offset };
  int64_t ticks = 0;  // as written, the offset not applied
  Zone zone = Zone::None;
  int64_t offsetTicks = 0;
  friend bool operator==(const WrittenDate&, const WrittenDate&) = default;
};
// ISO 8601, a date alone included; none when the text is no date.
std::optional<WrittenDate> ParseDate(std::string_view text);
// ISO 8601 with seven decimals: "2026-12-22T23:37:51.0000000Z".
std::string ToText(const WrittenDate& date);

}  // namespace engine
