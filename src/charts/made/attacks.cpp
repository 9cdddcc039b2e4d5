#include "charts/made/attacks.h"

#include <kissfft/kiss_fftr.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <numbers>
#include <numeric>

namespace {

constexpr double kWindow = 2048.0 / 48000;        // seconds
constexpr float kUsualSize = 2048;                // of a window in samples, to which loudness is measured
constexpr double kLowest = 60, kHighest = 12000;  // hertz
constexpr int kBefore = 4;                        // steps back to which a band is compared: 20 ms
constexpr double kAhead = 0.3;                    // steps by which a sharp attack is heard too early
constexpr double kBend = 100;                     // what it costs to leave the tempo
constexpr int kNear = 4 * Attacks::kRate;         // steps within which the strong attacks are sought
// Of a channel's energy: then the sum of all isn't the music.
constexpr float kCancelled = 0.01f;
constexpr float kOfNear = 0.4f,
                kOfAll = 0.15f;  // of the strong ones there, and of all: the weakest that is a tile

// The bins of a spectrum, as bands of a semitone.
class Semitones {
 public:
  Semitones(float frequency, int window) {
    const double bin = frequency / double(window);
    // The highest band ends within the spectrum, also where a low sampling rate makes that small.
    const double highest = std::min<double>(kHighest, (frequency / 2 - 2 * bin) * std::exp2(-1.0 / 24));
    for (double pitch = kLowest; pitch < highest; pitch *= std::exp2(1.0 / 12)) {
      const double from = pitch * std::exp2(-1.0 / 24) / bin, to = pitch * std::exp2(1.0 / 24) / bin;
      Band band{int(from), 0, 0};
      if (to - from < 1) {  // between two bins
        band.first = int(pitch / bin);
        band.share = float(pitch / bin - band.first);
      } else {
        band.first = int(std::ceil(from));
        band.count = std::max(1, int(std::ceil(to)) - band.first);
      }
      bands_.push_back(band);
    }
  }
  size_t count() const { return bands_.size(); }

  void Read(const kiss_fft_cpx* spectrum, float* out) const {
    const auto size = [&](int bin) {
      return std::sqrt(spectrum[bin].r * spectrum[bin].r + spectrum[bin].i * spectrum[bin].i);
    };
    for (const Band& band : bands_) {
      float sum = 0;
      if (band.count == 0) {
        sum = (1 - band.share) * size(band.first) + band.share * size(band.first + 1);
      } else {
        for (int i = 0; i < band.count; ++i) sum += size(band.first + i);
      }
      *out++ = std::log(1 + sum);
    }
  }

 private:
  struct Band {
    int first, count;
    float share;
  };
  std::vector<Band> bands_;
};

// The channel to listen to where all together cancel each other out; otherwise -1, for all.
int LoneChannel(std::span<const float> samples, int channels) {
  std::vector<double> energies(static_cast<size_t>(channels));
  double together = 0;
  for (size_t at = 0; at + size_t(channels) <= samples.size(); at += size_t(channels)) {
    double sum = 0;
    for (size_t c = 0; c < energies.size(); ++c) {
      const double value = samples[at + c];
      energies[c] += value * value;
      sum += value;
    }
    together += sum * sum / (channels * channels);
  }
  const auto loudest = std::ranges::max_element(energies);
  return together < kCancelled * *loudest ? int(loudest - energies.begin()) : -1;
}

struct FreeTransform {
  void operator()(kiss_fftr_state* state) const { kiss_fftr_free(state); }
};

}  // namespace

Attacks::Attacks(std::span<const float> samples, int channels, float frequency,
                 const std::function<void(float)>& told)
    : frequency_(frequency), frames_(int64_t(samples.size()) / channels) {
  const size_t steps = size_t(double(frames_) * kRate / frequency);
  strength_.resize(steps);
  level_.resize(steps);
  const int size = kiss_fftr_next_fast_size_real(int(std::lround(frequency * kWindow)));
  const std::unique_ptr<kiss_fftr_state, FreeTransform> transform(kiss_fftr_alloc(size, 0, nullptr, nullptr));
  const Semitones semitones(frequency, size);
  std::vector<float> shape(static_cast<size_t>(size)), window(shape.size());
  for (int i = 0; i < size; ++i)
    shape[i] = kUsualSize / float(size) * (0.5f - 0.5f * std::cos(2 * std::numbers::pi_v<float> * i / size));
  std::vector<kiss_fft_cpx> spectrum(size / 2 + 1);
  std::vector<std::vector<float>> heard(kBefore + 1, std::vector<float>(semitones.count()));
  // All channels as one, with a window's length of silence around them; only what is new is added to it.
  const int lone = LoneChannel(samples, channels);
  std::vector<float> sound(window.size());
  int64_t end = -size / 2;
  for (size_t step = 0; step < steps; ++step) {
    const int64_t wanted = FrameOf(double(step)) + size / 2;
    const auto added = size_t(std::min<int64_t>(wanted - end, size));
    std::copy(sound.begin() + ptrdiff_t(added), sound.end(), sound.begin());
    end = wanted - int64_t(added);
    for (size_t i = sound.size() - added; i < sound.size(); ++i, ++end) {
      float sum = 0;
      if (end >= 0 && end < frames_) {
        const float* const frame = &samples[size_t(end * channels)];
        sum = lone < 0 ? std::accumulate(frame, frame + channels, 0.0f) / float(channels) : frame[lone];
      }
      sound[i] = sum;
    }
    float energy = 0;
    for (int i = 0; i < size; ++i) window[i] = sound[i] * shape[i];
    for (int i = 0; i < size; i += 4) energy += window[i] * window[i];  // every fourth tells enough
    level_[step] = std::sqrt(energy);
    kiss_fftr(transform.get(), window.data(), spectrum.data());
    std::vector<float>& now = heard[step % heard.size()];
    const std::vector<float>& before = heard[(step + 1) % heard.size()];
    semitones.Read(spectrum.data(), now.data());
    float rise = 0;
    for (size_t band = 0; band < now.size(); ++band) {
      float highest = before[band];
      if (band > 0) highest = std::max(highest, before[band - 1]);
      if (band + 1 < now.size()) highest = std::max(highest, before[band + 1]);
      rise += std::max(0.0f, now[band] - highest);
    }
    strength_[step] = rise;
    if (told && step % 1024 == 0) told(float(step) / float(steps));
  }
}

int64_t Attacks::FrameOf(double place) const {
  return int64_t(place * frequency_ / kRate);
}

// The chain that meets the most attack, with steps near to half a beat.
std::vector<int> Attacks::Borders(double halfBeat) const {
  const int count = int(strength_.size());
  const int shortest = std::max(1, int(halfBeat / 2)), longest = int(halfBeat * 2);
  std::vector<float> cost(size_t(longest) + 1);
  for (int length = shortest; length <= longest; ++length) {
    const double bend = std::log(length / halfBeat);
    cost[size_t(length)] = float(kBend * bend * bend);
  }
  std::vector<float> sum(strength_);
  std::vector<int> before(size_t(count), -1);
  for (int i = shortest; i < count; ++i) {
    float best = 0;
    for (int length = shortest; length <= std::min(longest, i); ++length) {
      const float with = sum[size_t(i - length)] - cost[size_t(length)];
      if (with > best) best = with, before[size_t(i)] = i - length;
    }
    sum[size_t(i)] += best;
  }
  if (count == 0) return {};
  std::vector<int> borders;
  const auto last = std::max_element(sum.end() - std::min(count, longest), sum.end());
  for (int at = int(last - sum.begin()); at >= 0; at = before[size_t(at)]) borders.push_back(at);
  std::reverse(borders.begin(), borders.end());
  return borders;
}

// Where the sound has fallen to half of what it was at its loudest, or the next tile.
int Attacks::EndOf(int begin, int next) const {
  float loudest = 0;
  for (int i = begin; i < next; ++i) {
    loudest = std::max(loudest, level_[size_t(i)]);
    if (level_[size_t(i)] < loudest / 2) return i;
  }
  return next;
}

std::vector<Attacks::Tile> Attacks::Follow(int halfBeat) const {
  const std::vector<int> borders = Borders(double(halfBeat) * kRate / frequency_);
  std::vector<float> attack;
  for (const int border : borders) attack.push_back(strength_[size_t(border)]);
  const auto strongOf = [&](size_t from, size_t to) {
    std::vector<float> some(attack.begin() + ptrdiff_t(from), attack.begin() + ptrdiff_t(to));
    const auto strong = some.begin() + ptrdiff_t(some.size() * 9 / 10);
    std::nth_element(some.begin(), strong, some.end());
    return *strong;
  };
  std::vector<int> begins;
  const float strongest = borders.empty() ? 0 : strongOf(0, borders.size());
  for (size_t i = 0, from = 0, to = 0; i < borders.size(); ++i) {
    // Towards the end the music before stands in for what is missing behind, or its last trembling counts as
    // strong.
    const int middle = std::min(borders[i], int(strength_.size()) - kNear);
    while (borders[from] < middle - kNear) ++from;
    while (to < borders.size() && borders[to] <= middle + kNear) ++to;
    const float weakest = std::max(kOfNear * strongOf(from, to), kOfAll * strongest);
    if (attack[i] > 0 && attack[i] >= weakest) begins.push_back(borders[i]);
  }
  std::vector<Tile> tiles;
  for (size_t i = 0; i < begins.size(); ++i) {
    const int next = i + 1 < begins.size() ? begins[i + 1] : int(strength_.size());
    tiles.push_back({FrameOf(begins[i] + kAhead), FrameOf(EndOf(begins[i], next))});
  }
  return tiles;
}
