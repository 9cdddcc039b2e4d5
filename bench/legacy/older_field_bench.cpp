/*
 * Lets a sample song play itself in the older field and times only play.OnFrame(). In each
 * iteration the game is paused while the app steps, then set back to AutoPlay for one step called
 * by hand, so the rest of the app's frame stays out of the figure. The same times are kept in a
 * list for the median and the worst. One run uses plain notes, the other also calls for held ones.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "../allocations.h"
#include "../own_time.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "legacy/notes/main_game_scene_controller.h"

// The older engine's field while a song plays itself. Only its own step is measured.
static void OlderField(benchmark::State& state, const char* theme, bool holds) {
  using namespace Orvane::Cantrels;
  using enum DururIviroduzoGamePlaySyncOp3::GameState;
  TestApp app;
  LoadScene("MainGameSyncOp3");
  app.run(0.5);
  auto& scene = *FindOfType<MainGameSceneControllerSyncOp3>();
  scene.ShowSample();
  scene.ShowSampleTheme(theme);
  if (holds) scene.ShowSampleHeld();
  DururIviroduzoGamePlaySyncOp3& play = *DururIviroduzoGamePlaySyncOp3::m_Instance();
  // The song needs some frames to reach AutoPlay. If it doesn't get there, there is nothing to
  // time, and the run is skipped.
  if (!app.runUntil([&] { return play.CurrentState() == AutoPlay; })) return state.SkipWithError("no song");
  app.run(4);

  std::vector<double> steps;
  // Reserved ahead, so that the list doesn't grow in the middle of the measuring.
  steps.reserve(size_t(state.max_iterations));
  long taken = 0;
  for (auto _ : state) {
    play.SetState(Paused);  // this frame's step is the one below
    app.step();
    play.SetState(AutoPlay);
    // Counted by hand around OnFrame, since a count over the whole loop would take in app.step()
    // as well.
    const long before = Allocations::Count();
    const double start = Milliseconds();
    play.OnFrame();
    const double time = (Milliseconds() - start) / 1e3;  // seconds
    taken += Allocations::Count() - before;
    state.SetIterationTime(time);
    steps.push_back(time * 1e6);
  }
  std::ranges::sort(steps);
  // With 1800 iterations this is the element at 900, the upper of the two in the middle.
  state.counters["median_us"] = steps[steps.size() / 2];
  state.counters["worst_us"] = steps.back();
  // Divided by the iterations when reported: 3600 allocations in 1800 steps show as 2.
  state.counters["allocations"] = benchmark::Counter(double(taken), benchmark::Counter::kAvgIterations);
}
BENCHMARK_CAPTURE(OlderField, Taps, "DEFAULT", false)
    ->UseManualTime()
    ->Iterations(60 * 30)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OlderField, Holds, "VALLEY", true)
    ->UseManualTime()
    ->Iterations(60 * 30)
    ->Unit(benchmark::kMicrosecond);
