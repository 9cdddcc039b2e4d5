/*
 * Computes sound between its samples as a weighted sum of the 16 frames around each place. The
 * weights are tabled once at the start, for 256 steps between two frames and six widths of the
 * band. Read picks the band by the step, blends the two nearest rows of weights and applies them
 * to each channel, four at a time.
 */
#include "engine/sound/resample.h"

#include <numbers>

namespace engine {
namespace {

constexpr int kTaps = kFramesBefore + 1 + kFramesAfter;
constexpr int kPhases = 256;

typedef float Four __attribute__((vector_size(16)));
constexpr int kFours = kTaps / 4;

// Copied, because samples may begin at an address that isn't a multiple of 16.
Four Load(const float* from) {
  Four four;
  std::memcpy(&four, from, sizeof four);
  return four;
}

// The modified Bessel function of order zero, as a power series. It isn't divided by its value at
// kBeta, since the weights are scaled to their sum anyway.
double Bessel(double x) {
  double sum = 1, term = 1;
  for (int k = 1; k < 30; ++k) sum += term *= (x / (2 * k)) * (x / (2 * k));
  return sum;
}

// A sinc under a Kaiser window, in one bank per width of the band: what is played faster has to lose the
// heights that would fold back as noise.
struct Kernel {
  static constexpr float kBands[] = {0.95f, 0.8f, 0.66f, 0.5f, 0.36f, 0.25f};
  // One row more than there are phases, so that row 255 also has a next one to blend with.
  alignas(16) float weights[std::size(kBands)][kPhases + 1][kTaps];

  Kernel() {
    constexpr double kBeta = 6.5, kHalf = kTaps / 2.0;
    for (size_t band = 0; band < std::size(kBands); ++band) {
      for (int phase = 0; phase <= kPhases; ++phase) {
        double sum = 0, tap[kTaps];
        for (int k = 0; k < kTaps; ++k) {
          const double x = k - kFramesBefore - double(phase) / kPhases;
          const double angle = std::numbers::pi * x * kBands[band];
          const double window = std::max(0.0, 1 - (x / kHalf) * (x / kHalf));
          tap[k] = (x == 0 ? 1 : std::sin(angle) / angle) * Bessel(kBeta * std::sqrt(window));
          sum += tap[k];
        }
        // The weights of a row add up to 1: a constant sound keeps its level.
        for (int k = 0; k < kTaps; ++k) weights[band][phase][k] = float(tap[k] / sum);
      }
    }
  }
};
const Kernel kernel;

template <int kChannels>
void Read(const float* planes, int stride, int channels, double at, double step, float* out, int frames) {
  // The widest band that fits the step. For 1.5 the products are 1.425, 1.2 and 0.99, so it takes
  // 0.66; beyond about 4.08 it stays with the last.
  size_t band = 0;
  while (band + 1 < std::size(Kernel::kBands) && Kernel::kBands[band] * step > 1.02) ++band;
  const int count = kChannels ? kChannels : channels;
  for (int i = 0; i < frames; ++i) {
    // Multiplied, not added up, so that rounding errors don't grow along the buffer.
    const double place = at + i * step;
    const int whole = int(place);
    // Place 10.3 gives phase 76.8: row 76, and 0.8 of the way to row 77.
    const float phase = float(place - whole) * kPhases;
    const int row = int(phase);
    const float share = phase - row;
    const float* near = kernel.weights[band][row];
    const float* next = near + kTaps;
    Four weight[kFours];
    for (int k = 0; k < kFours; ++k) {
      const Four a = Load(near + 4 * k);
      weight[k] = a + (Load(next + 4 * k) - a) * share;
    }
    for (int c = 0; c < count; ++c) {
      const float* in = planes + c * stride + whole - kFramesBefore;
      Four sum = Load(in) * weight[0];
      for (int k = 1; k < kFours; ++k) sum += Load(in + 4 * k) * weight[k];
      *out++ = (sum[0] + sum[1]) + (sum[2] + sum[3]);
    }
  }
}

}  // namespace

void Resample(const float* planes, int stride, int channels, double at, double step, float* out, int frames) {
  if (channels == 1) return Read<1>(planes, stride, 1, at, step, out, frames);
  if (channels == 2) return Read<2>(planes, stride, 2, at, step, out, frames);
  Read<0>(planes, stride, channels, at, step, out, frames);
}

}  // namespace engine
