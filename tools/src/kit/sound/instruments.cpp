/*
 * Holds the fixed table of instruments and finds one by its name.
 */
#include "kit/sound/instruments.h"

namespace sound {
namespace {

// Rows are filled in by position, so their order of values must follow the fields of Instrument;
// values left out at the end take their defaults. "air" and "sine" mustn't become names here: the
// effects look a voice up in this table as well, and a found instrument would be played in place
// of the sound made there.
constexpr Instrument kInstruments[] = {
    {"piano", 0, 0, 0.12f},
    {"bright", 0, 1, 0.12f},
    {"soft", 8, 0, 0.15f},
    {"tine", 0, 4, 0.15f},
    {"harpsichord", 0, 6, 0.1f},
    {"celesta", 0, 8, 0.4f},
    {"glockenspiel", 0, 9, 0.6f},
    {"musicbox", 0, 10, 0.6f},
    {"vibraphone", 0, 11, 0.4f},
    {"marimba", 0, 12, 0.3f},
    {"xylophone", 0, 13, 0.3f},
    {"bells", 0, 14, 1.0f},
    {"organ", 0, 19, 0.2f},
    {"accordion", 0, 21, 0.1f},
    {"guitar", 0, 24, 0.25f},
    {"steel", 0, 25, 0.25f},
    {"bass", 0, 32, 0.12f},
    {"electricbass", 0, 33, 0.1f},
    {"synthbass", 0, 38, 0.06f},
    {"violin", 0, 40, 0.12f},
    {"viola", 0, 41, 0.12f},
    {"cello", 0, 42, 0.15f},
    {"contrabass", 0, 43, 0.15f},
    {"tremolo", 0, 44, 0.2f},
    {"pizzicato", 0, 45, 0.4f},
    {"harp", 0, 46, 0.6f},
    {"timpani", 0, 47, 0.6f},
    {"strings", 0, 48, 0.2f},
    {"slowstrings", 0, 49, 0.35f},
    {"choir", 0, 52, 0.3f},
    {"trumpet", 0, 56, 0.08f},
    {"trombone", 0, 57, 0.1f},
    {"tuba", 0, 58, 0.1f},
    {"horns", 0, 60, 0.15f},
    {"brass", 0, 61, 0.1f},
    {"oboe", 0, 68, 0.1f},
    {"bassoon", 0, 70, 0.1f},
    {"clarinet", 0, 71, 0.1f},
    {"piccolo", 0, 72, 0.1f},
    {"flute", 0, 73, 0.12f},
    {"recorder", 0, 74, 0.1f},
    {"square", 0, 80, 0.05f},
    {"saw", 0, 81, 0.05f},
    {"warmpad", 0, 89, 0.5f},
    {"polysynth", 0, 90, 0.15f},
    {"kalimba", 0, 108, 0.4f},
    {"drums", 128, 0, 1, 0, true},
    {"electronicdrums", 128, 24, 1, 0, true},
    {"brushes", 128, 40, 1, 0, true},
    {"orchestradrums", 128, 48, 1, 0, true},
};

}  // namespace

// The name must match exactly, including case, and the first match wins, so a second row of the
// same name would never be found. The pointer leads into the table and stays valid as long as the
// program runs.
const Instrument* FindInstrument(std::string_view name) {
  for (const Instrument& instrument : kInstruments) {
    if (instrument.name == name) return &instrument;
  }
  return nullptr;
}

}  // namespace sound
