/*
 * Times the making of tiles from one long MIDI file under three names of its main track. LongChart
 * builds the bytes before the loop, and Notes hands them to GenerateNotes with two callbacks: one
 * keeps the number of notes, the other marks the run as failed.
 */
#include "../allocations.h"
#include "charts/midi_generator_new.h"
#include "charts/small_charts.h"
#include "engine/app/test_app.h"

namespace {

// As much as a chart ever holds: 5,000 notes, 200 tempos and 2,000 texts.
std::string LongChart(const char* track) {
  MidiFile file;
  file.tracks.emplace_back();
  std::vector<MidiEvent>& events = file.tracks[0].events;
  // The last tempo is at tick 1,194,000 and the last note at 4,999 * 240 = 1,199,760, so the tempo
  // changes along the whole song.
  for (uint32_t i = 0; i < 200; ++i) events.push_back(MidiEvent::TempoAt(i * 6000, 400000 + i * 1000));
  for (uint32_t i = 0; i < 2000; ++i) {
    events.push_back(MidiEvent::TextAt(
        i * 600, i % 10 ? "a word of the song" : R"({"str_SongClip":"0;35;70","noteTimeUnit":250})"));
  }
  ChartNotes notes, support;
  for (uint32_t i = 0; i < 5000; ++i) {
    // Notes start 240 ticks apart: a length of 400 runs into the next one, 240 ends just where it
    // starts and 100 leaves a gap. Note 35 fits both tests and gets 400.
    const uint32_t on = i * 240, length = i % 7 == 0 ? 400 : i % 5 == 0 ? 240 : 100;
    (i % 20 == 3 ? support : notes).push_back({int(96 + i * 3 % 4), on, on + length, i % 3 ? 80 : 110});
  }
  // One note in twenty is here, 250 in all. An octave down they take 84 to 87, apart from the 96
  // to 99 of the main track.
  for (ChartNote& note : support) note.note -= 12;
  file.tracks.push_back(Track(track, notes));
  file.tracks.push_back(Track("support", support));
  return file.Write();
}

void Notes(benchmark::State& state, const char* track) {
  TestApp app;
  const std::string bytes = LongChart(track);
  ConfigSongDataItem song;
  song.str_SongClip = "0;0;0";
  song.str_SongSpeed = "1;1;1";
  song.beginDistanceBySecond = 1500;
  size_t count = 0;
  const Allocations allocations(state);
  for (auto _ : state) {
    MidiGeneratorNew().GenerateNotes(
        bytes, &song, {}, [&](const auto& notes, const auto&) { count = notes.size(); },
        [&](const std::string& error) { state.SkipWithError(error.c_str()); });
  }
  state.counters["notes"] = double(count);
}

}  // namespace

BENCHMARK_CAPTURE(Notes, MainTrack, "main")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Notes, MainTrack2, "main2")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Notes, OldFormat, "piano")->Unit(benchmark::kMillisecond);
