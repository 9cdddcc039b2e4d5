#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/sound/clip.h"

namespace Norq::Gdk {

// Measures how loud decoded sound is. What can't be measured is NaN, with a line in the log, and silence is
// minus infinity: who makes a volume of a level must check that it is finite.
class DSPHelper {
 public:
  static constexpr float K_WEIGHTING_FILTER[] = {0, 0.1f, 0.2f, 0.3f, 0.4f};

  // Decibels of the average level, between two times in seconds or over all.
  static float CalculateAverageDB(const engine::Ref<engine::AudioClip>& clip, float startTime, float endTime);
  // Any thread.
  static float CalculateAverageDB(const engine::SoundData& sound, float startTime, float endTime);
  static float CalculateAverageDB(const engine::Ref<engine::AudioClip>& clip);
  // The gain that brings one level to another.
  static float CalculateVolumeAdjustment(float sourceDB, float targetDB);

  static double CalculateLUFS(const engine::Ref<engine::AudioClip>& clip);
  static std::vector<float> ApplyLoudnessFilter(std::span<const float> samples);
  static double CalculateShortTermLoudness(std::span<const float> samples, int sampleRate);
  static double CalculateIntegratedLoudness(std::span<const float> samples, double shortTermLoudness = 0);
  static double CalculateRMS(std::span<const float> samples);
  static float CalculateGainToMatchLUFS(double lufs1, double lufs2);
  // A copy at another loudness; none without a clip.
  static engine::Ref<engine::AudioClip> AdjustAudioClipLUFS(const engine::Ref<engine::AudioClip>& clip,
                                                            double targetLUFS);

  static void DebugLog(std::string_view message);
  static void DebugLogError(std::string_view message);
};

}  // namespace Norq::Gdk
