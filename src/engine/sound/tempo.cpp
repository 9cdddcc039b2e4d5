#include "engine/sound/tempo.h"

#include <complex>
#include <numbers>

#include "engine/sound/clip.h"

namespace engine {
namespace {

constexpr int kSlowest = 60, kFastestTempo = 400;
constexpr int kStepsPerSecond = 100;
constexpr double kHeardSeconds = 150;  // from the middle of a long song

// How much louder, and brighter, each hundredth of a second is than the one before.
std::vector<float> Attacks(const SoundData& sound) {
  const int hop = std::max(1, sound.frequency() / kStepsPerSecond);
  const int64_t count = std::min<int64_t>(sound.frames() / hop, int64_t(kHeardSeconds * kStepsPerSecond));
  const int64_t first = (sound.frames() - count * hop) / 2;
  std::vector<float> attacks(count), block(size_t(hop) * sound.channels());
  float before = 0, last = 0;
  for (int64_t step = 0; step < count; ++step) {
    sound.Read(first + step * hop, block);
    float change = 0;
    for (size_t i = 0; i < block.size(); i += sound.channels()) {
      change += std::abs(block[i] - last);
      last = block[i];
    }
    const float level = std::log1p(100 * change / float(hop));
    attacks[step] = std::max(0.0f, level - before);
    before = level;
  }
  return attacks;
}

// How strongly the attacks return at that rate.
double Pulse(const std::vector<float>& attacks, double perMinute) {
  const std::complex<double> turn = std::polar(1.0, -2 * std::numbers::pi * perMinute / 60 / kStepsPerSecond);
  std::complex<double> phase = 1, sum = 0;
  for (float attack : attacks) {
    sum += phase * double(attack);
    phase *= turn;
  }
  return std::abs(sum);
}

}  // namespace

int MeasureTempo(const SoundData& sound) {
  const std::vector<float> attacks = Attacks(sound);
  // At half the rate and at the whole one, so that each pulse is worked out once.
  std::vector<double> pulses(2 * kFastestTempo + 1);
  for (int half = kSlowest; half <= 2 * kFastestTempo; ++half) pulses[half] = Pulse(attacks, half / 2.0);
  int best = kSlowest;
  double bestScore = -std::numeric_limits<double>::max();
  for (int tempo = kSlowest; tempo <= kFastestTempo; ++tempo) {
    // Where every other beat is stronger, the tempo is half of this one. Between two that fit, people tap the
    // one nearer to 120.
    const double score = pulses[2 * tempo] - pulses[tempo];
    const double octaves = std::log2(tempo / 120.0);
    const double weighted = score > 0 ? score * std::exp(-0.8 * octaves * octaves) : score;
    if (weighted > bestScore) {
      bestScore = weighted;
      best = tempo;
    }
  }
  return best;
}

int MeasureTempo(const AudioClip* clip) {
  return clip ? MeasureTempo(*clip->sound()) : -1;
}

}  // namespace engine
