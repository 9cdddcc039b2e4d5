#pragma once

#include <vector>

#include "engine/data/math.h"

// Tells when a finger has drawn circles, one after the other. Lifted between two, it may go on.
class CircleGesture {
 public:
  int numOfCircleToShow = 10;

  void Begin() { stroke_.clear(); }  // the finger was lifted
  void Forget();                     // there are other fingers
  // Whether that many are complete.
  bool Move(engine::Vec2 place, engine::Vec2 screen);

 private:
  std::vector<engine::Vec2> stroke_;
  int gestureCount_ = 0;
};
