/*
 * Turns section starts in the chart into starts in the sound, adding up each section's length
 * divided by its speed.
 */
#include "catalogue/song_sections.h"

#include <algorithm>

std::vector<float> ScaledSectionStarts(const std::vector<float>& starts, const std::vector<float>& speeds) {
  std::vector<float> scaled;
  if (starts.empty() || speeds.empty()) return scaled;
  scaled.push_back(starts[0]);
  for (size_t i = 1; i < speeds.size(); ++i) {
    // Starts 0, 10, 20 with speeds 1, 2, 1 give 0, 10, 15; sections beyond the last start have no
    // length.
    float from = starts[std::min(i - 1, starts.size() - 1)], to = starts[std::min(i, starts.size() - 1)];
    scaled.push_back(scaled.back() + (to - from) / speeds[i - 1]);
  }
  return scaled;
}
