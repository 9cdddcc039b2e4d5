#pragma once

#include <cstdint>
#include <vector>

#include "charts/midi/midi_file.h"

// Turns a chart's ticks into seconds from its start. Single precision, as all times of a chart.
class TempoMap {
 public:
  // The tempo events among `events`, in any order; what lies before the first counts no time.
  TempoMap(const std::vector<const MidiEvent*>& events, int ticksPerQuarter);
  explicit TempoMap(const MidiFile& file);

  float SecondsAt(uint32_t tick) const;
  // Of the tempo in force at the tick; 0 before the first.
  float SecondsPerTick(uint32_t tick) const;

  struct Tempo {
    uint32_t tick;
    float secondsPerTick;
    float seconds;  // at its tick
  };
  const std::vector<Tempo>& tempos() const { return tempos_; }
  static float SecondsPerTick(const MidiEvent& tempo, int ticksPerQuarter);

 private:
  const Tempo* At(uint32_t tick) const;
  std::vector<Tempo> tempos_;
};
