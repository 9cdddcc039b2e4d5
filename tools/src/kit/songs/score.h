#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A song as its text says it, worked out to notes.
namespace songs {

enum class ChartKind { Main, Main2, Old };

struct Section {
  std::string name;
  double start = 0;  // seconds on the chart's time line, as `str_SongClip` has it
  double speed = 1;
};

struct Song {
  // What a row of the song table says, under the row's own names where it has one.
  std::string file;  // "ode-to-joy"
  std::string title, artist;
  int id = 0;
  std::string qrdID;
  std::string level;     // "Easy", "Normal", "Hard", "Expert", "Master", "Hell"; empty for a badge song
  std::string typeSong;  // badge: "NEW", "HOT" or empty
  int category = 1;      // 1 piano, 2 band, 3 guitar
  std::string genre;     // "Classical"
  std::string types = "UNLOCK_BY_VIDEO";  // `types_Str`
  int levelUnlock = 0;
  bool availableForSOTD = false;
  int popularPos = 0;        // 0: none
  bool isProtected = false;  // `isCrypto`; the chart's file is then named ".bin"
  bool isChangePitch = false;
  float gameSpeedIncrease = 0.25f;
  float beginDistanceBySecond = 1500;
  float addExtraDistance = 1000;
  float noteTimeUnit = 0;  // milliseconds; 0 in the old format
  double bpm = 120;
  double length = 0;  // seconds of sound
  std::vector<Section> sections;
  std::string SongClip() const;   // `str_SongClip`, "0;35;70"
  std::string SongSpeed() const;  // `str_SongSpeed`
  std::string ChartFile() const;  // "ode-to-joy.mid", protected "ode-to-joy.bin"
  std::string SoundFile() const;  // "ode-to-joy.ogg"

  ChartKind chart = ChartKind::Main;
};

}  // namespace songs
