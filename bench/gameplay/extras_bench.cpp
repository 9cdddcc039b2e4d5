#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../own_time.h"
#include "gameplay/extras/bonus_boxes.h"
#include "gameplay/extras/end_loop_bonus.h"
#include "gameplay/extras/fever_mode_controller.h"
#include "gameplay/extras/shield_activation.h"
#include "gameplay/scene/played_run.h"
#include "playerdata/player_data_service.h"

// Frames of a song under way, plain, and with fever, shield, a gift and bonus rows together.
static void Extras(benchmark::State& state) {
  PlayedRun run;
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  run.Choose(run.Song(0));
  if (!run.Start()) return state.SkipWithError("the song doesn't start");
  GamePlayCore& field = *GamePlayCore::Instance();
  field.SetAutoplay(true);
  run.app.run(5);
  if (state.range(0)) {
    static_cast<FeverModeController&>(*field.fever).StartFeverMode();
    auto& shield = static_cast<ShieldActivation&>(*field.shield);
    shield.BoostedShields = 5;
    shield.Setup();
    shield.ActivateShield();
    FindAllOfType<TileBonus>(true).front()->Setup(*field.activeTiles.back());
    FindOfType<EndLoopBonusControl>()->StartBonusTime();
  }
  run.app.run(2.5);
  std::optional<Allocations> allocations(state);
  for (auto _ : state) {
    const double start = Milliseconds();
    run.app.step();
    state.SetIterationTime((Milliseconds() - start) / 1e3);
  }
  allocations.reset();
}
BENCHMARK(Extras)->ArgName("all")->Arg(0)->Arg(1)->UseManualTime()->Iterations(90)->Unit(benchmark::kMicrosecond);
