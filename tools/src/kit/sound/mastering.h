#pragma once

#include <span>
#include <string>
#include <vector>

#include "kit/sound/synth.h"

// What happens to a finished mix: the room, its level, the file.
namespace sound {

inline constexpr double kCommonLoudness = -16;  // of every song, in LUFS
inline constexpr double kHighestPeak = -1;      // decibels

// Adds the sound of the recital room.
void AddRoom(Stereo& mix, float wet);

// The power of each hundredth of a second, weighted as the ear weighs it (ITU-R BS.1770). The sound may come
// in pieces.
class EarPower {
 public:
  static constexpr size_t kStep = kRate / 100;
  void Add(const float* left, const float* right, size_t frames, size_t stride = 1);
  const std::vector<double>& steps() const { return steps_; }

 private:
  struct Filter {
    double b0, b1, b2, a1, a2, x1, x2, y1, y2;
    double Step(double x);
  };
  static constexpr Filter kHead{
      1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585, 0, 0, 0, 0};
  static constexpr Filter kLow{1, -2, 1, -1.99004745483398, 0.99007225036621, 0, 0, 0, 0};
  Filter head_[2] = {kHead, kHead}, low_[2] = {kLow, kLow};
  double sum_ = 0;
  size_t count_ = 0;
  std::vector<double> steps_;
};

// The loudness that an ear reports, in LUFS: of a power, of a passage of such steps, and of a mix or a
// stretch of it.
double LoudnessOf(double power);
double LoudnessOf(std::span<const double> steps);
double LoudnessOf(const Stereo& mix, size_t from = 0, size_t to = 0);
// That of the loudest 0.4 s. What is shorter has silence around it.
double LoudestOf(std::span<const double> steps);
double LoudestOf(const Stereo& mix);

// Turns the level to that loudness and catches the peaks that would come too high.
void Level(Stereo& mix, double loudness);
double PeakOf(const Stereo& mix);  // decibels

// Ogg Vorbis. The same mix gives the same bytes. `quality` goes from 0 to 1.
std::string EncodeOgg(const Stereo& mix, float quality);
Stereo DecodeOgg(const std::string& bytes);

}  // namespace sound
