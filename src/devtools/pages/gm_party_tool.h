#pragma once

#include <array>
#include <string>

#include "engine/time/date.h"

// The clock of parties, for testers.
struct GM_PartyTool {
  static constexpr const char *FMT_SERVER_TIME = "Server Time: {0}", *FMT_FAKE_TIME = "FAKE Time: {0}",
                              *FMT_PARTY_ACTIVE = "{0} PARTY active", *FMT_PARTY_ALL = "{0} PARTY available",
                              *FMT_SAVE_DATE = "{0}/{1}/{2} {3}:{4}:00 {5}:00";

  // Year, month, day, hour, minute, and the offset to universal time: "2026", "12", "24", "18", "05", "+01".
  using TimeTexts = std::array<std::string, 6>;
  static TimeTexts TextsOf(engine::LocalTime time);
  static std::string Corrected(size_t field, const std::string& typed);  // the nearest that makes sense
  // Moves the clock there. Answers what is wrong; then it is as before.
  static std::string Apply(const TimeTexts& texts);
  static std::string ClockLine();
};
