/*
 * Works out when a frame may begin from how long the last 60 pictures took to draw. FrameBegun,
 * PictureDrawn and PictureShown are to be called in that order.
 */
#include "engine/app/frame_pace.h"

#include <algorithm>
#include <cmath>

namespace engine {

double FramePace::NextFrame() const {
  if (!isLate_ || refresh_ <= 0 || frames_ < taken_.size() || shown_ < breakEnds_) return shown_;
  // With a picture shown at 10.000, a refresh of 0.016 and 0.004 for the slowest drawing, the
  // frame begins at 10.007.
  return shown_ + refresh_ - *std::max_element(taken_.begin(), taken_.end()) - kMargin;
}

void FramePace::FrameBegun(double now) {
  // Must come before isLate_ is cleared, as NextFrame reads it.
  wasLate_ = isLate_ && NextFrame() > shown_;
  if (!isLate_) break_ = kFirstBreak;
  isLate_ = false;
  begun_ = now;
}

void FramePace::PictureDrawn(double now) {
  taken_[frames_++ % taken_.size()] = now - begun_;
}

void FramePace::PictureShown(double now, double refresh) {
  // Too early is as bad: then nothing waits for the display.
  if (wasLate_ && refresh > 0 && std::abs(now - shown_ - refresh_) > refresh_ / 4) {
    // Late starts rest for 1 second, then 2, then 4 with further misses; a frame that did not ask
    // for one resets this.
    breakEnds_ = now + break_;
    break_ *= 2;
  }
  shown_ = now;
  refresh_ = refresh;
}

}  // namespace engine
