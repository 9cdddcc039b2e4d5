/*
 * Counts closed strokes of a finger; a sharp turn back forgets the count.
 */
#include "devtools/panel/circle_gesture.h"

using engine::Vec2;

void CircleGesture::Forget() {
  stroke_.clear();
  gestureCount_ = 0;
}

bool CircleGesture::Move(Vec2 place, Vec2 screen) {
  constexpr float kStep = 10;  // pixels
  constexpr size_t kFewest = 10;
  if (!stroke_.empty() && (place - stroke_.back()).Length() <= kStep) return false;
  stroke_.push_back(place);
  if (stroke_.size() < kFewest) return false;

  Vec2 gestureSum, before;
  float gestureLength = 0;
  for (size_t i = 0; i + 2 < stroke_.size(); ++i) {
    const Vec2 step = stroke_[i + 1] - stroke_[i];
    if (step.x * before.x + step.y * before.y < 0) {  // it turns back
      Forget();
      return false;
    }
    gestureSum = gestureSum + step;
    gestureLength += step.Length();
    before = step;
  }
  // On a screen of 1080 by 1920 the sum is 3000: the path must be longer than 750 pixels, while
  // start and end lie less than 375 apart.
  const int sides = int(screen.x + screen.y);
  if (gestureLength <= float(sides / 4) || gestureSum.Length() >= float(sides / 8)) return false;
  stroke_.clear();
  return ++gestureCount_ >= numOfCircleToShow;
}
