#include <benchmark/benchmark.h>
#include <unistd.h>

#include "../own_time.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/draw/device.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/tile_start.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "session/play_request.h"
#include "startup/intro_logo.h"

// The game as a player starts it, drawing into memory, on a fresh folder. Frames count by the main thread's own
// time.
namespace {

class BenchedGame {
 public:
  BenchedGame() : folder_("/tmp/brasswick-bench-" + std::to_string(getpid())) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    Device::Open(true);  // takes as long as the system's drivers do
    Start();
  }
  ~BenchedGame() {
    app_.reset();
    DeleteFolder(folder_);
  }

  void Start() {
    app_.reset();
    beforeLogo = Milliseconds();
    app_ = std::make_unique<App>(AppOptions{.dataFolder = folder_, .firstScene = "IntroScene", .network = "none"});
    app_->Step();
    app_->Step();
    beforeLogo = Milliseconds() - beforeLogo;
  }

  // The longest frame until that holds, in milliseconds.
  double LongestUntil(const std::function<bool()>& holds, double seconds = 20) {
    const double end = Time().RealTime() + seconds;
    double longest = 0;
    while (!holds() && Time().RealTime() < end) {
      const double begun = Milliseconds();
      app_->Step();
      longest = std::max(longest, Milliseconds() - begun);
    }
    return longest;
  }
  double LongestFor(double seconds) {
    return LongestUntil([] { return false; }, seconds);
  }

  static bool IsShown(const char* screen) {
    const auto stack = SSSceneManager::Instance();
    return stack && stack->IsSceneActive(screen);
  }
  static GamePlaySceneController* Scene() {
    const auto stack = SSSceneManager::Instance();
    return stack ? dynamic_cast<GamePlaySceneController*>(stack->GetController("GamePlay")) : nullptr;
  }
  static bool CanBegin() {
    return Scene() && Scene()->StartTile() && Scene()->StartTile()->CheckConditionToStart();
  }

  static double Megabytes() {
    const std::optional<std::string> sizes = ReadFile("/proc/self/statm");
    const size_t resident = sizes ? sizes->find(' ') : std::string::npos;
    return resident == std::string::npos
               ? 0
               : std::atof(sizes->c_str() + resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
  }

  double beforeLogo = 0;  // of own work, in milliseconds

 private:
  const std::string folder_;
  std::unique_ptr<App> app_;
};

}  // namespace

// A new player's way into the first song, then that of one who comes back to the list and chooses one.
static void FromTheStartToASong(benchmark::State& state) {
  for (auto _ : state) {
    BenchedGame game;
    state.counters["before the logo (ms)"] = game.beforeLogo;
    state.counters["logo (ms)"] = game.LongestUntil([] { return !FindOfType<IntroLogo>(); });
    state.counters["splash (ms)"] = game.LongestUntil([&] { return game.IsShown("SplashScreen"); });
    state.counters["first song (ms)"] = game.LongestUntil(game.CanBegin);
    state.counters["its curtain (ms)"] = game.LongestFor(2);

    game.Start();
    game.LongestUntil([&] { return game.IsShown("SplashScreen"); });
    state.counters["list (ms)"] = game.LongestUntil([&] { return game.IsShown("MergeSceneUI_3"); });
    state.counters["list's first second (ms)"] = game.LongestFor(1);
    if (!game.IsShown("MergeSceneUI_3")) return state.SkipWithError("the list didn't come");
    const auto song = ConfigManager::Instance()->configSongData()->records.at(0);
    StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist"});
    const double begun = Time().RealTime();
    state.counters["song (ms)"] = game.LongestUntil(game.CanBegin);
    state.counters["to the start tile (s)"] = Time().RealTime() - begun;
    state.counters["curtain (ms)"] = game.LongestFor(2);
    if (!game.CanBegin()) return state.SkipWithError("the song didn't come");
  }
}
BENCHMARK(FromTheStartToASong)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// What the game holds after the first song and after 24.
static void MemoryOfAnEvening(benchmark::State& state) {
  for (auto _ : state) {
    BenchedGame game;
    game.LongestUntil(game.CanBegin);
    for (int played = 1; played <= 24; ++played) {
      if (!game.CanBegin()) return state.SkipWithError("a song didn't come");
      game.LongestFor(0.5);
      if (played == 1) state.counters["first (MB)"] = game.Megabytes();
      game.Scene()->EndGame("user_failed");
      game.LongestUntil([&] { return game.IsShown("ResultUI"); });
      const auto songs = ConfigManager::Instance()->configSongData();
      const auto song = songs->records.at(size_t(played) % songs->records.size());
      StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist"});
      game.LongestUntil([&] { return !game.IsShown("ResultUI") && game.CanBegin(); });
    }
    state.counters["last (MB)"] = game.Megabytes();
  }
}
BENCHMARK(MemoryOfAnEvening)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();
