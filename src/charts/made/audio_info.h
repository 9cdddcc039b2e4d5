#pragma once

#include <span>

#include "engine/sound/clip.h"
#include "engine/time/routine.h"
#include "game.h"

// Listens to a sound: its tempo, its grid of half beats, and the windows in which something begins to sound.
class AudioInfo {
 public:
  static constexpr float MIN_BEAT_LEVEL = 0.05f;  // of the first sample that counts as heard
  static constexpr int MIN_BPM_TO_GEN = 80, MAX_BPM_TO_GEN = 200;

  // Places in `Data` count single values, not frames.
  struct SampleInfo {
    int index = 0;
    double timeAppear = 0;  // seconds
    double waveValue = 0;
  };
  struct PeakSampleInfo {
    SampleInfo begin, end;  // `end` is the first that no longer belongs to it
    std::optional<SampleInfo> min, max;
    float avgPeak = 0, avgRange = 0;
    float volume = 0;  // root mean square
    bool hasChanceDual = false;

    void Measure(std::span<const float> data);  // its average and its volume, unless it is silent
    void CombinePeak(const PeakSampleInfo& other);
    double GetDuration() const { return end.timeAppear - begin.timeAppear; }
    void Calculate(std::span<const float> data, double sampleDuration);
    std::string ToString() const;
  };
  using Peaks = std::vector<PeakSampleInfo>;

  AudioInfo() = default;
  // Takes a moment for a long song; any thread.
  AudioInfo(const std::string& path, const SoundData& sound);
  // The same beside the frames.
  Routine Create(std::string path, Ref<AudioClip> clip);

  // The windows that follow the music: each begins with an attack and lasts as long as its sound, at most up
  // to the next one. What is quieter than `minBeat` on average begins none.
  Peaks GetPerfectPeakNote(std::span<const float> data, int channels, bool firstBPM, float minBeat);
  Peaks GeneratePeaks(std::span<const float> data, int channels, bool findFirstBPM) {
    return GetPerfectPeakNote(data, channels, findFirstBPM, 0);
  }
  // The even grid of half beats, without those that are silent. It begins with the first loud sample, or with
  // the first sharp rise.
  Peaks GetSampleEvent(std::span<const float> data, int channels, bool firstBPM);
  // The tempo by which such windows scroll: half of it where hardly anything moves in half beats.
  int TempoOf(const Peaks& peaks) const;

  static int GetFirstWave(std::span<const float> data, float minBeat);
  static int GetFirstBPM(std::span<const float> data, int sampleEachSegment, int segmentCount);
  // Whether the sound doesn't rise where the window begins.
  bool CanCombinePeaks(std::span<const float> data, const PeakSampleInfo& peak, float minBeat) const;
  // Adds the window, unless it is empty or silent.
  static PeakSampleInfo* AddPeak(std::span<const float> data, int beginIndex, int endIndex,
                                 double sampleDuration, Peaks& result);
  static float GetAvgValueBuffer(std::span<const float> data, int from, int to, float minValue);
  std::string ToString() const;

  // Keeps the measured tempo within the two above.
  void SetTempo(int measured);

  std::function<void(float)> told;  // how much of the sound is heard, from 0 to 1
  std::string Name, FilePath;
  int BPM = 0;
  float Duration = 0;  // seconds
  int Frequency = 0, Channels = 0;
  int Samples = 0, SamplesEachChannel = 0;
  float SamplesPerSecond = 0;
  float BPS = 0, DurationBeat = 0;
  int StepSamples = 0;  // of each channel in half a beat
  float TimeAppearFirstBPM = 0, TimeAppearFirstBeat = 0;
  std::vector<float> Data;  // interleaved
  std::span<const float> ChannelsData() const { return Data; }

 private:
  int FindStart(std::span<const float> data, int channels, bool firstBPM);
};
