#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/any.h"

namespace Cantrel {

// Of a pair ("Dual") there are two notes, one after the other, at the same moment.
enum class NoteDataType : int32_t {
  Single,
  Multi,
  Slash,
  Shake,
  Dual_Single,
  Dual_Multi,
  Hold,
  Slide,
  Dual_Slide,
  Multi_Sfx,
  Dual_Multi_Sfx,
  Companion_Tile,
  Big_Tile,
  Single_Mood_Change,
  Single_Flick,
  Dual_Single_Flick,
  Red_Tile_Single,
  Red_Tile_Multi,
  Red_Tile_Dual_Single,
  Red_Tile_Dual_Multi,
};

enum class GameMode : int32_t { None, Normal, Holder, Slider, Both };

// One note of a chart. The song's list, the field and the tile hold the same one.
struct NoteData {
  // At the borders of section s, counted from 1: 2s - 1 on its first note, 2s on its last.
  int noteEvent = -1;
  float timeKeepSong = 0.2f;         // seconds of the song that a press lets sound, in the note engine
  int indexTrack = 0;                // the song's section, from 1
  float speedBegin = 1;              // of that section
  float timeAppear = 0;              // seconds in the chart
  float timeAppearScaleApplied = 0;  // seconds in the song's sound
  int nodeID = 0;
  float realDuration = 0;  // seconds as written
  float duration = 0;      // seconds to hold the tile; 0 for a tap
  float durationScaleApplied = 0;
  int velocity = 0;  // of a flick: 96 down, 97 left, 98 up, 99 right
  int laneIndex = 0;
  int noteOrder = 0;
  int mood = -1;

  // Of a slide: the lane of its last point, then for each point its lane and the way to the next one in ticks
  // and in seconds.
  int laneSlider = 0;
  std::optional<std::vector<int>> segmentLane, segmentMidi;
  std::optional<std::vector<float>> segmentDurationScaled;

  NoteDataType type = NoteDataType::Single;
  bool isLastNote = false;
  bool excludeFromRendering = false;
  int midiDuration = 0, midiTimeOn = 0;  // ticks
  bool inCompanionPhase = false;
  bool forceLanePos = false;  // its lane stays as the chart has it
  int numberOfTap = 0;        // of a big tile
  bool tutorial2_firstNote = false;
  std::map<std::string, engine::Any> dataDic;
  static constexpr const char* MOOD_CODE = "moodChangeCode";  // there: the mood that begins with the note

  int midiTimeOff() const { return midiTimeOn + midiDuration; }
  // Without `tutorial2_firstNote` and `dataDic`.
  std::shared_ptr<NoteData> Clone() const;
  std::optional<int> MoodCode() const;
  std::string ToString() const;
};
using NoteList = std::vector<std::shared_ptr<NoteData>>;

// Times of notes in a chart, both included.
struct NoteRange {
  float from, to;
};

// A sound inside a long note.
struct NoteSfx {
  std::string trackName;
  float timeAppear = 0;  // seconds from the start of the note
  float timeSyncMusic = 0;
};

}  // namespace Cantrel
