// Song cards and the home's feed with 10,000 songs.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "discovery/items/song_card_ugui.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "home/feed/ugui_home.h"
#include "kit/songs/made_list.h"
#include "../own_time.h"

using Orvane::Cantrels::SongCardUGUI;

namespace {

constexpr int kFeedSongs = 10'000;

struct LongFeed {
  LongFeed() {
    MessageBus::Instance()->Initialize();
    auto table = std::make_shared<ConfigSongData>();
    table->ManualParseFromString(songs::MadeSongList(kFeedSongs));
    ConfigManager::Instance()->SetConfigSongData(table);
    const auto albums = std::make_shared<ConfigSongPack>();
    albums->AppendConfigFromData(songs::MadeAlbumList(kFeedSongs));
    ConfigManager::Instance()->configSongPack = albums;
  }
  UGUI_Home& Open() {
    SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
    SceneObject& feed = Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_Home"), &canvas);
    feed.SetActive(true);
    app.run(1);
    return *feed.Get<UGUI_Home>();
  }
  engine::TestApp app;
};

void CardTakesAnotherSong(benchmark::State& state) {
  LongFeed feed;
  SongCardUGUI& card = *Instantiate(*LoadResource<Template>("kit/SongCard")).Get<SongCardUGUI>();
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  size_t next = 0;
  Allocations allocations(state);
  for (auto _ : state) card.SetModel(songs[++next % songs.size()]);
}

void MakeRows(benchmark::State& state) {
  LongFeed feed;
  for (auto _ : state) benchmark::DoNotOptimize(MakeFeedRows("All").size());
}

// 12,000 units a second from the first song to the last: what the frames cost.
void FlingThroughFeed(benchmark::State& state) {
  LongFeed feed;
  ScrollView& view = feed.Open().mLoopListView->View();
  std::vector<double> frames;
  for (auto _ : state) {
    for (float y = 0; y < view.Range().y; y += 200) {
      view.SetOffset({0, y});
      const double begun = Milliseconds();
      feed.app.step();
      frames.push_back(Milliseconds() - begun);
    }
  }
  std::sort(frames.begin(), frames.end());
  state.counters["median ms"] = frames[frames.size() / 2];
  state.counters["worst ms"] = frames.back();
}

BENCHMARK(CardTakesAnotherSong)->Unit(benchmark::kMicrosecond);
BENCHMARK(MakeRows)->Unit(benchmark::kMillisecond);
BENCHMARK(FlingThroughFeed)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
