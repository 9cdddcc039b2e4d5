#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "catalogue/songs/config_song_data_item.h"
#include "charts/note_data.h"

struct MidiEvent;

namespace Cantrel {

// Makes the notes of one difficulty for the older note engine.
class INoteGenerator {
 public:
  using OnProgress = std::function<void(float, const NoteList&)>;
  using OnComplete = std::function<void(const NoteList&)>;
  using OnError = std::function<void(const std::string&)>;

  virtual ~INoteGenerator() = default;
  // In the end one of the last two is called.
  virtual void GenerateNotes(std::string_view source, Difficulty difficulty, const OnProgress& onProgress,
                             const OnComplete& onComplete, const OnError& onError) = 0;
};

// Counts the notes anew and marks the borders of the song's sections. What follows the third section belongs
// to it, and the last note alone ends the round.
void MarkSections(const NoteList& notes);

// From a MIDI file in which each difficulty is written in a pitch range of its own.
class MidiNoteGenerator : public INoteGenerator {
 public:
  static constexpr int MicrosecondsPerSecond = 1000000;
  // By difficulty; both ends belong to it.
  static constexpr std::array<int, 5> lowestNotes{60, 72, 84, 96, 120}, highestNotes{64, 76, 88, 102, 124};

  void GenerateNotes(std::string_view source, Difficulty difficulty, const OnProgress& onProgress,
                     const OnComplete& onComplete, const OnError& onError) override;

  static Difficulty GetSuitableDifficulty(int note);  // `Easy` where none has it
  static float GetNoteTimeScaleApplied(const MidiEvent& event, float secondsPerTick,
                                       const ConfigSongDataItem& song);
};

}  // namespace Cantrel
