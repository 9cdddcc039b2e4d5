#pragma once

#include <atomic>
#include <functional>
#include <limits>
#include <memory>
#include <span>

#include "engine/sound/stretched_sound.h"
#include "engine/sound/time_line.h"

namespace engine {

// Rewrites each buffer of one sound, interleaved, on the audio thread: it must neither allocate nor wait.
using SoundFilter = std::function<void(std::span<float> samples, int channels)>;

// One sound that plays from one place on, as the mixer sees it. Each start and each seek makes another, which
// takes the place of the one before; that one fades out meanwhile, so that nothing clicks.
struct Track {
  static constexpr double kNever = std::numeric_limits<double>::infinity();
  struct Start {
    std::shared_ptr<const SoundData> sound;
    double seconds = 0;     // where in the sound
    double until = kNever;  // it falls silent just before that second
    int64_t delay = 0;      // frames of output before it begins
    bool fadeIn = false;    // it was cut off before; else the first sample comes as it is
    bool loop = false;
    float volume = 1, speed = 1, pitch = 1;  // the pitch that is heard is both together
    std::shared_ptr<Track> previous;         // whose place it takes
    bool goesOn = false;                     // from wherever `previous` is by then
    std::shared_ptr<const SoundFilter> filter;
    int fadeOut = kRamp;                // frames in which it falls silent
    const std::string* name = nullptr;  // for recordings; kept for good
  };
  static constexpr int kRamp = 240;  // frames in which a new volume is reached, so that it doesn't click
  Track(Start start, int rate);

  // Settled at the start.
  const std::shared_ptr<const SoundData> sound;
  const std::unique_ptr<StretchedSound> stretched;  // none: the mixer reads the sound itself
  const std::shared_ptr<const SoundFilter> filter;
  const bool fadeIn, goesOn;
  const double until;  // frame of the sound
  const std::string* const name;

  // Set while it plays. The speed of a stretched one is settled.
  std::atomic<float> volume, speed;
  std::atomic<bool> loop;
  std::atomic<bool> stopped = false;
  std::atomic<int> fadeOut;

  // Told by the audio thread.
  TimeLine line;
  std::atomic<double> place;          // frame of the sound that is mixed next, counted on over loops
  std::atomic<int64_t> delay;         // frames still to wait
  std::atomic<bool> started = false;  // it has taken over: `previous` may go
  std::atomic<bool> over = false;     // no more will sound
  std::shared_ptr<Track> previous;

  // The audio thread's own.
  float gain = 0;    // what the last frame was mixed with
  float target = 0;  // what it goes to ...
  int ramp = 0;      // ... in so many frames
  float level = 0;   // the last volume that wasn't silence
  bool sounds = false;
  int64_t fallsSince = -1, fellLast = 0;  // frames of output
  double round = 0;                       // frame at which this round of a loop began
  int64_t behind = 0;  // frames of output that a stretched one still lies behind its predecessor
};

}  // namespace engine
