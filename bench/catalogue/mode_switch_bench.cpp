/*
 * Writes a made list of 10,000 songs to a content folder, then each round starts an app on it,
 * switches to kid mode and steps until the lazy loader is finished. The longest step of all rounds
 * is reported.
 */
#include <benchmark/benchmark.h>

#include "../own_time.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "kit/review/made_list.h"

namespace {

// The longest frame while the game changes to a kid mode of 10,000 songs.
void SwitchToKidMode(benchmark::State& state) {
  const std::string folder = "/tmp/brasswick-mode-switch";
  // The app that makes the list is gone before the measured ones start.
  const std::string songs = [] {
    TestApp app;
    return songs::MadeSongList(10'000);
  }();
  WriteFile(folder + "/GameJSONData/kid_songdata_1.txt", songs);
  double longest = 0;
  for (auto _ : state) {
    TestApp app({.contentFolder = folder});
    LazyConfigLoader& loader = *LazyConfigLoader::Instance();
    app.step(2);
    loader.SwitchToKidMode();
    loader.SetIsStartLazyLoading(true);
    while (loader.IsUsingLazyConfigLoader) {
      const double begun = Milliseconds();
      app.step();
      longest = std::max(longest, Milliseconds() - begun);
    }
    // Without this check, a load that left songs out would pass for a fast one.
    if (ConfigManager::Instance()->configSongData()->count() != 10'000)
      state.SkipWithError("songs are missing");
  }
  state.counters["longest frame ms"] = longest;
  DeleteFolder(folder);
}
BENCHMARK(SwitchToKidMode)->Unit(benchmark::kMillisecond);

}  // namespace
