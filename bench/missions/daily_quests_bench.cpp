/*
 * Starts the game twice to measure how quests greet a returning player. The first start is used to
 * mark the tutorial as done and to switch daily quests on, saved at once so that the second start
 * finds the setting. The figure is the longest frame around the popup's opening.
 */
#include <benchmark/benchmark.h>

#include "../benched_game.h"
#include "engine/files/preferences.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"

namespace {

// The first visit of a day: they come by themselves.
void GreetsWithTodaysQuests(benchmark::State& state) {
  for (auto _ : state) {
    BenchedGame game;
    game.LongestFor(3);
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    preferences().SetInt("GM_isUsingDailyQuest", 1);
    preferences().SaveNow();
    game.Start();
    game.LongestUntil([] { return BenchedGame::IsShown("MergeSceneUI_3"); });
    const auto isShown = [] { return SV_Root::Instance()->HavePopup(); };
    game.LongestFor(0.5);
    state.counters["opens (ms)"] = std::max(game.LongestUntil(isShown, 5), game.LongestFor(0.5));
    if (!isShown()) state.SkipWithError("the quests didn't come");
  }
}
BENCHMARK(GreetsWithTodaysQuests)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

}  // namespace
