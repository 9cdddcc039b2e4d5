#pragma once

#include "charts/midi/midi_file.h"

struct ChartNote {
  int note;
  uint32_t on, off;
  int velocity = 80;
};
using ChartNotes = std::vector<ChartNote>;

inline MidiTrack Track(std::string name, const ChartNotes& notes) {
  MidiTrack track{std::move(name), {}};
  for (const ChartNote& note : notes) {
    track.events.push_back(MidiEvent::On(note.on, note.note, note.velocity));
    track.events.push_back(MidiEvent::Off(note.off, note.note));
  }
  return track;
}

// At 120 beats a minute and 480 ticks a quarter, after a first track with that tempo and a header.
inline std::string Chart(std::vector<MidiTrack> tracks, const std::string& header = "") {
  MidiFile file;
  file.tracks = std::move(tracks);
  file.tracks.insert(file.tracks.begin(), {"", {MidiEvent::TempoAt(0, 500000)}});
  if (!header.empty()) file.tracks[0].events.push_back(MidiEvent::TextAt(0, header));
  return file.Write();
}
