// How times and ranks are shown.
#include <cstdio>

#include "engine/draw/screen.h"
#include "session/global_service.h"

bool GlobalService::IsLargeScreenDevice() {
  const Vec2 screen = ScreenSize();
  // Either test is enough: the diagonal in inches, or a wide shape. 768 by 1024 is 0.75 and passes
  // the second; 1080 by 1920 is 0.5625 and doesn't.
  return std::hypot(screen.x, screen.y) / DotsPerInch() >= TabletScreenSizeThreshold ||
         screen.x / screen.y >= 0.6f;
}
float GlobalService::GetScaleOptimizedForPortrait() {
  const Vec2 screen = ScreenSize();
  // Full size at 9:16, smaller the further the shape is from it either way: 1080 by 2400 is 0.45
  // and gives 0.8875.
  return 1 - std::abs(0.5625f - screen.x / screen.y);
}

std::string GlobalService::GetTimeText(double seconds) {
  // The sign is dropped and fractions are cut off, so -5.9 shows as 00:00:05.
  const auto whole = int64_t(std::abs(seconds));
  const int64_t days = whole / 86400;
  char text[48];
  std::snprintf(text, sizeof(text), "%02d:%02d:%02d", int(whole / 3600 % 24), int(whole / 60 % 60),
                int(whole % 60));
  // Days appear only from 86400 seconds on: 90061 becomes 1:01:01:01.
  return days > 0 ? std::to_string(days) + ":" + text : text;
}

std::string GlobalService::InterpolateRankToString(int rank) {
  if (rank <= 200) return std::to_string(rank);
  // From a rank on, over so many ranks, the percentage climbs by a share from its start.
  constexpr struct {
    int last, from, over;
    float share;
    int start;
  } kSteps[] = {{1100, 1000, 100, 0.1f, 0},
                {1500, 1100, 400, 0.15f, 10},
                {2000, 1500, 500, 0.25f, 15},
                {8000, 2000, 6000, 0.95f, 25}};
  constexpr int kHighest = 95;
  int percent = kHighest;
  for (const auto& step : kSteps) {
    if (rank > step.last) continue;
    // Rank 1300 is halfway through the second step: 7.5 is floored to 7, plus 10, so it shows TOP
    // 17%.
    percent = int(std::floor(float(rank - step.from) / float(step.over) * step.share * 100)) + step.start;
    break;
  }
  return "TOP " + std::to_string(std::clamp(percent, 0, kHighest)) + "%";
}
