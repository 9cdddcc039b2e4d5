#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

// A chart in plain ticks, beside the notes that the field plays (Cantrel::NoteData).
struct NoteData {
  float timeAppear = 0;  // seconds
  int nodeID = 0;
  float duration = 0;  // seconds
  int durationInTick = 0, tickAppear = 0;
  float volume = 0;
};

struct MidiData {
  std::string songName;
  float beatsPerMinute = 0, deltaTickPerQuarterNote = 0;
  int denominator = 0;
  float delay = 0;
  std::map<int, std::vector<NoteData>> notesData;  // by track
};

// How many notes of a song were moved onto its beats.
struct SnapObject {
  SnapObject(std::string audioName, int totalNote, int totalSnappedNote, int forwardNote, int backwardNote)
      : audioName(std::move(audioName)),
        totalNote(totalNote),
        totalSnappedNote(totalSnappedNote),
        forwardNote(forwardNote),
        backwardNote(backwardNote) {}

  std::string audioName;
  int totalNote, totalSnappedNote, forwardNote, backwardNote;
};
