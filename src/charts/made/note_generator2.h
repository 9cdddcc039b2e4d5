#pragma once

#include "charts/made/audio_note_generator.h"

namespace engine {
class SoundData;
}

// Turns a sound into raw notes: one for each window in which something begins to sound.
struct NoteGenerator2 {
  static constexpr double kShortest = 30;  // seconds of a song

  struct Heard {
    std::string error;  // why there are no notes; else ""
    std::vector<AudioNoteGenerator::NoteData> notes;
    int bpm = 0;
    float duration = 0;  // of the sound
    std::vector<float> outline;
  };
  // Both from any thread; `told` hears how far it is, from 0 to 1.
  static Heard Listen(const std::string& path, const engine::SoundData& sound,
                      std::function<void(float)> told = {});
  static Heard IGetNoteData(const std::string& path, const std::string& file,
                            std::function<void(float)> told = {});
};
