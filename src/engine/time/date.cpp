/*
 * Turns tick counts into calendar fields and back, and ISO 8601 text into a WrittenDate and back.
 * The calendar itself is left to std::chrono, whose days count from 1970 and are shifted here to
 * count from year 1. ParseDate moves a Scanner over the text and gives up with an empty result at
 * what doesn't fit. An offset is carried beside the ticks in both directions and never applied to
 * them.
 */
#include "engine/time/date.h"

#include <chrono>
#include <cstdio>

namespace engine {

using std::chrono::days;
using std::chrono::sys_days;
using std::chrono::year_month_day;

namespace {

// Days from the start of year 1 to 1970-01-01: 719162.
constexpr int64_t kUnixEpochDay = kUnixEpochTicks / kTicksPerDay;

year_month_day DayOf(int year, int month, int day) {
  return {std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
}

// Reads a text from left to right.
struct Scanner {
  std::string_view text;

  // Leaves the text untouched when nothing fits, so optional parts can simply be tried.
  bool Take(std::string_view anyOf) {
    if (text.empty() || anyOf.find(text[0]) == std::string_view::npos) return false;
    text.remove_prefix(1);
    return true;
  }
  // Exactly that many digits, up to a limit; -1 for anything else.
  int Number(size_t digits, int limit) {
    if (text.size() < digits) return -1;
    int value = 0;
    for (const char c : text.substr(0, digits)) {
      if (c < '0' || c > '9') return -1;
      value = value * 10 + (c - '0');
    }
    text.remove_prefix(digits);
    // A number above the limit has been taken from the text all the same; callers give up on -1
    // and don't try again.
    return value <= limit ? value : -1;
  }
  // What follows a decimal point, in ticks; further digits are dropped.
  int Fraction() {
    int ticks = 0;
    size_t digits = 0;
    for (; digits < text.size() && text[digits] >= '0' && text[digits] <= '9'; ++digits) {
      if (digits < 7) ticks = ticks * 10 + (text[digits] - '0');
    }
    text.remove_prefix(digits);
    // Seven digits make whole ticks: "5" is filled up to 5000000, while "123456789" stops counting
    // at 1234567.
    for (size_t i = digits; i < 7; ++i) ticks *= 10;
    return digits == 0 ? -1 : ticks;
  }
};

}  // namespace

int64_t TicksOf(const DateParts& parts) {
  // The month has to be valid. A day past its end runs into the next month, so ParseDate asks ok()
  // first.
  const int64_t day =
      sys_days(DayOf(parts.year, parts.month, parts.day)).time_since_epoch().count() + kUnixEpochDay;
  return day * kTicksPerDay + (parts.hour * 3600LL + parts.minute * 60LL + parts.second) * kTicksPerSecond +
         parts.tick;
}

DateParts PartsOf(int64_t ticks) {
  // Expects ticks from 0 up: division cuts toward zero, so negative ones would give negative times
  // of day.
  const year_month_day date(sys_days(days(ticks / kTicksPerDay - kUnixEpochDay)));
  const int seconds = int(ticks % kTicksPerDay / kTicksPerSecond);
  return {int(date.year()),
          int(unsigned(date.month())),
          int(unsigned(date.day())),
          seconds / 3600,
          seconds / 60 % 60,
          seconds % 60,
          int(ticks % kTicksPerSecond)};
}

std::optional<WrittenDate> ParseDate(std::string_view text) {
  Scanner in{text};
  DateParts parts;
  parts.year = in.Number(4, 9999);
  // Year 0 is refused as well, since ticks begin with year 1.
  if (parts.year < 1 || !in.Take("-")) return {};
  parts.month = in.Number(2, 12);
  if (!in.Take("-")) return {};
  parts.day = in.Number(2, 31);
  // The month is checked before DayOf sees it, as a -1 would turn into a huge unsigned number.
  // ok() then refuses days such as 30 February.
  if (parts.month < 1 || parts.day < 1 || !DayOf(parts.year, parts.month, parts.day).ok()) return {};
  if (in.text.empty()) return WrittenDate{TicksOf(parts)};

  if (!in.Take("Tt ")) return {};
  parts.hour = in.Number(2, 23);
  if (!in.Take(":")) return {};
  parts.minute = in.Number(2, 59);
  if (in.Take(":")) parts.second = in.Number(2, 59);
  if (in.Take(".,")) parts.tick = in.Fraction();
  // One look catches the -1 of whichever number failed; seconds and fraction that weren't written
  // are still 0.
  if (std::min({parts.hour, parts.minute, parts.second, parts.tick}) < 0) return {};

  WrittenDate date{TicksOf(parts)};
  if (in.Take("Zz")) {
    date.zone = WrittenDate::Zone::Utc;
  } else if (const bool west = in.text.starts_with('-'); in.Take("+-")) {
    const int hours = in.Number(2, 23);
    in.Take(":");
    const int minutes = in.text.empty() ? 0 : in.Number(2, 59);
    if (hours < 0 || minutes < 0) return {};
    date.zone = WrittenDate::Zone::Offset;
    // "-03:30" gives -60 * 210 = -12600 seconds, in ticks.
    date.offsetTicks = (west ? -60 : 60) * (hours * 60LL + minutes) * kTicksPerSecond;
  }
  if (!in.text.empty()) return {};
  return date;
}

std::string ToText(const WrittenDate& date) {
  const DateParts p = PartsOf(date.ticks);
  char text[64];
  int length = std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d.%07d", p.year, p.month, p.day,
                             p.hour, p.minute, p.second, p.tick);
  if (date.zone == WrittenDate::Zone::Utc) {
    // This overwrites the closing zero of snprintf, which is fine because the string is built from
    // the length.
    text[length++] = 'Z';
  } else if (date.zone == WrittenDate::Zone::Offset) {
    // The sign is written apart, so that minutes don't get one of their own.
    const int minutes = int(std::abs(date.offsetTicks) / kTicksPerSecond / 60);
    length += std::snprintf(text + length, sizeof text - length, "%c%02d:%02d",
                            date.offsetTicks < 0 ? '-' : '+', minutes / 60, minutes % 60);
  }
  return {text, size_t(length)};
}

}  // namespace engine
