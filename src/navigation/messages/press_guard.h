#pragma once

#include "engine/time/clock.h"

// For a box that shows one message after another: a double tap answers the first of them alone.
class PressGuard {
 public:
  void ShowNext() { opens_ = engine::Time().RealTime() + kTimeToLook; }
  bool TakesPress() const { return engine::Time().RealTime() >= opens_; }

 private:
  static constexpr double kTimeToLook = 0.3;  // seconds
  double opens_ = 0;
};
