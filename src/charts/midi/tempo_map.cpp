/*
 * Lists the tempos by tick, each with the seconds at which it begins, so that a time takes one
 * binary search and one multiplication. The constructor makes sure of an entry at tick 0, on which
 * the lookups rely. Nothing changes the list afterwards.
 */
#include "charts/midi/tempo_map.h"

#include <algorithm>

namespace {

constexpr uint32_t kFirstTempo = 500000;  // microseconds a quarter, until the file says another

std::vector<const MidiEvent*> AllEvents(const MidiFile& file) {
  std::vector<const MidiEvent*> events;
  for (const MidiTrack& track : file.tracks) {
    for (const MidiEvent& event : track.events) events.push_back(&event);
  }
  return events;
}

}  // namespace

// The pointers lead into the file's events, but the map copies the numbers it needs and doesn't
// hold on to the file.
TempoMap::TempoMap(const MidiFile& file) : TempoMap(AllEvents(file), file.ticksPerQuarter) {}

TempoMap::TempoMap(const std::vector<const MidiEvent*>& events, int ticksPerQuarter) {
  for (const MidiEvent* event : events) {
    if (event->kind != MidiEvent::Kind::Tempo) continue;
    tempos_.push_back({event->tick, SecondsPerTick(*event, ticksPerQuarter), 0});
  }
  std::stable_sort(tempos_.begin(), tempos_.end(), [](auto& a, auto& b) { return a.tick < b.tick; });
  // Without an entry at tick 0, At would step back past the beginning of the list for early ticks.
  if (tempos_.empty() || tempos_.front().tick > 0)
    tempos_.insert(tempos_.begin(),
                   {0, SecondsPerTick(MidiEvent::TempoAt(0, kFirstTempo), ticksPerQuarter), 0});
  for (size_t i = 1; i < tempos_.size(); ++i) {
    const Tempo& before = tempos_[i - 1];
    // Each start builds on the one before, so the list must be sorted and walked forwards. At 480
    // ticks a quarter and 120 beats a minute, a tempo at tick 960 begins at 1 s.
    tempos_[i].seconds = before.seconds + before.secondsPerTick * float(tempos_[i].tick - before.tick);
  }
}

float TempoMap::SecondsPerTick(const MidiEvent& tempo, int ticksPerQuarter) {
  return float(tempo.microsecondsPerQuarter) / 1000000.0f / float(ticksPerQuarter);
}

// The last tempo at or before the tick, so a change holds from its own tick on. Of several on one
// tick the last listed counts.
const TempoMap::Tempo& TempoMap::At(uint32_t tick) const {
  return *(std::upper_bound(tempos_.begin(), tempos_.end(), tick,
                            [](uint32_t tick, const Tempo& tempo) { return tick < tempo.tick; }) -
           1);
}

float TempoMap::SecondsAt(uint32_t tick) const {
  const Tempo& tempo = At(tick);
  return tempo.seconds + tempo.secondsPerTick * float(tick - tempo.tick);
}

float TempoMap::SecondsPerTick(uint32_t tick) const {
  return At(tick).secondsPerTick;
}
