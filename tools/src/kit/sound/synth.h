#pragma once

#include <vector>

#include "kit/sound/instruments.h"

namespace sound {

inline constexpr int kRate = 48000;

// Two channels of equal length.
struct Stereo {
  std::vector<float> left, right;
  explicit Stereo(size_t frames = 0) : left(frames), right(frames) {}
  size_t size() const { return left.size(); }
};

// The free soundfont's instruments, note by note and without any room. Each thread has one of its own.
class Synth {
 public:
  // Throws std::runtime_error when the soundfont isn't there.
  static Synth& OfThisThread();
  ~Synth();

  // A single note from its first audible frame, held for so many frames.
  Stereo Play(const Instrument& instrument, int pitch, int velocity, size_t frames);

 private:
  Synth();
  void* settings_ = nullptr;
  void* synth_ = nullptr;
  int font_ = 0;
  std::vector<const Instrument*> channels_;  // each instrument keeps one, and with it its recordings
};

}  // namespace sound
