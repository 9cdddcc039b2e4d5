#pragma once

#include "engine/input/touch.h"

// One finger's touch, as it is passed around. Owners keep one for each finger.
struct TouchCover {
  explicit TouchCover(int fingerId) : fingerId(fingerId) {}

  engine::FingerPhase phase = engine::FingerPhase::Cancelled;
  engine::Vec3 position;  // on the screen
  int fingerId;
};
