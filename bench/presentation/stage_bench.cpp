#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "engine/draw/frame.h"
#include "gameplay/scoring/counter.h"
#include "presentation/cosmetics/slice_anim.h"
#include "presentation/played_stage.h"
#include "session/global_service.h"

namespace {

// The default theme under a camera, with its room.
SliceAnim& Dress(Camera& camera) {
  GlobalService::Instance()->actionPhaseThemes = "DEFAULT";
  Instantiate(*LoadResource<Template>("themes/default"), &camera.object());
  SliceAnim& room =
      *Instantiate(*LoadResource<Template>("themes/SliceAnim"), &camera.object()).Get<SliceAnim>();
  room.FillView(camera);
  room.Init();
  return room;
}

}  // namespace

// A whole frame of a dense moment with all that answers the player: 18 tiles, 15 presses a second, a streak
// above 200, one new picture after the other spreading over the room. Only the device's part is missing.
static void DenseStage(benchmark::State& state) {
  PlayedStage play;
  play.songLength = 4000;
  for (float time = 2; time < 400; time += 1) {
    play.Add(time + 0.03f, 3, Cantrel::NoteDataType::Multi, 0.9f);
    for (int tap = 0; tap < 14; ++tap) play.Add(time + 0.07f * float(tap + 1), tap % 3);
  }
  play.field->SetAutoplay(true);
  SliceAnim& room = Dress(*play.field->cam);
  play.Start();
  play.app.run(20);
  for (int frame = 0; frame < 120; ++frame) {  // until every buffer is as large as it gets
    play.app.step();
    Frame::Paint();
  }

  std::vector<double> frames;
  frames.reserve(size_t(state.max_iterations));
  int calls = 0, phase = 0;
  std::optional<Allocations> allocations(state);
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    if (frames.size() % 150 == 0) room.RunPhase(phase = phase % 4 + 1);
    play.app.step();
    Frame::Paint();
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    state.SetIterationTime(time.count());
    frames.push_back(time.count() * 1e6);
    calls = std::max(calls, Frame::LastCounts().calls);
  }
  allocations.reset();
  if (play.field->isEnded || counter().current_perfect_streak < 200) state.SkipWithError("the run has ended");
  std::sort(frames.begin(), frames.end());
  state.counters["median_us"] = frames[frames.size() / 2];
  state.counters["worst_us"] = frames.back();
  state.counters["calls"] = calls;
}
BENCHMARK(DenseStage)->UseManualTime()->Iterations(60 * 100)->Unit(benchmark::kMicrosecond);

static void DressField(benchmark::State& state) {
  TestApp app;
  Camera& camera = SceneObject::Make("Camera").Add<Camera>();
  Dress(camera);
  for (auto _ : state) Instantiate(*LoadResource<Template>("themes/default"), &camera.object());
}
BENCHMARK(DressField)->Iterations(100)->Unit(benchmark::kMicrosecond);

static void BeginWave(benchmark::State& state) {
  TestApp app;
  SliceAnim& room = Dress(SceneObject::Make("Camera").Add<Camera>());
  int phase = 0;
  for (auto _ : state) room.RunPhase(phase = phase % 4 + 1);
}
BENCHMARK(BeginWave)->Unit(benchmark::kMicrosecond);
