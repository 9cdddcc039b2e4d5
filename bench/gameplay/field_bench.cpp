#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../own_time.h"
#include "gameplay/played_field.h"
#include "gameplay/tiles/slide/slide_tile.h"

// The field at a dense moment: 18 tiles on it, a hold and a slide in progress, 15 hits a second. Only its own
// step is measured, with the strips that it makes anew.
static void DenseField(benchmark::State& state) {
  PlayedField play;
  play.songLength = 4000;
  for (float time = 2; time < 200; time += 1) {
    Cantrel::NoteData& slide = play.Add(time, 0, Cantrel::NoteDataType::Slide, 1);
    slide.segmentLane = {0, 1, 0};
    slide.segmentMidi = {480, 480, 480};
    slide.segmentDurationScaled = {0.4f, 0.3f, 0.3f};
    play.Add(time + 0.03f, 3, Cantrel::NoteDataType::Multi, 0.9f);
    for (int tap = 0; tap < 13; ++tap) play.Add(time + 0.07f * float(tap + 1), 2);
  }
  play.field->SetAutoplay(true);
  play.Start();
  play.app.run(4);

  GamePlayCore& field = *play.field;
  std::vector<double> steps;
  steps.reserve(size_t(state.max_iterations));
  std::optional<Allocations> allocations(state);
  for (auto _ : state) {
    field.isPlaying = false;  // this frame's step is the one below
    play.app.step();
    field.isPlaying = true;
    const double start = Milliseconds();
    field.OnFrame();
    for (const Ref<TileBase>& tile : field.activeTiles) {
      if (tile->Kind() != TileKind::Slide) continue;
      for (const char* strip : {"Path", "Fill"})
        tile->object().Find(strip)->Get<SlideTileRenderer>()->DoBuild();
    }
    const double time = (Milliseconds() - start) / 1e3;  // seconds
    state.SetIterationTime(time);
    steps.push_back(time * 1e6);
  }
  allocations.reset();
  if (field.isEnded || !field.isPlaying) state.SkipWithError("the run has ended");
  std::sort(steps.begin(), steps.end());
  state.counters["median_us"] = steps[steps.size() / 2];
  state.counters["worst_us"] = steps.back();
}
BENCHMARK(DenseField)->UseManualTime()->Iterations(60 * 150)->Unit(benchmark::kMicrosecond);

// All pools of all kinds of tiles.
static void TilePools(benchmark::State& state) {
  PlayedField play;
  for (auto _ : state) {
    play.field->SetTileTemplates({});
    state.PauseTiming();
    play.app.step();
    state.ResumeTiming();
  }
}
BENCHMARK(TilePools)->Unit(benchmark::kMillisecond);
