/*
 * Times two ways to tiles: from an MP3 through NoteGenerator2, and from a file of ready notes
 * through GenerateRiveZod. Both make their input before the timed loop, so decoding the sample
 * song, encoding the MP3 and making the onset file don't count.
 */
#include <benchmark/benchmark.h>

#include "base/files/encryption.h"
#include "charts/made/note_generator2.h"
#include "charts/midi_generator_new.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/sound/sound_data.h"
#include "kit/review/onsets.h"
#include "kit/sound_file.h"

namespace {

// From the bytes of an MP3 of four minutes to its tiles.
void OwnSound(benchmark::State& state) {
  TestApp app;
  std::string error;
  const auto song = DecodeSoundFile(ContentFolder() + "/songs/ode-to-joy.ogg", error);
  std::vector<float> samples(size_t(song->frequency()) * 240 * 2);
  // The song is laid end to end until four minutes of stereo are full, and the last piece is cut
  // to the room that is left. A frame is two floats, hence the * 2. The song must have frames, or
  // from would stay where it is.
  for (size_t from = 0; from < samples.size(); from += size_t(song->frames()) * 2)
    song->Read(0,
               std::span(samples).subspan(from, std::min(samples.size() - from, size_t(song->frames()) * 2)));
  const std::string path = app.dataFolder() + "/song.mp3";
  WriteFile(path, EncodeSound(samples, 2, song->frequency(), SoundFormat::Mp3));
  samples = {};
  for (auto _ : state) benchmark::DoNotOptimize(NoteGenerator2::IGetNoteData("", path).notes);
}
BENCHMARK(OwnSound)->Unit(benchmark::kMillisecond);

void AnalysedSong(benchmark::State& state) {
  TestApp app;
  songs::Song song;
  song.file = "made";
  song.sections = {{"A", 0, 0, 1}, {"B", 100000, 0, 1}};
  song.parts = {{"melody", {"piano"}}};
  // Notes start 200 apart and last 190, so they don't overlap. The last one ends at 399,990, just
  // before song.end, and section B begins with note 500.
  for (uint32_t i = 0; i < 2000; ++i)
    song.notes.push_back({i * 200, i * 200 + 190, 0, int(50 + i % 30), 80, true});
  song.end = 400000;
  const std::string file = songs::MakeOnsetFile(song, GlobalKey::GetOnsetKey());
  ConfigSongDataItem row;
  size_t count = 0;
  for (auto _ : state) {
    MidiGeneratorNew::GenerateRiveZod(
        file, row, {}, [&](const auto& notes, float) { count = notes.size(); },
        [&](const std::string& fault) { state.SkipWithError(fault.c_str()); });
  }
  state.counters["tiles"] = double(count);
}
BENCHMARK(AnalysedSong)->Unit(benchmark::kMillisecond);

}  // namespace
