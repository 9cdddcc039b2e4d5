/*
 * Checks that dates survive the way from text and back, and that days and Unix time are counted
 * correctly.
 */
#include "engine/time/date.h"

using namespace engine;

// A fraction keeps seven digits, so the eighth in .12345678 is cut off and not rounded up. An
// offset is kept beside the written hour and not applied to it: -07:30 is -kHour * 15 / 2, where
// the product comes first because 15 / 2 alone would be 7.
TEST(Date, ReadsWhatIsWrittenAndWritesItBack) {
  using Zone = WrittenDate::Zone;
  constexpr int64_t kHour = 3600 * kTicksPerSecond;
  const struct {
    const char* text;
    WrittenDate date;
    const char* written;
  } cases[] = {
      {"2026-12-22", {TicksOf({2026, 12, 22})}, "2026-12-22T00:00:00.0000000"},
      {"2026-12-22T23:37:51Z",
       {TicksOf({2026, 12, 22, 23, 37, 51}), Zone::Utc},
       "2026-12-22T23:37:51.0000000Z"},
      {"2024-02-29 05:06:07.12345678",
       {TicksOf({2024, 2, 29, 5, 6, 7, 1'234'567})},
       "2024-02-29T05:06:07.1234567"},
      {"0001-01-01T00:00:00", {0}, "0001-01-01T00:00:00.0000000"},
      {"2026-01-02T03:04-07:30",
       {TicksOf({2026, 1, 2, 3, 4}), Zone::Offset, -kHour * 15 / 2},
       "2026-01-02T03:04:00.0000000-07:30"},
  };
  for (const auto& c : cases) {
    const auto read = ParseDate(c.text);
    ASSERT_TRUE(read) << c.text;
    EXPECT_EQ(*read, c.date) << c.text;
    EXPECT_EQ(ToText(*read), c.written);
  }
  // 2026-02-29 fails because 2026 is no leap year, while 2024-02-29 above is read.
  for (const char* wrong :
       {"", "2026", "2026-02-29", "2026-13-01", "26-01-01", "2026-01-01T", "2026-01-01T25:00",
        "2026-01-01T10:00:00.", "2026-01-01T10:00:00Zx", "2026-01-01T10:00:00+5", "0000-01-01"}) {
    EXPECT_FALSE(ParseDate(wrong)) << wrong;
  }
}

TEST(Date, CountsDays) {
  const UtcTime t = UtcTime::Of(2024, 12, 31, 23, 59, 59);
  EXPECT_EQ(t.DayOfYear(), 366);
  EXPECT_EQ(t.DayOfWeek(), 2);
  EXPECT_EQ(t.AddSeconds(1), UtcTime::Of(2025, 1, 1));
  // One second before 1'735'689'600, the start of 2025.
  EXPECT_EQ(UnixSeconds(t), 1'735'689'599);
  EXPECT_EQ(FromUnixMilliseconds(UnixMilliseconds(t)), t);
}
