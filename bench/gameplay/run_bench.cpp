#include <benchmark/benchmark.h>

#include "../benched_game.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "playerdata/player_data_service.h"
#include "session/play_request.h"
#include "startup/intro_logo.h"

// A new player's way into the first song, then that of one who comes back to the list and chooses one.
static void FromTheStartToASong(benchmark::State& state) {
  for (auto _ : state) {
    BenchedGame game;
    state.counters["before the logo (ms)"] = game.beforeLogo;
    state.counters["logo (ms)"] = game.LongestUntil([] { return !FindOfType<IntroLogo>(); });
    state.counters["splash (ms)"] = game.LongestUntil([&] { return game.IsShown("SplashScreen"); });
    state.counters["first song (ms)"] = game.LongestUntil(game.CanBegin);
    state.counters["its curtain (ms)"] = game.LongestFor(2);

    PlayerDataService::Instance()->SetIsTutorialDone(true);  // else the first song would come again
    game.Start();
    game.LongestUntil([&] { return game.IsShown("SplashScreen"); });
    state.counters["list (ms)"] = game.LongestUntil([&] { return game.IsShown("MergeSceneUI_3"); });
    state.counters["list's first second (ms)"] = game.LongestFor(1);
    if (!game.IsShown("MergeSceneUI_3")) return state.SkipWithError("the list didn't come");
    const auto song = ConfigManager::Instance()->configSongData()->records.at(0);
    StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist", .right = PlayRight::Makers});
    const double begun = Time().RealTime();
    state.counters["song (ms)"] = game.LongestUntil(game.CanBegin);
    state.counters["to the start tile (s)"] = Time().RealTime() - begun;
    state.counters["curtain (ms)"] = game.LongestFor(2);
    if (!game.CanBegin()) return state.SkipWithError("the song didn't come");
  }
}
BENCHMARK(FromTheStartToASong)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// What the game holds after the first song, after 32, and after the same 32 again.
static void MemoryOfAnEvening(benchmark::State& state) {
  constexpr size_t kSongs = 32;
  constexpr double kRest = 4;  // seconds, in which it gives back what is free
  for (auto _ : state) {
    BenchedGame game;
    game.LongestUntil(game.CanBegin);
    for (size_t played = 1;; ++played) {
      if (!game.CanBegin()) return state.SkipWithError("a song didn't come");
      const bool counts = played == 1 || played % kSongs == 0;
      game.LongestFor(counts ? kRest : 0.5);
      if (counts) state.counters["after " + std::to_string(played) + " (MB)"] = game.Megabytes();
      if (played == 2 * kSongs) break;
      game.Scene()->EndGame("user_failed");
      game.LongestUntil([&] { return game.IsShown("ResultUI"); });
      game.LongestFor(1);  // until the screen can be left
      const auto song = ConfigManager::Instance()->configSongData()->records.at(played % kSongs);
      StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist", .right = PlayRight::Makers});
      game.LongestUntil([&] { return !game.IsShown("ResultUI") && game.CanBegin(); });
    }
  }
}
BENCHMARK(MemoryOfAnEvening)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();
