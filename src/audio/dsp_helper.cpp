/*
 * Measures how loud a sound is and works out the factor that brings it to another loudness. The
 * samples are read into a buffer, and their mean square becomes decibels; for LUFS, stereo is
 * first mixed down to mono and passed through ApplyLoudnessFilter. A measurement that can't be
 * made is logged and gives NaN, while pure silence gives minus infinity, so callers have to expect
 * both.
 */
#include "audio/dsp_helper.h"

#include "engine/data/text.h"
#include "game.h"

namespace Norq::Gdk {
namespace {

// NaN compares unequal even to itself, so test for it with std::isnan. It also carries through any
// gain computed from it.
constexpr float kNone = std::numeric_limits<float>::quiet_NaN();
constexpr const char* kUnreadable = "Failed to get data from AudioClip.";

// In double precision: a long song's sum would outgrow a float, and the quiet rest would no longer count.
double MeanSquare(std::span<const float> samples) {
  double sum = 0;
  for (float sample : samples) sum += double(sample) * sample;
  return sum / double(samples.size());
}

// All samples between two frames; none where there are none, which is logged.
std::vector<float> ReadSamples(const Ref<AudioClip>& clip, int first, int count) {
  // Channels are interleaved: count is in frames, the buffer in single samples.
  std::vector<float> samples(size_t(count) * clip->channels());
  if (clip->GetData(samples, first)) return samples;
  DSPHelper::DebugLogError(kUnreadable);
  return {};
}

// Samples of 0.5 and -0.5 have the mean square 0.25 and the root 0.5, which is about -6 dB; full
// scale is 0 dB.
float Decibels(std::span<const float> samples) {
  return samples.empty() ? kNone : 20 * std::log10(float(std::sqrt(MeanSquare(samples))));
}

}  // namespace

float DSPHelper::CalculateAverageDB(const Ref<AudioClip>& clip, float startTime, float endTime) {
  if (clip) return CalculateAverageDB(*clip->sound(), startTime, endTime);
  DebugLogError("AudioClip is null!");
  return kNone;
}

float DSPHelper::CalculateAverageDB(const SoundData& sound, float startTime, float endTime) {
  // Of a sound of 180 seconds, 170 to 200 becomes 170 to 180. A range wholly outside shrinks to
  // nothing and is refused below.
  startTime = std::clamp(startTime, 0.0f, float(sound.Length()));
  endTime = std::clamp(endTime, 0.0f, float(sound.Length()));
  // Negated so that a NaN time is refused too.
  if (!(startTime < endTime)) {
    DebugLogError("Invalid time range. Start time must be less than end time.");
    return kNone;
  }
  const auto frame = [&](float time) {
    // The product is a float and may round to beyond the last frame, hence the limit.
    return std::min(int64_t(time * float(sound.frequency())), sound.frames());
  };
  const int64_t first = frame(startTime), count = frame(endTime) - first;
  // A valid range can still lie within one frame: at 44100 Hz, 1 to 1.00001 seconds starts and
  // ends at frame 44100.
  if (count < 1) {
    DebugLogError("No samples found in the specified range.");
    return kNone;
  }
  std::vector<float> samples(size_t(count) * size_t(sound.channels()));
  sound.Read(first, samples);
  return Decibels(samples);
}

float DSPHelper::CalculateAverageDB(const Ref<AudioClip>& clip) {
  if (!clip) {
    DebugLogError("AudioClip is null!");
    return kNone;
  }
  return Decibels(ReadSamples(clip, 0, clip->samples()));
}

// A factor for the samples, not decibels: from -20 to -14 dB it is 10^(6/20), about 2.
float DSPHelper::CalculateVolumeAdjustment(float sourceDB, float targetDB) {
  return std::pow(10.0f, (targetDB - sourceDB) / 20);
}

double DSPHelper::CalculateLUFS(const Ref<AudioClip>& clip) {
  if (!clip) {
    DebugLogError(kUnreadable);
    return kNone;
  }
  std::vector<float> samples = ReadSamples(clip, 0, clip->samples());
  if (samples.empty()) return kNone;
  if (clip->channels() == 2) {
    // Works in place because the write never overtakes the reads: k = 1 reads 2 and 3 and writes
    // 1.
    for (size_t k = 0; k < samples.size() / 2; ++k) samples[k] = (samples[2 * k] + samples[2 * k + 1]) * 0.5f;
    samples.resize(samples.size() / 2);
  }
  const double loudness = CalculateIntegratedLoudness(ApplyLoudnessFilter(samples));
  DebugLog("LUFS value from " + clip->name + ": " + ToText(loudness));
  return loudness;
}

std::vector<float> DSPHelper::ApplyLoudnessFilter(std::span<const float> samples) {
  std::vector<float> weighted(samples.size());
  if (samples.size() < 2) return weighted;
  for (size_t j = 0; j < samples.size(); ++j) {
    weighted[j] = samples[j] * K_WEIGHTING_FILTER[j % std::size(K_WEIGHTING_FILTER)];
  }
  return weighted;
}

double DSPHelper::CalculateShortTermLoudness(std::span<const float> samples, int sampleRate) {
  const size_t window = 3 * size_t(sampleRate);
  double sum = 0;
  int windows = 0;
  // Windows of three seconds lie side by side, and one counts only if samples follow it. At 48000
  // Hz, 400000 samples give two windows of 144000, and the rest is left out.
  for (size_t start = 0; window > 0 && start + window < samples.size(); start += window) {
    const double rms = CalculateRMS(samples.subspan(start, window));
    sum += 10 * std::log10(rms * rms);
    ++windows;
  }
  return windows ? sum / windows : kNone;
}

double DSPHelper::CalculateIntegratedLoudness(std::span<const float> samples, double /*shortTermLoudness*/) {
  return 10 * std::log10(MeanSquare(samples));
}

double DSPHelper::CalculateRMS(std::span<const float> samples) {
  return std::sqrt(MeanSquare(samples));
}

// The wanted loudness comes first and the present one second, the reverse of
// CalculateVolumeAdjustment: -14 and -20 give about 2.
float DSPHelper::CalculateGainToMatchLUFS(double lufs1, double lufs2) {
  return float(std::pow(10.0, (lufs1 - lufs2) / 20));
}

// The given clip stays as it is; the scaled samples go into a new one with the same channels and
// rate.
Ref<AudioClip> DSPHelper::AdjustAudioClipLUFS(const Ref<AudioClip>& clip, double targetLUFS) {
  if (!clip) return {};
  std::vector<float> samples = ReadSamples(clip, 0, clip->samples());
  const float gain = float(std::pow(10.0, (targetLUFS - CalculateLUFS(clip)) / 20));
  for (float& sample : samples) sample *= gain;
  return MakeClip(clip->name + " AdjustedClip",
                  std::make_shared<SoundData>(clip->channels(), clip->frequency(), std::move(samples)));
}

void DSPHelper::DebugLog(std::string_view message) {
  LogInfo("[DSHelper] " + std::string(message));
}
void DSPHelper::DebugLogError(std::string_view message) {
  LogError("[DSHelper] " + std::string(message));
}

}  // namespace Norq::Gdk
