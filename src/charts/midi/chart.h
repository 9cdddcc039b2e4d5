#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "catalogue/songs/config_song_data_item.h"
#include "charts/midi/midi_file.h"
#include "charts/note_data.h"

// What goes into the reading of a chart and what comes out of it. None of it is shared with the game, so a
// chart can be read on any thread.

// The gameplay elements that a player meets.
struct ChartSwitches {
  bool Intensity = true;  // tiles in pairs
  bool CompanionTile = true, SliderTile = true, BigTile = true, LongDotTile = true;
  bool TempoFollow = true;  // the field's speed follows the tempo
  bool MoodChange = true;
  bool WavyAndFlickNote = true;
  bool forceMotif = false;  // every note keeps its lane

  static ChartSwitches AllOff() { return {false, false, false, false, false, false, false, false, false}; }
};

// The sections of a song, as its row has them.
struct SongSections {
  std::vector<float> starts, speeds, scaledStarts;

  // Of the last that starts at or before that time.
  size_t IndexAt(float seconds) const;
};

struct ChartTask {
  SongSections sections = {{0}, {1}, {}};
  float noteTimeUnit = 0;  // milliseconds; up to 0.1 the chart is read in the old format
  float startTime = 0, endTime = 0;
  float beginDistanceBySecond = 0;
  ChartSwitches switches;
  int tutorialsSeen = 0;  // bits: 1 slide, 2 companion, 4 big tile
  uint64_t seed = 1;      // of the lanes in the old format
};

// What a chart may say about its song, as JSON in a text event. Of several the later one wins.
struct MidiJsonHeader {
  int isCrypto = 0;
  float gameSpeedIncrease = 0;
  std::string str_SongClip, str_SongSpeed;
  float beginDistanceBySecond = 0, addExtraDistance = 0;
  bool isChangePitch = false;
  float noteTimeUnit = 0;
};

struct MoodChange {
  float time;  // seconds in the song's sound
  int mood;
  friend bool operator==(const MoodChange&, const MoodChange&) = default;
};

// What the file says of itself, for people.
struct MidiHeader {
  struct TimeSignature {
    int numerator, denominator;
  };
  struct KeySignature {
    std::string key, scale;  // "Bb", "Major"
  };
  std::string name;
  std::vector<std::string> texts;
  std::vector<TimeSignature> times;
  std::vector<KeySignature> keys;
};

struct ParsedChart {
  std::string error;  // why there are no notes; else ""

  // What holds even when there are none.
  MidiHeader about;
  std::vector<std::string> log;  // lines for those who make charts
  std::optional<MidiJsonHeader> header;
  int beatsPerMinute = 120;
  std::optional<bool> canMovePerfectLine;

  Cantrel::NoteList notes;
  Cantrel::NoteList unordered;  // the same as the file ends them, before some were joined
  // The field's speed by time, or none. A time of -1 marks a tempo instead.
  std::optional<SpeedList> speeds;
  std::vector<MoodChange> moods;
  float tickPerTile = 0;
  std::optional<int> music_tut;  // the tutorial to show: 0 none, 1 slide, 2 companion, 3 big tile
};

// Ends the reading of a chart that makes no sense.
class ChartFault : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// The tracks that have a role, by their names; of two the later one.
struct ChartTracks {
  static constexpr const char* TRACK_MAIN = "main";
  static constexpr const char* TRACK_MAIN2 = "main2";
  static constexpr const char* TRACK_SUPPORT = "support";
  static constexpr const char* TRACK_MOTIF = "motif_main";
  static constexpr const char* TRACK_RELATION = "relation";

  explicit ChartTracks(const MidiFile& file);

  const MidiTrack* mainTrack = nullptr;
  const MidiTrack* supportTrack = nullptr;
  const MidiTrack* motifTrack = nullptr;
  const MidiTrack* relationTrack = nullptr;
  bool isMain2 = false;
};

using MidiEvents = std::vector<const MidiEvent*>;

// A chart that is being read.
struct ChartSource {
  const MidiFile& file;
  const ChartTracks& tracks;
  const MidiEvents& metaEvents;  // of all tracks, one after the other
  const ChartTask& task;         // with what the header changed
};

// A note of the file: its beginning and its end.
struct MidiNote {
  const MidiEvent *on, *off;
};
// In the order in which they end. Of two notes of one pitch the last begun ends first.
std::vector<MidiNote> PairNotes(const MidiEvents& events);

// The note with its places, times and section.
std::shared_ptr<Cantrel::NoteData> MakeNote(const MidiNote& note, float seconds, float secondsPerTick,
                                            const ParsedChart& chart, const SongSections& sections);

// Marks the first and the last note of each section.
void GenerateNoteEvent(const Cantrel::NoteList& notes, size_t sections);
