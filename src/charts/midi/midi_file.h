#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct MidiEvent {
  enum class Kind : uint8_t {
    NoteOff,  // also a note-on of velocity 0
    NoteOn,
    OtherChannel,  // controllers, programs, pitch bends
    Text,
    TrackName,
    Tempo,
    TimeSignature,
    KeySignature,
    OtherMeta,
    SystemExclusive,
  };
  uint32_t tick = 0;   // from the start of its track
  uint32_t delta = 0;  // from the event before
  Kind kind = Kind::OtherMeta;
  uint8_t note = 0, velocity = 0;            // first and second data byte of a channel event
  uint32_t microsecondsPerQuarter = 500000;  // of a tempo
  int numerator = 4, denominatorPower = 2;   // of a time signature: 6/8 is 6 and 3
  int sharps = 0;                            // of a key signature, flats negative
  bool minor = false;
  std::string text;  // of a text or a name

  bool IsChannel() const { return kind <= Kind::OtherChannel; }

  static MidiEvent On(uint32_t tick, int note, int velocity);
  static MidiEvent Off(uint32_t tick, int note);
  static MidiEvent TempoAt(uint32_t tick, uint32_t microsecondsPerQuarter);
  static MidiEvent TextAt(uint32_t tick, std::string text);
};

struct MidiTrack {
  std::string name;
  std::vector<MidiEvent> events;
};

// A Standard MIDI File of format 0 or 1 with its time in ticks a quarter note.
class MidiFile {
 public:
  uint16_t ticksPerQuarter = 480;
  std::vector<MidiTrack> tracks;

  // None for damaged bytes, with what is wrong in `error`. No length the file states is trusted.
  static std::optional<MidiFile> Read(std::string_view bytes, std::string* error = nullptr);
  // Notes, texts, tempos and signatures in the order of their ticks; equal ticks keep the list's order.
  std::string Write() const;

  // All events of the tracks in the order of their ticks; equal ticks keep the tracks' order.
  static std::vector<const MidiEvent*> InOrder(const std::vector<const MidiTrack*>& tracks);
};
