#pragma once

#include <span>
#include <vector>

namespace engine {

class SoundData;

inline constexpr double kCommonLoudness = -16;  // of every song, in LUFS
inline constexpr double kHighestPeak = -1;      // decibels

// The power of each hundredth of a second, weighted as the ear weighs it (ITU-R BS.1770). The sound may come
// in pieces.
class EarPower {
 public:
  explicit EarPower(int rate = 48000);
  void Add(const float* left, const float* right, size_t frames, size_t stride = 1);
  const std::vector<double>& steps() const { return steps_; }

 private:
  struct Filter {
    double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double Step(double x);
  };
  static Filter Head(int rate);  // what a head adds to high notes
  static Filter Low(int rate);   // the lowest are hardly heard

  Filter head_[2], low_[2];
  double sum_ = 0;
  size_t count_ = 0, step_;
  std::vector<double> steps_;
};

// The loudness that an ear reports, in LUFS: of a power, and of a passage of such steps; -100 for silence.
double LoudnessOf(double power);
double LoudnessOf(std::span<const double> steps);

// The volume that makes a sound as loud as the game's songs. A quiet one is raised only as far as its peaks
// have room. It takes a tenth of a second for a long song, on any thread.
float CommonVolume(const SoundData& sound);

}  // namespace engine
