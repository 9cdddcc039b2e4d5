#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A song as its text says it, worked out to notes and tiles. All places are ticks of its chart.
namespace songs {

enum class ChartKind { Main, Main2, Old };

struct Section {
  std::string name;
  uint32_t tick = 0;  // of its first note
  float start = 0;    // seconds on the chart's time line, a little before that note
  float speed = 1;
};

struct Part {
  std::string name;
  std::vector<std::string> instruments;  // sounding together
  float level = 0;                       // decibels
  float pan = 0;                         // from -1, left, to 1
};

struct Note {
  uint32_t on = 0, off = 0;
  int part = 0;
  int pitch = 60, velocity = 80;
  bool leads = false;    // belongs to what the tiles follow
  bool doubles = false;  // only colours it, from another part
};

struct Chord {
  uint32_t from = 0, to = 0;
  std::string name;
  int bass = 0;            // 0 is C
  std::vector<int> tones;  // from the root upwards, 0 to 11
  bool isFree = false;     // the melody over it is the composer's own and isn't judged
};

enum class TileKind { Tap, Hold, Slide, Run, Big, Companion };

struct Tile {
  struct Point {
    uint32_t tick;
    int pitch, lane;
  };
  TileKind kind = TileKind::Tap;
  uint32_t on = 0, off = 0;
  int pitch = 60;
  int lane = 0;
  bool pair = false;
  int flick = 0;                 // 96 down, 97 left, 98 up, 99 right
  bool support = false;          // played by the other hand under the melody
  bool motif = false;            // keeps its lane whatever the game would choose
  unsigned lanes = 0b1111;       // where it may lie, the first in the lowest bit
  bool covered = false;          // old charts: a long tile over small notes
  std::vector<Point> path;       // of a slide: where it leads
  std::vector<uint32_t> inside;  // of a run or a big tile: the further notes it stands for
  int line = 0;                  // of the text, for messages
};

struct Mood {
  uint32_t tick;
  int mood;
};

struct Song {
  // What a row of the song table says, under the row's own names where it has one.
  std::string file;  // "ode-to-joy"
  std::string title, artist;
  int id = 0;  // -1: a lesson, which no list of songs shows
  std::string qrdID;
  std::string level;                      // "Easy" to "Hell"
  std::string typeSong;                   // the badge: "NEW", "HOT" or empty
  int category = 1;                       // 1 piano, 2 band, 3 guitar
  std::string genre = "Classical";        // several with ";"
  std::string types = "UNLOCK_BY_VIDEO";  // `types_Str`
  std::string theme = "DEFAULT";          // `ActionPhase`
  int levelUnlock = 0, priceRuby = 0, priceCoin = 0;
  bool availableForSOTD = false;
  int popularPos = 0;        // 0: none
  bool isProtected = false;  // `isCrypto`
  bool isChangePitch = false;
  float gameSpeedIncrease = 0.25f;
  float beginDistanceBySecond = 1500;
  float addExtraDistance = 1000;
  float noteTimeUnit = 0;  // milliseconds; 0 in the old format
  double bpm = 120;        // of a quarter note
  std::vector<Section> sections;
  std::string SongClip() const;   // `str_SongClip`: "0;35;70"
  std::string SongSpeed() const;  // `str_SongSpeed`: "1;1.15;1.35"
  std::string ChartFile() const;  // "ode-to-joy.mid"; a protected one ends in ".bin"
  std::string SoundFile() const;  // "ode-to-joy.ogg"

  ChartKind chart = ChartKind::Main;
  int ticksPerQuarter = 480;
  uint32_t microsecondsPerQuarter = 500000;
  uint32_t tileTicks = 0;  // as long as one tile is tall; what is longer is held
  uint32_t end = 0;
  std::vector<Part> parts;
  std::vector<Note> notes;
  std::vector<Chord> harmony;
  Chord key;  // its tonic; without tones where nobody says it
  std::vector<uint32_t> strongBeats;
  std::vector<Tile> tiles;
  std::vector<Mood> moods;

  // Seconds in the sound, by the function that the game itself asks.
  float PlaceOf(uint32_t tick) const;
  double Length() const;  // of the sound, in seconds
};

inline constexpr double kTileSeconds =
    475;  // divided by the begin distance: seconds in which one tile passes
// The old format has a tile of fixed length. The quarter is cut to fit it, and to hold triplets and
// sixteenths.
inline constexpr int kOldTileTicks = 86;
int OldTicksPerQuarter(const Song& song);

}  // namespace songs
