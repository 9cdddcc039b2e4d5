#pragma once

#include <cstdint>
#include <vector>

#include "charts/midi/midi_file.h"

// Turns a chart's ticks into seconds from its start. Single precision, as all times of a chart.
class TempoMap {
 public:
  // The tempo events among `events`, in any order. Until the first there are 120 quarters a minute.
  TempoMap(const std::vector<const MidiEvent*>& events, int ticksPerQuarter);
  explicit TempoMap(const MidiFile& file);

  float SecondsAt(uint32_t tick) const;
  float SecondsPerTick(uint32_t tick) const;  // of the tempo in force

  struct Tempo {
    uint32_t tick;
    float secondsPerTick;
    float seconds;  // at its tick
  };
  const std::vector<Tempo>& tempos() const { return tempos_; }
  static float SecondsPerTick(const MidiEvent& tempo, int ticksPerQuarter);

 private:
  const Tempo& At(uint32_t tick) const;
  std::vector<Tempo> tempos_;
};
