#pragma once

#include <cmath>

#include "engine/app/frame_pace.h"

// A display without a screen: it takes a picture at each refresh, and its own clock only moves when told.
struct MadeDisplay {
  static constexpr double kRefresh = 1.0 / 60;
  engine::FramePace pace;
  double now = 0;
  int missed = 0;  // refreshes that found no new picture

  // One frame that takes so long; returns when it began.
  double Frame(double takes, bool asksForLate = true) {
    if (asksForLate) pace.BeginLate();
    const double begun = now = std::max(now, pace.NextFrame());
    pace.FrameBegun(now);
    pace.PictureDrawn(now + takes);
    const double next = Refresh(shown_) + 1, shown = std::ceil((now + takes) / kRefresh - 1e-6);
    missed += int(shown - next);
    now = shown_ = shown * kRefresh;
    pace.PictureShown(now, kRefresh);
    return begun;
  }

 private:
  static double Refresh(double time) { return std::round(time / kRefresh); }
  double shown_ = 0;
};
