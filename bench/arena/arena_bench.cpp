/*
 * Runs 50 rooms of arena battles with bots on a simulated clock and measures the work that each
 * simulated second takes. Battles and Bots are moved in turn with the same time, ten steps to a
 * second.
 */
#include <benchmark/benchmark.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "kit/arena/battles/bots.h"

namespace {

// A second of 50 rooms, each with four bots that play: how much of a core the arena needs.
void FiftyRoomsOfBots(benchmark::State& state) {
  const std::string project = SourceAssetsFolder() + "/..";
  arena::MadePlayers players;
  players.LoadFromString(ReadFile(project + "/assets/arena/players.txt").value_or(""));
  arena::Songs songs(project, "http://localhost/");
  engine::Random dice(1);
  // The callbacks do next to nothing, so the time goes to the battles and bots; the song chosen is
  // the first of the list each time.
  arena::Battles battles({.push = [](arena::Battles::Line, const Json&) {},
                          .chooseSong = [&songs](int64_t) { return arena::Songs::Describe(*songs.all[0]); },
                          .tellEnd = [](const arena::BattleEnd&) {},
                          .banTime = [](const std::string&) { return 0; },
                          .report = [](const std::string&, const std::string&, int) { return false; },
                          .say = [](const std::string&) {}});
  arena::Bots bots(battles, songs, players.records, dice);
  for (int i = 0; i < 50; ++i) bots.Open({.name = std::to_string(i), .players = 4, .isRestless = true});
  // Shared by the calls of pass, so it goes on growing: 25 s before the rounds and 120 in them end
  // at about 145.
  double now = 0;
  const auto pass = [&](int seconds) {
    for (int i = 0; i < seconds * 10; ++i) {
      now += 0.1;
      battles.Move(now);
      bots.Move(now);
    }
  };
  pass(25);  // they sit down, load, and play
  for (auto _ : state) pass(1);
  state.counters["rooms"] = double(battles.rooms().size());
}
BENCHMARK(FiftyRoomsOfBots)->Iterations(120)->Unit(benchmark::kMillisecond);

}  // namespace
