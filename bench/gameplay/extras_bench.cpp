#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "../allocations.h"
#include "../benched_game.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/files/preferences.h"
#include "gameplay/extras/bonus_boxes.h"
#include "gameplay/extras/end_loop_bonus.h"
#include "gameplay/extras/fever_mode_controller.h"
#include "gameplay/extras/shield_activation.h"
#include "gameplay/field/game_play_core.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/play_request.h"

// Frames of a song under way, plain, and with fever, shield, a gift and bonus rows together.
static void Extras(benchmark::State& state) {
  BenchedGame game;
  game.LongestUntil(game.CanBegin);
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  preferences().SetInt("music_tut", 7);  // knows all kinds of tiles
  GamePlayCore& field = *GamePlayCore::Instance();
  field.SetAutoplay(true);
  if (!field.StartGame()) return state.SkipWithError("the song doesn't start");
  field.SkipTutorial();
  game.LongestFor(5);
  if (state.range(0)) {
    static_cast<FeverModeController&>(*field.fever).StartFeverMode();
    auto& shield = static_cast<ShieldActivation&>(*field.shield);
    shield.BoostedShields = 5;
    shield.Setup();
    shield.ActivateShield();
    FindAllOfType<TileBonus>(true).front()->Setup(*field.activeTiles.back());
  }
  game.LongestFor(2.5);
  if (state.range(0)) FindOfType<EndLoopBonusControl>()->StartBonusTime();
  game.Frame();
  std::optional<Allocations> allocations(state);
  int allocating = 0;  // frames: those that tell an event, save, or show something for the first time
  for (auto _ : state) {
    const long before = Allocations::Count();
    state.SetIterationTime(game.Frame() / 1e3);
    allocating += Allocations::Count() != before;
    std::this_thread::sleep_for(std::chrono::milliseconds(15));  // as far apart as a player's frames
  }
  allocations.reset();
  state.counters["allocating frames"] = allocating;
  if (state.range(0) && counter().coin_collected == 0) state.SkipWithError("no row came");
}
BENCHMARK(Extras)->ArgName("all")->Arg(0)->Arg(1)->UseManualTime()->Iterations(240)->Unit(
    benchmark::kMicrosecond);
