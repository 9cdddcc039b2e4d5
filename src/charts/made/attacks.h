#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

// Where in a sound something begins, heard 200 times a second.
class Attacks {
 public:
  static constexpr int kRate = 200;  // a second

  // Interleaved samples. `told` hears how far it is, from 0 to 1.
  Attacks(std::span<const float> samples, int channels, float frequency,
          const std::function<void(float)>& told = {});

  struct Tile {
    int64_t begin, end;  // frames of the sound
  };
  // One for each of the half beats at which something begins, as long as it sounds. `halfBeat` is their usual
  // length in frames; they follow the music where it hurries or waits.
  std::vector<Tile> Follow(int halfBeat) const;

 private:
  int64_t FrameOf(double place) const;
  std::vector<int> Borders(double halfBeat) const;
  int EndOf(int begin, int next) const;

  float frequency_;
  int64_t frames_;
  std::vector<float> strength_;  // how much rises there
  std::vector<float> level_;     // how loud it is
};
