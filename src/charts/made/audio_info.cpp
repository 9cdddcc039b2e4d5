/*
 * Reads a sound into memory, measures its tempo and cuts it into windows from which tiles can be
 * made. The tempo comes first, because StepSamples, half a beat in frames, steers both ways of
 * cutting: GetSampleEvent lays an even grid, while GetPerfectPeakNote follows the beginnings that
 * Attacks finds. Both hand their windows to AddPeak, which drops empty and silent ones.
 */
#include "charts/made/audio_info.h"

#include "charts/made/attacks.h"
#include "engine/data/text.h"
#include "engine/sound/tempo.h"

AudioInfo::AudioInfo(const std::string& path, const SoundData& sound)
    : Name(path.substr(path.find_last_of('/') + 1)),
      FilePath(path),
      BPM(MeasureTempo(sound)),
      Duration(float(sound.Length())),
      Frequency(sound.frequency()),
      Channels(sound.channels()),
      Samples(int(sound.frames())),
      SamplesEachChannel(Samples),
      SamplesPerSecond(float(Frequency)) {
  // Needs SamplesPerSecond, which the initialisers have set by now.
  SetTempo(BPM);
  Data.resize(size_t(Samples) * size_t(Channels));
  sound.Read(0, Data);
}

// Halves or doubles once: 210 becomes 105, and 70 becomes 140. At 120 BPM and 48000 frames a
// second a beat lasts 0.5 seconds and StepSamples is 12000. Call it before windows are made, since
// they depend on StepSamples.
void AudioInfo::SetTempo(int measured) {
  BPM = measured > MAX_BPM_TO_GEN ? measured / 2 : measured < MIN_BPM_TO_GEN ? measured * 2 : measured;
  BPS = float(BPM) / 60;
  DurationBeat = 60 / float(BPM);
  StepSamples = int(DurationBeat * 0.5f * SamplesPerSecond);
}

Routine AudioInfo::Create(std::string path, Ref<AudioClip> clip) {
  if (!clip) co_return;
  // The background work has its own path and sound and touches nothing of this object. Its result
  // then replaces the whole object, `told` included, so set `told` after this has ended.
  const auto listen = [path, sound = clip->sound()] { return AudioInfo(path, *sound); };
  *this = co_await InBackground(listen);
}

// ---- The even grid

int AudioInfo::FindStart(std::span<const float> data, int channels, bool firstBPM) {
  constexpr int kBeforeRise = 600;
  const int heard = GetFirstWave(data, MIN_BEAT_LEVEL);
  const int start = firstBPM ? std::max(GetFirstBPM(data, 30, 3000) - kBeforeRise, 0) : heard;
  const double sampleDuration = 1.0 / (SamplesPerSecond * float(channels));
  TimeAppearFirstBPM = float(start * sampleDuration);
  TimeAppearFirstBeat = float(heard * sampleDuration);
  return start;
}

AudioInfo::Peaks AudioInfo::GetSampleEvent(std::span<const float> data, int channels, bool firstBPM) {
  int start = FindStart(data, channels, firstBPM);
  const int heard = GetFirstWave(data, MIN_BEAT_LEVEL);
  const double sampleDuration = 1.0 / (SamplesPerSecond * float(channels));
  Peaks grid;
  // A long stretch between the first heard value and the rise becomes one window of its own, ahead
  // of the grid.
  if (start - heard >= StepSamples) AddPeak(data, heard, start, sampleDuration, grid);
  const int last = int(data.size()) - 1, step = StepSamples * channels;
  // A step of 0 would loop for ever. The last window is cut short at the last value.
  for (; start <= last && step > 0; start += step)
    AddPeak(data, start, std::min(start + step, last), sampleDuration, grid);
  return grid;
}

int AudioInfo::GetFirstWave(std::span<const float> data, float minBeat) {
  // Silence gives 0 too, just like a sound that is loud from its first value.
  const auto first = std::ranges::find_if(data, [&](float value) { return std::abs(value) >= minBeat; });
  return first == data.end() ? 0 : int(first - data.begin());
}

int AudioInfo::GetFirstBPM(std::span<const float> data, int sampleEachSegment, int segmentCount) {
  constexpr float kRise = 0.15f;
  if (data.empty()) return 0;
  const int heard = GetFirstWave(data, MIN_BEAT_LEVEL);
  float before = data[size_t(heard)];
  // Compares the mean loudness of neighbouring segments: 0.10 followed by 0.30 exceeds the rise of
  // 0.15 and gives the start of the louder one. With 3000 segments of 30 it searches at most 90000
  // values, then falls back to the first heard one.
  for (int place = heard; segmentCount > 0 && place < int(data.size()); --segmentCount) {
    const size_t length = std::min(size_t(std::max(sampleEachSegment, 1)), data.size() - size_t(place));
    const auto segment = data.subspan(size_t(place), length);
    double sum = 0;
    for (const float value : segment) sum += std::abs(value);
    const float mean = float(sum / double(segment.size()));
    if (mean - before > kRise) return place;
    place += int(segment.size());
    before = mean;
  }
  return heard;
}

AudioInfo::PeakSampleInfo* AudioInfo::AddPeak(std::span<const float> data, int beginIndex, int endIndex,
                                              double sampleDuration, Peaks& result) {
  // An end may lie just behind the data; its value is then 0.
  const auto placeOf = [&](int index) {
    return SampleInfo{index, index * sampleDuration, index < int(data.size()) ? data[size_t(index)] : 0};
  };
  if (beginIndex < 0 || beginIndex >= endIndex) return nullptr;
  PeakSampleInfo peak{placeOf(beginIndex), placeOf(endIndex)};
  peak.Measure(data);
  // Measure leaves the average at 0 for silence.
  if (!(peak.avgPeak > 0)) return nullptr;
  // Counts the windows kept so far, not the half beats: with seven in the list, the new one is the
  // eighth and gets the mark.
  peak.hasChanceDual = (result.size() + 1) % 8 == 0;
  // The pointer holds only until the list grows again.
  return &result.emplace_back(peak);
}

bool AudioInfo::CanCombinePeaks(std::span<const float> data, const PeakSampleInfo& peak,
                                float minBeat) const {
  // Compares a quarter of a beat's worth of values on either side of the border. 0.3 before and
  // 0.2 after gives true; 0.2 before and 0.3 after gives false, unless 0.3 is below `minBeat`.
  const int half = StepSamples / 2, begin = peak.begin.index;
  if (begin < half) return true;
  const float after = GetAvgValueBuffer(data, begin, begin + half, 0);
  return after < minBeat || GetAvgValueBuffer(data, begin - half, begin, 0) > after;
}

float AudioInfo::GetAvgValueBuffer(std::span<const float> data, int from, int to, float minValue) {
  // A range that reaches the end of the data gives 0; it isn't clipped.
  if (from < 0 || to >= int(data.size()) || from >= to) return 0;
  double sum = 0;
  int count = 0;
  for (int i = from; i < to; ++i) {
    const float value = std::abs(data[size_t(i)]);
    // Quiet values count neither in the sum nor in the number: 0.1 and -0.3 with a minimum of 0.2
    // average 0.3.
    if (value < minValue) continue;
    sum += value;
    ++count;
  }
  return count == 0 ? 0 : float(sum / count);
}

// ---- The music

AudioInfo::Peaks AudioInfo::GetPerfectPeakNote(std::span<const float> data, int channels, bool firstBPM,
                                               float minBeat) {
  // Called for the two start times it stores. The place it returns isn't needed, as the windows
  // come from the attacks.
  FindStart(data, channels, firstBPM);
  Peaks peaks;
  const double sampleDuration = 1.0 / (SamplesPerSecond * float(channels));
  for (const Attacks::Tile& tile : Attacks(data, channels, SamplesPerSecond, told).Follow(StepSamples)) {
    const int begin = int(tile.begin) * channels, end = int(tile.end) * channels;
    if (minBeat > 0 && GetAvgValueBuffer(data, begin, begin + StepSamples / 2, 0) < minBeat) continue;
    AddPeak(data, begin, end, sampleDuration, peaks);
  }
  return peaks;
}

int AudioInfo::TempoOf(const Peaks& peaks) const {
  constexpr int kFast = 160;
  constexpr double kFewest = 0.3, kHalfBeat = 0.75;  // of a beat, below which a tile follows at half of one
  if (BPM < kFast) return BPM;
  // At 200 BPM a beat lasts 0.3 seconds, so windows less than 0.225 seconds apart are close. With
  // 20 close ones among 100 the answer is 100, with 40 it stays 200.
  size_t close = 0;
  for (size_t i = 1; i < peaks.size(); ++i)
    close += peaks[i].begin.timeAppear - peaks[i - 1].begin.timeAppear < kHalfBeat * DurationBeat;
  return double(close) < kFewest * double(peaks.size()) ? BPM / 2 : BPM;
}

// ---- Records

void AudioInfo::PeakSampleInfo::Measure(std::span<const float> data) {
  const size_t first = std::min(size_t(begin.index), data.size()),
               last = std::min(size_t(end.index), data.size());
  double sum = 0, squares = 0;
  for (const float value : data.subspan(first, last - first)) {
    sum += std::abs(value);
    squares += double(value) * value;
  }
  // An empty range leaves here too, before the divisions by its length.
  if (!(sum > 0)) return;
  avgPeak = float(sum / double(last - first));
  volume = float(std::sqrt(squares / double(last - first)));
}

void AudioInfo::PeakSampleInfo::Calculate(std::span<const float> data, double sampleDuration) {
  if (!min) min = begin;
  if (!max) max = begin;
  min->waveValue = max->waveValue = 0;
  for (int i = begin.index; i < std::min(end.index, int(data.size())); ++i) {
    // Magnitudes are compared but the sign is kept: -0.8 wins over 0.5. Among equals the first
    // stays.
    if (std::abs(data[size_t(i)]) > std::abs(max->waveValue)) max = {i, i * sampleDuration, data[size_t(i)]};
  }
  Measure(data);
}

void AudioInfo::PeakSampleInfo::CombinePeak(const PeakSampleInfo& other) {
  end = other.end;
  min = other.min;
  max = other.max;
  avgPeak = other.avgPeak;
  avgRange = other.avgRange;
}

std::string AudioInfo::PeakSampleInfo::ToString() const {
  const SampleInfo loudest = max.value_or(SampleInfo());
  return "begin: " + std::to_string(begin.index) + " - end: " + std::to_string(end.index) +
         " - avg peak: " + ToText(avgPeak) + "max: " + ToText(loudest.waveValue) +
         "  index : " + std::to_string(loudest.index);
}

std::string AudioInfo::ToString() const {
  return "Channels: " + std::to_string(Channels) + ", Samples: " + std::to_string(Samples) +
         ", Frequency: " + std::to_string(Frequency) + ", Duration: " + ToText(Duration) +
         ", BPM: " + std::to_string(BPM) + ", FilePath: " + FilePath;
}
