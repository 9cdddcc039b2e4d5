#include <benchmark/benchmark.h>

#include <random>

#include "../benched_game.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/made_display.h"
#include "gameplay/field/game_play_core.h"
#include "playerdata/player_data_service.h"
#include "session/play_request.h"

namespace {

// What each frame takes, in seconds, while that song plays itself.
std::vector<double> FramesOf(const char* songName) {
  BenchedGame game;
  game.LongestUntil(game.CanBegin);
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  if (!game.CanBegin()) return {};
  game.Scene()->EndGame("user_failed");
  game.LongestUntil([&] { return game.IsShown("ResultUI"); });
  game.LongestFor(1);  // until the screen can be left
  for (const auto& song : ConfigManager::Instance()->configSongData()->records) {
    if (song->songName != songName) continue;
    StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist", .right = PlayRight::Makers});
  }
  game.LongestUntil([&] { return !game.IsShown("ResultUI") && game.CanBegin(); });
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  if (!field || !field->StartGame()) return {};
  field->SetAutoplay(true);
  std::vector<double> frames;
  while (field && field->isPlaying) frames.push_back(game.Frame() / 1e3);
  return frames;
}

}  // namespace

// From a press to the picture that answers it, on a display that takes one 60 times a second. The second run
// begins its frames late.
static void PressToPicture(benchmark::State& state) {
  static const std::vector<double> frames = FramesOf("Rondo alla turca");
  if (frames.size() < 1000) return state.SkipWithError("the song didn't last");
  for (auto _ : state) {
    MadeDisplay display;
    std::mt19937 dice(1);
    std::uniform_real_distribution<double> pause(0.05, 0.35);
    double press = pause(dice), waited = 0;
    int presses = 0;
    for (const double takes : frames) {
      const double begun = display.Frame(takes, state.range(0));
      for (; press <= begun; press += pause(dice), ++presses) waited += display.now - press;
    }
    state.counters["frames"] = double(frames.size());
    state.counters["seen after (ms)"] = waited / presses * 1e3;
    state.counters["late pictures"] = display.missed;
  }
}
BENCHMARK(PressToPicture)->ArgName("late")->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kMillisecond);
