/*
 * Merges the onset streams of an analysis into one list of notes, and measures how dense a list
 * is. GetTPMNotes starts from the voice, or from the melody if there is no voice, and passes that
 * list through OnsetCombiner once for each lesser stream, so a pass fills only what the earlier
 * ones left open. Merging and measuring both rely on lists sorted by time.
 */
#include "charts/made/onset_combiner.h"

#include <numeric>

namespace ViravEro {
namespace {

constexpr int kPitchOfDrums = 40;
constexpr float kTouching = 0.01f;  // seconds by which two notes may overlap and still follow each other

// A stream that is missing and one without notes count alike.
template <class T>
bool HasAny(const std::optional<std::vector<T>>& stream) {
  return stream && !stream->empty();
}

float MeanOf(std::span<const float> numbers) {
  return numbers.empty() ? 0 : std::accumulate(numbers.begin(), numbers.end(), 0.0f) / float(numbers.size());
}

// Walks both lists once. Behind each main note it takes the lower ones that start after the latest
// note kept, main or lower, and before the next main note. With main notes at 1.0 and 3.0 and
// lower ones at 1.2, 1.6 and 2.9, all 0.5 long, it adds those at 1.6 and 2.9.
void FillSilences(float songDuration, Notes& main, const Notes& lower, const OnsetCombineSettings& settings,
                  int priority) {
  Notes filled;
  std::optional<size_t> next = 0;  // of the lower ones; none when all lie behind
  for (size_t i = 0; i < main.size(); ++i) {
    filled.push_back(std::move(main[i]));
    const float until = i + 1 < main.size() ? main[i + 1].Time : songDuration;
    while (next) {
      const NoteData& before = filled.back();
      next = OnsetCombiner::GetNextIdxAfterTime(before.Time + before.Duration - kTouching, lower, *next);
      // The index stays on a note that starts too late here, since it may fit behind a later main
      // note.
      if (!next || lower[*next].Time >= until) break;
      // `before` points into `filled`, which may move as it grows, so it must not be used from
      // here on.
      NoteData& note = filled.emplace_back(lower[*next]);
      note.Priority = priority;
      // Cut at the next main note, but not below the minimum: a note at 2.9 before one at 3.0
      // lasts 0.2, not 0.1.
      note.Duration = std::max(std::min(note.Duration, until - note.Time), settings.MinNoteDuration);
      ++*next;
    }
  }
  main = std::move(filled);
}

}  // namespace

void OnsetCombiner::CombineWithLowerPriority(float songDuration, Notes& main, const Notes& lower,
                                             const OnsetCombineSettings& settings, int priority) {
  if (lower.empty()) return;
  // FillSilences adds nothing ahead of the first main note, so an early lower one is put there
  // first, and the filling then starts from it. `main` must not be empty.
  if (main.front().Time - lower.front().Time > settings.MinTimeDistanceToHighPriorityNoteAfterMerge) {
    main.insert(main.begin(), lower.front());
    main.front().Priority = priority;
  }
  FillSilences(songDuration, main, lower, settings, priority);
}

void OnsetCombiner::CombineDrumOrInstrusment(float songDuration, Notes& main, Notes lower,
                                             const OnsetCombineSettings& settings, int priority) {
  for (NoteData& note : lower) note.Midi = kPitchOfDrums;
  FillSilences(songDuration, main, lower, settings, priority);
}

std::optional<size_t> OnsetCombiner::GetNextIdxAfterTime(float time, const Notes& notes, size_t from) {
  while (from < notes.size() && notes[from].Time < time) ++from;
  return from < notes.size() ? std::optional(from) : std::nullopt;
}

// The lower bounds keep later divisions off zero and let the loop over the windows advance.
TPMSettings::TPMSettings(int target, int minimum, int maximum, float step, float window, float errorWindow)
    : targetAVG(std::clamp(target, 1, 1000)),
      minAllowed(std::clamp(minimum, 1, 1000)),
      maxAllowed(std::clamp(maximum, 1, 1000)),
      timeStep(std::clamp(step, 0.01f, 1000.0f)),
      timeWindow(std::clamp(window, 0.01f, 1000.0f)),
      allowedErrorWindow(std::clamp(errorWindow, 0.01f, 1000.0f)) {}

void TPMSettings::UpdateCalculatedTPMAndAVGTPM(const Notes& notes) {
  if (notes.empty()) return;
  CalculatedTPM.clear();
  size_t start = 0, end = 0;
  for (float time = 0; time <= notes.back().Time; time += timeStep) {
    while (notes[start].Time < time) ++start;
    while (end < notes.size() && notes[end].Time <= time + timeWindow) ++end;
    // The window that reaches the last note is not counted, nor any after it, so the song's end
    // doesn't thin the figures. Six notes in a window of 3 seconds make 120 a minute.
    if (end == notes.size()) break;
    CalculatedTPM.push_back(float(end - start) / timeWindow * 60);
  }
  if (!CalculatedTPM.empty()) EffectiveAVG = MeanOf(CalculatedTPM);
}

// Needs the windows of UpdateCalculatedTPMAndAVGTPM, so that has to run first. Of 20 windows the 5
// lowest and the 4 highest are averaged.
void TPMSettings::UpdateMaxMinEffectiveTPM() {
  if (CalculatedTPM.empty()) return;
  std::vector<float> sorted = CalculatedTPM;
  std::ranges::sort(sorted);
  EffectiveMin = MeanOf(std::span(sorted).first(sorted.size() / 4));
  EffectiveMax = MeanOf(std::span(sorted).last(sorted.size() / 5));
}

std::optional<Notes> TPMControlDownbeat::GetTPMNotes(ViravEroGenerator& generator,
                                                     const TPMSettings& settings) const {
  if (!HasAny(generator.BeatOnset())) {
    throw NoteTPMControlDownbeatException(
        "beatNotes must NOT be null or empty! Please use TPMControl for files without beat data!");
  }
  // At most 120 taps a minute means a wait of 0.5 seconds; 300 would mean 0.2, which `distance`
  // raises to 0.4.
  const float minWaitTime = std::max(60 / float(settings.maxAllowed), 0.05f),
              maxWaitTime = std::max(60 / float(settings.minAllowed), 0.05f),
              distance = std::max(minWaitTime, 0.4f);
  const OnsetCombineSettings combine{.MinSilenceTimeToConsiderMerging = distance,
                                     .MinTimeDistanceToHighPriorityNoteAfterMerge = distance,
                                     .MaxHighPriorityNoteDuration = maxWaitTime,
                                     .IsSyncNotePowerWithBeatPower = false,
                                     .MinValidBeatPowerDB = minPowerDB};
  const auto &vocal = generator.VocalOnset(), &melody = generator.MelodyOnset();
  const auto& drums = generator.DrumOnset();
  const auto& instruments = generator.InstrumentsOnset();
  if (!HasAny(vocal) && !HasAny(melody)) {
    if (!HasAny(drums) && !HasAny(instruments)) return std::nullopt;
    throw NoteTPMControlDownbeatException("there is neither a voice nor a melody to follow");
  }
  // With a duration of 0, nothing is added behind the last main note.
  const float duration = generator.Meta() ? generator.Meta()->Duration : 0;
  Notes main = HasAny(vocal) ? *vocal : *melody;
  // The number rises even if a stream is missing, so drums get 2 and instruments 3 in every song.
  int priority = 1;
  if (HasAny(vocal) && melody)
    OnsetCombiner::CombineWithLowerPriority(duration, main, *melody, combine, priority);
  ++priority;
  if (drums)
    OnsetCombiner::CombineDrumOrInstrusment(duration, main, {drums->begin(), drums->end()}, combine,
                                            priority);
  ++priority;
  if (instruments) OnsetCombiner::CombineDrumOrInstrusment(duration, main, *instruments, combine, priority);
  return main;
}

}  // namespace ViravEro
