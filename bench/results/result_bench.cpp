#include <benchmark/benchmark.h>

#include "../benched_game.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "session/counter.h"
#include "session/play_request.h"

// The longest frame from the end of a run until its stars have rung, for a new player's first three results:
// the classic one, the usual one, and one with a new level before it. All have three crowns.
static void FromTheLastTileToTheStars(benchmark::State& state) {
  for (auto _ : state) {
    BenchedGame game;
    for (const char* result : {"1st", "2nd", "3rd"}) {
      const std::string name = result;
      game.LongestUntil(game.CanBegin);
      game.LongestFor(1);
      if (!game.CanBegin()) return state.SkipWithError("a song didn't come");
      counter().star = 6;
      counter().score = 4321;
      const double begun = Time().RealTime();
      game.Scene()->EndGame("user_failed");
      state.counters[name + " opens (ms)"] = game.LongestUntil([&] { return game.IsShown("ResultUI"); });
      state.counters[name + " after (s)"] = Time().RealTime() - begun;
      state.counters[name + " plays (ms)"] = game.LongestFor(7);
      const auto song = ConfigManager::Instance()->configSongData()->records.at(1);
      StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist", .right = PlayRight::Makers});
      game.LongestUntil([&] { return !game.IsShown("ResultUI"); });
    }
  }
}
BENCHMARK(FromTheLastTileToTheStars)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();
