/*
 * Measures frames of the stage while it plays: a dense song under the default theme, the dressing
 * of a field, the start of a wave, a change of mood and a run of single themes. Where whole frames
 * are timed, a step of the app is followed by a paint. Scenes are built and run in before the
 * clock starts, so that loading and growing buffers stay out. One last benchmark analyses a made
 * sound without a stage.
 */
#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "config/abtest/abtest_controller.h"
#include "engine/draw/frame.h"
#include "presentation/cosmetics/slice_anim.h"
#include "presentation/played_stage.h"
#include "presentation/themes/music_power.h"
#include "session/counter.h"
#include "session/global_service.h"

namespace {

// The default theme under a camera, with its room.
SliceAnim& Dress(Camera& camera) {
  // Hangs the theme and the room under the camera's object and returns the room, which is what the
  // callers drive from phase to phase.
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
  AbtestController::Instance()->RunAbSystem(false);  // before it each question reads them anew
  play.songLength = 4000;
  // Each second gets one Multi note in lane 3 and fourteen taps, 0.07 apart, from 0.07 to 0.98 in
  // the lanes 0 to 2. That is 15 notes a second for 398 seconds, 5970 in all.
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
  // Reserved in full, so that noting a time never allocates while allocations are counted.
  frames.reserve(size_t(state.max_iterations));
  int calls = 0, phase = 0;
  // Optional, so that the counting can be ended by hand before the sorting and the counters below.
  std::optional<Allocations> allocations(state);
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    // The first frame and then each 150th starts the next phase, in the order 1, 2, 3, 4, 1. It
    // lies inside the timed span, so the worst frame may be one of these.
    if (frames.size() % 150 == 0) room.RunPhase(phase = phase % 4 + 1);
    play.app.step();
    Frame::Paint();
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    // The benchmark is registered with manual time, so this is the time it reports.
    state.SetIterationTime(time.count());
    frames.push_back(time.count() * 1e6);
    calls = std::max(calls, Frame::LastCounts().calls);
  }
  allocations.reset();
  // Times of a finished song or a broken streak would belong to an emptier stage, so the run is
  // marked as failed.
  if (play.field->isEnded || counter().current_perfect_streak < 200) state.SkipWithError("the run has ended");
  std::sort(frames.begin(), frames.end());
  // With 6000 sorted times this is number 3000, counted from zero; the last one is the worst.
  state.counters["median_us"] = frames[frames.size() / 2];
  state.counters["worst_us"] = frames.back();
  state.counters["calls"] = calls;
}
BENCHMARK(DenseStage)->UseManualTime()->Iterations(60 * 100)->Unit(benchmark::kMicrosecond);

static void DressField(benchmark::State& state) {
  TestApp app;
  Camera& camera = SceneObject::Make("Camera").Add<Camera>();
  // Dressed once beforehand, so the first use of the template isn't timed.
  Dress(camera);
  // The copies stay under the camera, so each iteration adds one more; the fixed 100 iterations
  // limit the pile.
  for (auto _ : state) Instantiate(*LoadResource<Template>("themes/default"), &camera.object());
}
BENCHMARK(DressField)->Iterations(100)->Unit(benchmark::kMicrosecond);

static void BeginWave(benchmark::State& state) {
  TestApp app;
  SliceAnim& room = Dress(SceneObject::Make("Camera").Add<Camera>());
  int phase = 0;
  // No frame is stepped between the waves: this is the cost of starting one, not of showing it.
  for (auto _ : state) room.RunPhase(phase = phase % 4 + 1);
}
BENCHMARK(BeginWave)->Unit(benchmark::kMicrosecond);

// The frame in which a song reaches its chorus: room, air, tiles' marks and the chorus change at once.
static void ChangeMood(benchmark::State& state) {
  PlayedStage play;
  GlobalService::Instance()->actionPhaseThemes = "DEFAULT";
  SceneObject& camera = play.field->cam->object();
  for (const char* part : {"themes/default", "themes/moodDefault"})
    Instantiate(*LoadResource<Template>(part), &camera);
  Ref<SceneObject> chorus = Instantiate(*LoadResource<Template>("templates/ChorusDefault"), &camera);
  play.app.run(1);
  int mood = 0;
  for (auto _ : state) {
    state.PauseTiming();
    // Gives the last change time to play out, off the clock, so that changes don't pile up.
    play.app.run(0.7);
    state.ResumeTiming();
    mood = mood % 4 + 1;
    // The chorus is on for mood 4 only, so of four changes one switches it on and the next, back
    // to mood 1, switches it off.
    chorus->SetActive(mood == 4);
    MessageBus::Announce(Message(MessageBusType::MoodChange, mood));
    play.app.step();
    Frame::Paint();
  }
}
BENCHMARK(ChangeMood)->Iterations(200)->Unit(benchmark::kMicrosecond);

// A frame of each theme with all that the stars bring.
static void ThemeFrame(benchmark::State& state, const std::string& name) {
  PlayedStage play;
  // A name that is a resource itself is used as it stands; a short one gets the folder, as
  // "default" becomes "themes/default".
  Instantiate(*LoadResource<Template>(HasResource(name) ? name : "themes/" + name),
              &play.field->cam->object());
  // The stars come one after the other, each with time to unfold, so that the measured frames hold
  // what all three have brought.
  for (const int star : {1, 2, 3}) {
    MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, star));
    play.app.run(4);
  }
  for (int frame = 0; frame < 60; ++frame) {
    play.app.step();
    Frame::Paint();
  }
  const Allocations allocations(state);
  for (auto _ : state) {
    play.app.step();
    Frame::Paint();
  }
}
BENCHMARK_CAPTURE(ThemeFrame, Default, "default")->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, OlderDefault, "ThemesActionPhase/DEFAULT")
    ->Iterations(600)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, Rock, "ROCKCONCERT")->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, OlderRock, "ThemesActionPhase/ROCKCONCERT")
    ->Iterations(600)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, Fireworks, "INDEPENDENCEDAY")->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, OlderFireworks, "ThemesActionPhase/INDEPENDENCEDAY")
    ->Iterations(600)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, Capybara, "CAPYBARA")->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, Fair, "CHINA_01")->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, NorthernLights, "POLARBEAR")->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, Sea, "OCEAN")->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, Wood, "LEAVES")->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, Brush, "JAPAN_01")->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ThemeFrame, Record, "CIRCULAR")->Iterations(600)->Unit(benchmark::kMicrosecond);

static void HearTheSong(benchmark::State& state) {
  // 88200 samples on two channels at 44100 a second are one second of sound, at a constant level.
  const SoundData sound(2, 44100, std::vector<int16_t>(88200, 1000));
  // Keeps the compiler from dropping a result that nobody reads.
  for (auto _ : state) benchmark::DoNotOptimize(MusicPower::HighBand(sound, 0.5));
}
BENCHMARK(HearTheSong)->Unit(benchmark::kMicrosecond);
