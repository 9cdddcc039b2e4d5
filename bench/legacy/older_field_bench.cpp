#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../own_time.h"
#include "gameplay/scene/played_run.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "playerdata/player_data_service.h"

// The older engine's field in the middle of its busiest song, which plays itself. Only its own step is measured.
static void OlderField(benchmark::State& state) {
  using namespace Orvane::Cantrels;
  using enum DururIviroduzoGamePlaySyncOp3::GameState;
  setenv("BRASSWICK_songEngine", "older", 1);
  PlayedRun run;
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  const SongRow song = *std::ranges::max_element(songs, {}, [](const SongRow& row) { return row->beginDistanceBySecond; });
  StartPlay({.song = song, .right = PlayRight::Makers});
  const auto field = [] { return InGameUIControllerSyncOp3::Instance(); };
  if (!run.app.runUntil([&] { return field() && field()->gameStarted; })) return state.SkipWithError("no song");
  field()->PlayAutoGame();
  run.app.run(4);

  DururIviroduzoGamePlaySyncOp3& play = *field()->gameplay;
  std::vector<double> steps;
  steps.reserve(size_t(state.max_iterations));
  long taken = 0;
  for (auto _ : state) {
    const bool isBetweenRounds = !play.IsRunning();
    if (!isBetweenRounds) play.SetState(Paused);
    run.app.step();
    if (!isBetweenRounds) play.SetState(AutoPlay);
    const long before = Allocations::Count();
    const double start = Milliseconds();
    play.OnFrame();
    const double time = (Milliseconds() - start) / 1e3;  // seconds
    taken += Allocations::Count() - before;
    state.SetIterationTime(time);
    steps.push_back(time * 1e6);
  }
  std::ranges::sort(steps);
  state.counters["median_us"] = steps[steps.size() / 2];
  state.counters["worst_us"] = steps.back();
  state.counters["allocations"] = benchmark::Counter(double(taken), benchmark::Counter::kAvgIterations);
  unsetenv("BRASSWICK_songEngine");
}
BENCHMARK(OlderField)->UseManualTime()->Iterations(60 * 30)->Unit(benchmark::kMicrosecond);
