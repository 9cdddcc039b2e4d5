// Song cards and the home's feed with 10,000 songs.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../own_time.h"
#include "cards/song_card_ugui.h"
#include "engine/scene/scenes.h"
#include "engine/time/scheduler.h"
#include "engine/ui/canvas.h"
#include "home/feed/ugui_home.h"
#include "made_catalogue.h"

using Orvane::Cantrels::SongCardUGUI;

namespace {

struct LongFeed : MadeCatalogue {
  UGUI_Home& Make() {
    SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
    SceneObject& feed = Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_Home"), &canvas);
    feed.SetActive(true);
    return *feed.Get<UGUI_Home>();
  }
  UGUI_Home& Open() {
    UGUI_Home& feed = Make();
    app.run(1);
    return feed;
  }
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

// The home comes back after a song: what its longest frame costs.
void OpenFeed(benchmark::State& state) {
  LongFeed feed;
  DestroyNow(feed.Open().object());  // what the whole run reads once is there
  double longest = 0;
  for (auto _ : state) {
    double begun = Milliseconds();
    SceneObject& home = feed.Make().object();
    for (int frame = 0; frame < 30; ++frame) {
      feed.app.step();
      longest = std::max(longest, Milliseconds() - begun);
      begun = Milliseconds();
    }
    DestroyNow(home);
  }
  state.counters["longest frame ms"] = longest;
}

// 12,000 units a second from the first song to the last: what the frames cost.
void FlingThroughFeed(benchmark::State& state) {
  LongFeed feed;
  ScrollView& view = feed.Open().mLoopListView->View();
  std::vector<double> frames;
  for (auto _ : state) {
    for (float y = 0; y < view.Range().y; y += 200) {
      view.SetOffset({0, y});
      engine::detail::StepBackgroundWork();  // the game decodes covers beside its frames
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
BENCHMARK(OpenFeed)->Unit(benchmark::kMillisecond);
BENCHMARK(FlingThroughFeed)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
