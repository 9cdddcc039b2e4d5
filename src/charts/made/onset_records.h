#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

// What an analysis found in a song, in seconds.
namespace ViravEro {

enum class NoteChannel { Vocal, Melody, Drum, Instrument, Peak, Beat };

struct NoteData {
  float Time = 0, Duration = 0;
  float Power = 0;  // from 0 to 255
  int Confidence = 0;
  int Priority = 0;  // the lower, the more the song is about it
  int Midi = 0;      // its pitch, where it has one
  std::string Extra;
  NoteChannel Channel = NoteChannel::Vocal;
};
using Notes = std::vector<NoteData>;

struct BeatData : NoteData {
  int Label = 0;
};

struct DrumData : NoteData {
  enum class DrumType { Bass, Clap, Snare, Toms, HatClose, HatOpen, CymbalRide, CymbalCrash, Others };
  std::vector<std::pair<DrumType, float>> Drums;  // with their weights
};

struct NovelSegmentData {
  float Time = 0, Duration = 0;
  int Label = 0, Power = 0, MidPower = 0;
  int OnSet = 0;  // how many onsets it has
  float Arousal = 0, Valence = 0;
};

struct SongGenre {
  enum class GenreEnum {
    Blues,
    Classical,
    Country,
    Electronic,
    Folk,
    HipHop,
    Instrumental,
    Jazz,
    Pop,
    Rock,
    RnB,
    Spoken,
    Unknown
  };
  GenreEnum Genre = GenreEnum::Unknown;
  float Confidence = 0;  // percent
};

struct SongMood {
  enum class ArousalEnum { Calm, Neutral, Energetic };
  enum class ValenceEnum { Sad, Neutral, Happy };
  ArousalEnum ArousalType = ArousalEnum::Calm;
  float ArousalValue = 0;
  ValenceEnum ValenceType = ValenceEnum::Sad;
  float ValenceValue = 0;
};

struct SongMeta {
  std::string RiveZODVersion;
  int BPM = 0;
  float Duration = 0;
  float OnsetPerSec = 0;
  int DominantSegment = 0;
  std::vector<float> PowerFreq;
  std::string Meta;
  std::optional<std::vector<SongGenre>> Genres;
  SongMood Mood;
  std::string Instrument;
};

}  // namespace ViravEro
