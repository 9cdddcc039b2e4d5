/*
 * Measures how loud a sound seems and derives the volume that brings it to the common loudness.
 * EarPower runs each ear through two filters in a row and stores the mean power of every full
 * step. LoudnessOf turns those steps into one figure, and CommonVolume feeds a whole sound through
 * both in parts while it notes the highest peak.
 */
#include "engine/sound/loudness.h"

#include <numbers>
#include <numeric>

#include "engine/sound/sound_data.h"

namespace engine {

// Both filters are given for 48 kHz; these are the curves behind them, for any rate.
EarPower::Filter EarPower::Head(int rate) {
  constexpr double kMiddle = 1681.974450955533, kWidth = 0.7071752369554196;
  const double high = std::pow(10, 3.999843853973347 / 20), between = std::pow(high, 0.4996667741545416);
  // The tangent bends the scale so that kMiddle lies at the same frequency for any rate. Dividing
  // by all brings the newest output's own factor to 1, so Step needs none.
  const double k = std::tan(std::numbers::pi * kMiddle / rate), all = 1 + k / kWidth + k * k;
  return {(high + between * k / kWidth + k * k) / all, 2 * (k * k - high) / all,
          (high - between * k / kWidth + k * k) / all, 2 * (k * k - 1) / all, (1 - k / kWidth + k * k) / all};
}

EarPower::Filter EarPower::Low(int rate) {
  constexpr double kMiddle = 38.13547087602444, kWidth = 0.5003270373238773;
  const double k = std::tan(std::numbers::pi * kMiddle / rate), all = 1 + k / kWidth + k * k;
  // 1 - 2 + 1 is 0, so a constant offset in the samples ends up adding no power.
  return {1, -2, 1, 2 * (k * k - 1) / all, (1 - k / kWidth + k * k) / all};
}

double EarPower::Filter::Step(double x) {
  const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
  x2 = x1, x1 = x, y2 = y1, y1 = y;
  return y;
}

EarPower::EarPower(int rate)
    : head_{Head(rate), Head(rate)}, low_{Low(rate), Low(rate)}, step_(size_t(std::max(rate / 100, 1))) {}

void EarPower::Add(const float* left, const float* right, size_t frames, size_t stride) {
  for (size_t i = 0; i < frames; ++i) {
    const float* const samples[] = {left + i * stride, right + i * stride};
    for (size_t c = 0; c < 2; ++c) {
      const double y = low_[c].Step(head_[c].Step(*samples[c]));
      sum_ += y * y;
    }
    // The count outlives the call, so pieces may be cut anywhere. At 48 kHz a step is 480 frames;
    // an unfinished one is not reported.
    if (++count_ < step_) continue;
    steps_.push_back(sum_ / double(step_));
    sum_ = 0, count_ = 0;
  }
}

double LoudnessOf(double power) {
  return power > 0 ? -0.691 + 10 * std::log10(power) : -100;
}

double LoudnessOf(std::span<const double> steps) {
  constexpr size_t kHop = 10, kBlock = 4 * kHop;
  // Means over 0.4 s; what is silent, and then what is far below the rest, doesn't count.
  std::vector<double> blocks;
  // Blocks overlap by three quarters: 60 steps give blocks at 0, 10 and 20, and fewer than 40 give
  // none, which counts as silence.
  for (size_t i = 0; i + kBlock <= steps.size(); i += kHop)
    blocks.push_back(std::accumulate(&steps[i], &steps[i] + kBlock, 0.0) / kBlock);
  double gate = -70, mean = 0;
  for (int pass = 0; pass < 2; ++pass) {
    double sum = 0;
    int count = 0;
    for (double block : blocks) {
      if (LoudnessOf(block) > gate) sum += block, ++count;
    }
    if (count == 0) return -100;
    mean = sum / count;
    gate = LoudnessOf(mean) - 10;
  }
  return LoudnessOf(mean);
}

float CommonVolume(const SoundData& sound) {
  constexpr int kPart = 4096;
  constexpr double kMostRaised = 10;  // beyond it one hears how the file was rounded
  const int channels = sound.channels();
  // Mono, too, needs a second plane, for the right ear.
  std::vector<float> planes(size_t(std::max(channels, 2)) * kPart);
  float* const left = planes.data();
  float* const right = left + kPart;
  EarPower power(sound.frequency());
  float peak = 0;
  for (int64_t at = 0; at < sound.frames(); at += kPart) {
    const int count = int(std::min<int64_t>(kPart, sound.frames() - at));
    sound.ReadPlanes(at, count, false, left, kPart);
    // To both ears as the mixer does it.
    if (channels == 1) std::copy_n(left, count, right);
    for (int c = 2; c < channels; ++c) {
      for (int i = 0; i < count; ++i) planes[size_t(c % 2 * kPart + i)] += planes[size_t(c * kPart + i)];
    }
    for (int i = 0; i < count; ++i) peak = std::max({peak, std::abs(left[i]), std::abs(right[i])});
    power.Add(left, right, size_t(count));
  }
  const double loudness = LoudnessOf(power.steps());
  // This also keeps a peak of 0 out of the division below.
  if (loudness <= -100) return 1;
  const double wanted = std::pow(10, (kCommonLoudness - loudness) / 20);
  const double room = std::pow(10, kHighestPeak / 20) / peak;
  // At -22 LUFS with a peak of 0.5, wanted is about 2.0 and room about 1.78, so 1.78 wins. Room
  // never falls below 1: peaks limit raising but don't lower a sound by themselves.
  return float(std::min({wanted, std::max(room, 1.0), kMostRaised}));
}

}  // namespace engine
