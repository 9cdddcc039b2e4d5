#pragma once

#include <numbers>

#include "engine/sound/mixer.h"
#include "engine/sound/voice.h"

// Sounds to play, and ears to hear what came of them.

namespace engine {

inline std::shared_ptr<const SoundData> Tone(double hertz, double seconds, int frequency = 48000,
                                             int channels = 2, float loudness = 0.5f) {
  std::vector<float> samples(size_t(seconds * frequency) * channels);
  for (size_t i = 0; i < samples.size(); ++i) {
    samples[i] = loudness * float(std::sin(2 * std::numbers::pi * hertz * double(i / channels) / frequency));
  }
  return std::make_shared<SoundData>(channels, frequency, std::move(samples));
}

// A short click on each second, beginning with its loudest sample.
inline std::vector<float> ClickSamples(double seconds, int frequency, int channels) {
  std::vector<float> samples(size_t(seconds * frequency) * channels);
  const int length = frequency / 100;
  for (size_t i = 0; i < samples.size(); ++i) {
    const size_t place = i / channels % frequency;
    if (int(place) < length)
      samples[i] = 0.8f * float(std::cos(place * 1500.0 / frequency) * (1 - double(place) / length));
  }
  return samples;
}
inline std::shared_ptr<const SoundData> Clicks(double seconds, int frequency = 48000, int channels = 2) {
  return std::make_shared<SoundData>(channels, frequency, ClickSamples(seconds, frequency, channels));
}

// The mixer on a device that asks for its buffers when the test says so.
class FakeDevice {
 public:
  explicit FakeDevice(int bufferFrames = 256, int rate = 48000)
      : mixer({.rate = rate, .bufferFrames = bufferFrames, .now = [this] { return time; }}) {}

  // Lets the device play for that long. It asks for each buffer when the one before begins to sound.
  void Play(double seconds) {
    const double end = time + seconds;
    while (next_ < end) {
      time = std::max(time, next_);
      Ask();
    }
    time = end;
  }
  // Nobody asks for sound for a while; then another device does.
  void Unplug(double seconds, int bufferFrames) {
    next_ = time += seconds;
    mixer.RestartClock();
    mixer.SetBufferFrames(bufferFrames);
  }
  void Ask() {
    std::vector<float> buffer(2 * size_t(mixer.bufferFrames()));
    mixer.WorkAhead();
    mixer.Render(buffer, time);
    heard.insert(heard.end(), buffer.begin(), buffer.end());
    mixer.CleanUp();
    next_ += double(mixer.bufferFrames()) / mixer.rate();
  }

  double time = 0;
  std::vector<float> heard;  // stereo
  Mixer mixer;

 private:
  double next_ = 0;
};

inline float Peak(std::span<const float> samples) {
  float peak = 0;
  for (float sample : samples) peak = std::max(peak, std::abs(sample));
  return peak;
}

// Of the left channel, from its rising zero crossings.
inline double MeasureHertz(std::span<const float> stereo, int rate = 48000) {
  double first = -1, last = -1;
  int waves = 0;
  for (size_t i = 2; i + 1 < stereo.size(); i += 2) {
    if (!(stereo[i - 2] < 0 && stereo[i] >= 0)) continue;
    last = double(i / 2) - stereo[i] / (stereo[i] - stereo[i - 2]);
    if (first < 0) first = last;
    ++waves;
  }
  return waves > 1 ? (waves - 1) * rate / (last - first) : 0;
}

// Where clicks begin, in seconds, of the left channel.
inline std::vector<double> FindClicks(std::span<const float> stereo, int rate = 48000) {
  std::vector<double> found;
  size_t quietSince = 0;
  for (size_t i = 0; i < stereo.size(); i += 2) {
    if (std::abs(stereo[i]) < 0.2f) continue;
    if (found.empty() || i - quietSince > size_t(rate) / 10) found.push_back(double(i / 2) / rate);
    quietSince = i;
  }
  return found;
}

// The greatest step between two samples of one channel: a crackle is one that the sound itself doesn't have.
inline float SteepestStep(std::span<const float> stereo) {
  float steepest = 0;
  for (size_t i = 2; i < stereo.size(); ++i)
    steepest = std::max(steepest, std::abs(stereo[i] - stereo[i - 2]));
  return steepest;
}

}  // namespace engine
