// What a new player waits for, in the game as it ships.

#include <benchmark/benchmark.h>

#include "../benched_game.h"
#include "audio/audio_effect_manager.h"
#include "engine/draw/camera.h"
#include "engine/input/touch.h"
#include "engine/net/http.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "onboarding/choice/on_boarding_ugui.h"
#include "services/remote_source.h"

namespace {

GamePlayCore& Lesson() {
  return *GamePlayCore::Instance();
}

// Touches the tile that lies on the line, like a finger.
void TouchNextTile() {
  const TileBase* const next = GamePlayLoseLogic::Instance()->GetLowestTile();
  const float line = Lesson().perfectLine->Position().y;
  // Waits until the tile's middle is no more than 0.01 above the line. A tile with its bottom at 1
  // and a height of 2 has its middle at 2: it is touched with the line at 2, but not yet with the
  // line at 1.9. Without a tile nothing is touched.
  if (!next || next->Bottom() + next->tileSizeY / 2 > line + 0.01f) return;
  FingerDown(0, Lesson().cam->ToScreen({next->object().Position().x, line}).XY());
  FingerUp(0);
}

// From the program's start to the start tile, then through the lesson into the song.
void FirstRunIntoTheSong(benchmark::State& state) {
  for (auto _ : state) {
    BenchedGame game;
    game.LongestUntil(game.CanBegin);
    // Read straight from the clock, not as a difference, so it holds whatever that clock has
    // counted up to here.
    state.counters["start tile (s)"] = Time().RealTime();
    game.LongestFor(1);
    game.Scene()->StartTile()->OnPointerClick({});
    if (!Lesson().IsInTutorial()) return state.SkipWithError("there is no lesson");
    double end = 0;
    // The end stays zero until the round is over; the wait below takes a positive value as its
    // sign to stop.
    Lesson().OnGameEndRound.Add([&end](int) { end = Time().RealTime(); });
    state.counters["lesson (ms)"] = game.LongestUntil(
        [&end] {
          // Each check of the condition also plays: at most one tap, then the question whether the
          // round has ended.
          TouchNextTile();
          return end > 0;
        },
        60);
    state.counters["into the song (ms)"] = game.LongestUntil([] { return !Lesson().IsInTutorial(); });
    state.counters["first tile (ms)"] = game.LongestFor(2);
  }
}
BENCHMARK(FirstRunIntoTheSong)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// The same with a choice of songs.
void FirstRunWithAChoice(benchmark::State& state) {
  for (auto _ : state) {
    BenchedGame game;
    SetReachability(Reachability::LocalNetwork);
    remoteSource().play.text = R"({"songlist_tutorial": "jar:samples/three_first_songs.txt"})";
    // Looked up anew at each call, because the screen doesn't exist until the game has made it.
    const auto screen = [] { return FindOfType<OnBoardingUGUI>(); };
    game.LongestUntil([&] { return screen() && game.IsShown("OnBoarding"); });
    // The wait can also end without the screen, so this is asked before a time is noted for it.
    if (!screen()) return state.SkipWithError("there is no choice");
    const double shown = Time().RealTime();
    state.counters["choice (s)"] = shown;
    game.LongestUntil([] { return AudioEffectManager::Instance()->IsPreviewPlaying(); });
    state.counters["preview after (s)"] = Time().RealTime() - shown;
    const double pressed = Time().RealTime();
    // Calls the card's handler directly, so no touch has to find the button. The time was noted
    // just before, so the handler's own work counts in the wait for the start tile.
    FindOfType<Orvane::Cantrels::TutorialSongCardUGUI>()->OnSongPlay();
    game.LongestUntil(game.CanBegin);
    state.counters["start tile after PLAY (s)"] = Time().RealTime() - pressed;
  }
}
BENCHMARK(FirstRunWithAChoice)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

}  // namespace
