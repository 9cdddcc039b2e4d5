/*
 * Finds the section in which a chart time lies and scales the way into it by that section's speed.
 */
#include "charts/note_time.h"

float ScaledNoteTime(float seconds, const std::vector<float>& starts, const std::vector<float>& speeds,
                     const std::vector<float>& scaledStarts) {
  size_t section = 0;
  for (size_t i = 1; i < starts.size(); ++i) {
    // A time right on a border still counts to the section before. With starts 0 and 10, speeds 1
    // and 2 and scaled starts 0 and 10, 12 gives 2 / 2 + 10 = 11.
    if (starts[i] < seconds) section = i;
  }
  // Empty or too short lists leave the time unscaled.
  if (section >= scaledStarts.size() || section >= speeds.size() || section >= starts.size()) return seconds;
  return (seconds - starts[section]) / speeds[section] + scaledStarts[section];
}
