#include <benchmark/benchmark.h>
#include <unistd.h>

#include "../own_time.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "engine/files/files.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/tile_start.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "session/global_service.h"
#include "session/play_request.h"

// From the choice of a song to its start tile, and from its end to the end panel; the first time with an
// empty profile, then with the song on the device.
static void FromTheSongToItsStartTile(benchmark::State& state) {
  char folder[] = "/tmp/brasswick-bench-XXXXXX";
  if (!mkdtemp(folder)) return state.SkipWithError("no folder");
  double longest = 0, toStart = 0, toPanel = 0;
  for (auto _ : state) {
    App app({.dataFolder = folder, .headless = true});
    const auto secondsUntil = [&](const std::function<bool()>& holds) {
      const double begin = Time().RealTime();
      while (!holds() && Time().RealTime() < begin + 15) {
        const double frame = Milliseconds();
        app.Step();
        const double length = Milliseconds() - frame;
        longest = std::max(longest, length);
        usleep(useconds_t(std::max(1.0, 16 - length) * 1000));
      }
      return Time().RealTime() - begin;
    };
    const auto scene = [] {
      const auto stack = SSSceneManager::Instance();
      return stack ? dynamic_cast<GamePlaySceneController*>(stack->GetController("GamePlay")) : nullptr;
    };
    MessageBus::Instance()->Initialize();
    FireBaseConfigManager::Instance()->InitDefaultData();
    Orvane::SongManager::SongManager::LoadMainSongList();
    LoadScene("ScenesManager");
    secondsUntil([] {
      const auto stack = SSSceneManager::Instance();
      return stack && stack->IsSceneActive("SplashScreen") && ConfigManager::Instance()->configSongData();
    });
    Cantrels::SceneManager::Instance()->Initialize();
    longest = 0;

    const SongRow song = ConfigManager::Instance()->configSongData()->records.at(0);
    StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist"});
    toStart = secondsUntil(
        [&] { return scene() && scene()->StartTile() && scene()->StartTile()->CheckConditionToStart(); });
    if (!scene()) return state.SkipWithError("the song didn't come");
    scene()->EndGame("user_failed");
    toPanel = secondsUntil([] { return SSSceneManager::Instance()->IsSceneActive("ResultUI"); });
  }
  DeleteFolder(folder);
  state.counters["longest frame (ms)"] = longest;
  state.counters["to the start tile (s)"] = toStart;
  state.counters["to the end panel (s)"] = toPanel;
}
BENCHMARK(FromTheSongToItsStartTile)->Unit(benchmark::kMillisecond)->Iterations(3)->UseRealTime();
