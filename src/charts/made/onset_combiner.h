#pragma once

#include "charts/made/onset_file.h"

namespace ViravEro {

class NoteTPMControlDownbeatException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// How a stream fills the silences of a more important one. Seconds.
struct OnsetCombineSettings {
  float MinSilenceTimeToConsiderMerging = 0.1f;
  float MinTimeDistanceToHighPriorityNoteAfterMerge = 0.1f;
  float MaxHighPriorityNoteDuration = 3;
  float MinNoteDuration = 0.2f;
  float MinOverlapDurationPre = 0.7f, MinOverlapDurationPost = 0.7f;
  bool IsAlsoCombineBeatTracking = false, IsSyncNotePowerWithBeatPower = true;
  float MinValidBeatPowerDB = 20;
};

struct OnsetCombiner {
  // Both add notes of the lower stream to the main list. That of drums and instruments gives them one pitch.
  static void CombineWithLowerPriority(float songDuration, Notes& main, const Notes& lower,
                                       const OnsetCombineSettings& settings, int priority);
  static void CombineDrumOrInstrusment(float songDuration, Notes& main, Notes lower,
                                       const OnsetCombineSettings& settings, int priority);
  // From that place on the first note that starts at or after the time.
  static std::optional<size_t> GetNextIdxAfterTime(float time, const Notes& notes, size_t from);
};

// How dense a list of notes is, in taps a minute.
struct TPMSettings {
  TPMSettings(int target, int minimum, int maximum, float errorWindow)
      : TPMSettings(target, minimum, maximum, 0.2f, 3, errorWindow) {}
  TPMSettings(int target, int minimum, int maximum, float step, float window, float errorWindow);

  int targetAVG, minAllowed, maxAllowed;
  float timeStep, timeWindow, allowedErrorWindow;  // seconds

  void UpdateCalculatedTPMAndAVGTPM(const Notes& notes);
  void UpdateMaxMinEffectiveTPM();
  float EffectiveAVG = 0, EffectiveMin = 0, EffectiveMax = 0;
  std::vector<float> CalculatedTPM;  // of each window
};

// Merges the streams of an analysis: first who sings, then the melody, drums and instruments.
struct TPMControlDownbeat {
  float minPowerDB = 0;

  // None for a song without any stream. Throws a NoteTPMControlDownbeatException.
  std::optional<Notes> GetTPMNotes(ViravEroGenerator& generator, const TPMSettings& settings) const;
};

}  // namespace ViravEro
