/*
 * Measures what the live standings of a four-player match cost. FourPlaces builds a field that
 * plays itself, puts four players into the shared room and shows their places over the camera. The
 * benchmarks then change the records in that room and refresh the view: the places alone, the
 * result panel, and whole frames with and without the places.
 */
#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../own_time.h"
#include "config/abtest/abtest_controller.h"
#include "engine/draw/frame.h"
#include "online/match/match_result.h"
#include "online/match/player_in_game.h"
#include "presentation/played_stage.h"

using namespace Mutiplayer;

namespace {

// Four players on a field that plays itself.
struct FourPlaces {
  // Members are built in this order, so the stage stands before the room is made. The list is a
  // reference into that room: replacing the room during a match would leave it dangling.
  PlayedStage play;
  PlayerInGameController* places = nullptr;
  std::vector<std::shared_ptr<ServerPlayerView>>& players;

  FourPlaces()
      : players((SocketIOManager::Instance()->Room = std::make_shared<RoomServerData>())->list_player_view) {
    SocketIOManager::Instance()->sid = "1";
    AbtestController::Instance()->RunAbSystem(false);  // before it each question reads them anew
    for (int i = 0; i < 4; ++i) {
      players.push_back(std::make_shared<ServerPlayerView>());
      players.back()->sid = std::to_string(i + 1);
      players.back()->status = int(PLAYER_VIEW_STATUS::RUNNING);
    }
    // Notes come every tenth of a second, from 2 to 201.9, through the lanes 0 to 3 in turn.
    for (int i = 0; i < 2000; ++i) play.Add(2 + 0.1f * float(i), i % 4);
    play.songLength = 4000;
    play.field->SetAutoplay(true);
    places = Instantiate(*LoadResource<Template>("templates/match/Places"), &play.field->cam->object())
                 .Get<PlayerInGameController>();
    places->Setup();
    play.Start();
    for (int i = 0; i < 300; ++i) Push(i), play.app.step(), Frame::Paint();
  }
  // New scores, in a new order.
  void Push(int number) {
    // The first player goes to the end, then scores and ranks are dealt out by position. Number 1
    // turns the order 1, 2, 3, 4 into 2, 3, 4, 1 with the scores 1001, 1000, 999, 998. The
    // remainder keeps scores between 997 and 9999.
    std::rotate(players.begin(), players.begin() + 1, players.end());
    for (int i = 0; i < 4; ++i)
      players[size_t(i)]->score = 1000 + number % 9000 - i, players[size_t(i)]->rank = i + 1;
    places->Refresh();
  }
};

void PushOfScores(benchmark::State& state) {
  FourPlaces match;
  int number = 0;
  const Allocations allocations(state);
  for (auto _ : state) match.Push(++number);
}
BENCHMARK(PushOfScores)->Unit(benchmark::kMicrosecond);

// The same on the panel where the match ends: the rows change places, and the scores run.
void PushOfScoresToTheResult(benchmark::State& state) {
  FourPlaces match;
  MatchResult& result =
      *Instantiate(*LoadResource<Template>("templates/match/ResultPanel")).Get<MatchResult>();
  result.Setup();
  int number = 0;
  for (auto _ : state) {
    std::rotate(match.players.begin(), match.players.begin() + 1, match.players.end());
    // The number rises with each player, so the last in the list leads. As the list has just been
    // rotated, the lead passes to someone else each time.
    for (const auto& player : match.players) player->score = ++number;
    result.RefreshUI();
    state.PauseTiming();
    match.play.app.step();
    state.ResumeTiming();
  }
}
BENCHMARK(PushOfScoresToTheResult)->Iterations(2000)->Unit(benchmark::kMicrosecond);

// What the places add to a frame: every second one is without them.
void FrameOfAMatch(benchmark::State& state) {
  FourPlaces match;
  std::vector<double> times[2];
  int frame = 0;
  for (auto _ : state) {
    // Odd frames are alone and go to times[1], even ones to times[0]. Taking turns spreads a slow
    // drift of the machine over both.
    const bool isAlone = ++frame % 2;
    match.places->object().SetActive(!isAlone);
    // Multiples of 20 are even, so new scores come only while the places are shown.
    if (frame % 20 == 0) match.Push(frame);
    // This step is not timed: it takes what switching the places on or off costs, and the new
    // scores' first frame.
    match.play.app.step();
    const double begun = Milliseconds();
    match.play.app.step();
    Frame::Paint();
    times[isAlone].push_back((Milliseconds() - begun) * 1e3);
  }
  for (auto& all : times) std::sort(all.begin(), all.end());
  // The medians keep a few slow frames from deciding; 2000 iterations give 1000 times on each
  // side.
  const double match_us = times[0][times[0].size() / 2], alone_us = times[1][times[1].size() / 2];
  state.counters["match_us"] = match_us;
  state.counters["alone_us"] = alone_us;
  state.counters["more_us"] = match_us - alone_us;
}
BENCHMARK(FrameOfAMatch)->Iterations(2000)->Unit(benchmark::kMicrosecond);

}  // namespace
