#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "engine/sound/sound_data.h"
#include "engine/sound/time_stretcher.h"

namespace engine {

// A sound at another tempo, made ahead of the audio thread, which only takes what lies ready.
class StretchedSound {
 public:
  struct Plan {
    double from = 0;   // frame of the sound
    double tempo = 1;  // frames of the sound for one stretched frame
    double step =
        1;  // stretched frames for one frame of output: turns the pitch, and the rate to the device's
    bool loop = false;
  };
  StretchedSound(std::shared_ptr<const SoundData> sound, Plan plan, int room);

  // Makes frames until `wanted` lie ready, or the room is full, or the sound has ended. One thread at a time.
  void Fill(int wanted);
  void SetLoop(bool loop) { loop_ = loop; }

  // For the audio thread: up to `most` interleaved frames, or with no `out` just past them.
  int Take(float* out, int most);
  // Everything was taken, and no more will come.
  bool IsOver() const { return ended_.load(std::memory_order_acquire) && Ready() == 0; }
  int Ready() const;

 private:
  bool Stretch();  // more frames into the window; false at the end
  void Make(int frames);

  const std::shared_ptr<const SoundData> sound_;
  TimeStretcher stretcher_;
  const double step_;
  std::atomic<bool> loop_;
  int64_t next_;  // of the sound
  bool finished_ = false;

  // Stretched frames around the place that is read next, each channel for itself.
  std::vector<float> window_, block_;
  int windowFrames_;
  double at_;

  // The ring between the two threads, in frames.
  std::vector<float> ring_;
  const int room_;
  std::atomic<int64_t> made_ = 0, taken_ = 0;
  std::atomic<bool> ended_ = false;
};

}  // namespace engine
