#pragma once

#include "charts/midi/chart.h"
#include "game.h"

// What the chart parsed last says about its play, beside its notes.
struct PlayedChart {
  std::vector<MoodChange> moodMapListNew;
  bool checkOverlappedNotes = false;
  int music_tut = 0;  // the tutorial to show: 0 none, 1 slide, 2 companion, 3 big tile
  int SongBPM = 0;    // beats a minute
  float tickPerTile = 0;
  bool canMovePerfectLine = true;
  float pitchFromC = 1;  // turns a sound in C into the key of the song
};

// Turns the bytes of a song's chart into its notes.
class MidiGeneratorNew {
 public:
  static constexpr float SIZE_Y_TILE = 4.8f;               // the height of a tile in world units
  static constexpr int NOTE_MAIN = 96, NOTE_SUPPORT = 84;  // the notes of lane 0
  // Notes of the old format.
  static constexpr int ignoreNoteLow = 12, noteSfxId = 99, redNoteId = 108, sliderNoteId = 113,
                       companionNoteId = 120;
  static constexpr float tickTolerance = 1.125f;

  using OnProgress = std::function<void(float, const Cantrel::NoteList&)>;
  using OnComplete = std::function<void(const Cantrel::NoteList&, const std::optional<SpeedList>&)>;
  using OnError = std::function<void(const std::string&)>;

  // Parses and applies in one go: either the first two are called once, or the last.
  void GenerateNotes(std::string_view source, ConfigSongDataItem* songItem, const OnProgress& onProgress,
                     const OnComplete& onComplete, const OnError& onError);

  // The same in steps. Only Parse takes time, and it may run on any thread.
  static ChartTask TaskOf(const ConfigSongDataItem& song);
  // The song's own part of it, without the player's and without chance.
  static ChartTask PlainTaskOf(const ConfigSongDataItem& song);
  static ParsedChart Parse(std::string_view bytes, ChartTask task);
  // Changes the song by the chart's header and publishes what the play needs.
  static void Apply(const ParsedChart& chart, ConfigSongDataItem& song);

  // Makes notes from the file of an analysis, and the speed at which the closest two lie one tile apart. The
  // song gets its tempo.
  using OnNotesMade = std::function<void(const Cantrel::NoteList&, float speed)>;
  static void GenerateRiveZod(std::string_view source, ConfigSongDataItem& song, const OnProgress& onProgress,
                              const OnNotesMade& onComplete, const OnError& onError);
  static std::vector<float> NormalizeArray(const std::vector<float>& numbers);      // from 0 to 1
  static std::vector<int> ConvertToVelocity(const std::vector<float>& normalised);  // from 0 to 127

  // Gives the song the speeds of its finished parse. What is marked as a tempo becomes one speed.
  static void SetSpeeds(const std::optional<SpeedList>& speeds, ConfigSongDataItem& song);

  static PlayedChart& played() { return PerRun<PlayedChart>(); }
  static float& tickPerTile() { return played().tickPerTile; }
  static bool& canMovePerfectLine() { return played().canMovePerfectLine; }
};
