#pragma once

#include <cstdint>
#include <functional>

#include "engine/time/date.h"

namespace engine {

// What time it is in this run. While the app is paused no frame runs, and game time and all steps
// leave that time out; real time goes on.
class Clock {
 public:
  // Seconds since the start. `RealTime` is read anew each time; the others stand still within a frame.
  double RealTime() const;
  double FrameRealTime() const { return frameReal_; }
  double GameTime() const { return game_; }

  // The steps of this frame, in seconds. Inside OnFixedFrame the game's step is the fixed one.
  float DeltaTime() const { return delta_; }
  float RealDeltaTime() const { return realDelta_; }
  // An even step of game time: a hitch is spread over the frames after it and never dropped.
  float SmoothDeltaTime() const { return smoothDelta_; }
  // How far the sum of the smoothed steps lies behind game time now.
  double SmoothLag() const { return smoothDebt_; }

  float Scale() const { return scale_; }
  void SetScale(float scale);  // from the next frame on; 0 stands still
  int64_t FrameCount() const { return frame_; }

  UtcTime UtcNow() const;
  LocalTime LocalNow() const;
  LocalTime ToLocal(UtcTime time) const;
  UtcTime ToUtc(LocalTime time) const;

  // Where real time and the wall clock come from; tests move them by hand.
  struct Source {
    std::function<double()> seconds;
    std::function<UtcTime()> utc;
    std::function<int64_t(UtcTime)> zoneOffsetTicks;  // of the device's zone at that moment
  };
  explicit Clock(Source source);
  static Source SystemSource();

  // Called by the app only.
  void BeginFrame();
  void SkipPause();  // the time since the last frame counts for nothing
  void EnterFixedStep(bool inside);

  static constexpr float kFixedStep = 0.02f;

 private:
  void Smooth(double step);

  Source source_;
  double start_ = 0, frameReal_ = 0, game_ = 0;
  double smoothDebt_ = 0;  // game time that the smoothed steps still owe
  double usualStep_ = 0;   // how long frames last of late, in real time
  float delta_ = 0, realDelta_ = 0, smoothDelta_ = 0, frameDelta_ = 0, scale_ = 1;
  int64_t frame_ = 0;
};

// The clock of the running app.
Clock& Time();

// Whether a moment has come. Sums of steps aren't exact, so a microsecond early is in time.
inline bool HasCome(double moment, double now) {
  return now >= moment - 1e-6;
}

}  // namespace engine
