#pragma once

#include <array>
#include <cstddef>

namespace engine {

// When frames begin. Usually as soon as the last picture is shown. Who plays to the beat asks for late ones:
// each begins just in time for the display's next picture, so that what a finger did is seen soonest. Times
// are seconds of any one clock.
class FramePace {
 public:
  // For the next frame only.
  void BeginLate() { isLate_ = true; }
  bool IsLate() const { return isLate_; }
  // When the next frame should begin; a moment that is over: at once.
  double NextFrame() const;

  void FrameBegun(double now);
  void PictureDrawn(double now);
  // `refresh`: seconds from one picture of the display to the next; 0 where nobody knows or waited for it.
  void PictureShown(double now, double refresh);

 private:
  static constexpr double kMargin = 0.005;  // for what a frame takes more than any of late
  static constexpr double kFirstBreak = 1;

  std::array<double, 60> taken_{};  // by the last frames
  size_t frames_ = 0;
  double begun_ = 0, shown_ = 0, refresh_ = 0;
  double break_ = kFirstBreak, breakEnds_ = 0;  // after a picture that missed its refresh
  bool isLate_ = false, wasLate_ = false;
};

}  // namespace engine
