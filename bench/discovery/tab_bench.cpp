// The discovery tab and its search, with 10,000 songs, 400 artists, 250 albums and a player who has played a
// lot.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../own_time.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/search/search_layout.h"
#include "discovery/tab/discovery_scrollview.h"
#include "discovery/tab/layout_discovery.h"
#include "discovery/tab/song_list_discovery.h"
#include "engine/draw/device.h"
#include "engine/draw/frame.h"
#include "engine/draw/screen.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "made_catalogue.h"
#include "playerdata/player_data_service.h"

namespace {

// Songs 1 to 120 are played and have a result, and songs 121 to 2,000 have a result alone.
constexpr int kPlayedSongs = 120, kResults = 2000;

struct LongTab : MadeCatalogue {
  // The base has filled the catalogue before this body runs, so the artists can be gathered from
  // its songs.
  LongTab() {
    const auto config = ConfigManager::Instance();
    ReadJsonText(LoadResource<TextAsset>("firebaseconfig")->text, *config->configsFrb);
    const auto artists = std::make_shared<ConfigArtistDiscovery>();
    std::unordered_set<std::string> known;
    for (const SongRow& song : config->configSongData()->records) {
      // insert tells whether the id is new, so an artist with many songs gets one row, named after
      // the first of them.
      if (!known.insert(song->artistId).second) continue;
      const auto artist = std::make_shared<ConfigArtistDiscoveryItem>();
      // known already holds this artist, so positions start at 1 and follow the order of the
      // songs.
      artist->id = song->artistId, artist->name = song->singerName, artist->position = int(known.size());
      artists->records.push_back(artist);
    }
    config->configArtistDiscovery = artists;
    const auto player = PlayerDataService::Instance();
    for (int id = 1; id <= kResults; ++id) {
      if (id <= kPlayedSongs) player->AddSongPlayed(id, "");
      Profile().SetSongData(
          std::to_string(id),
          std::make_shared<PlayerSongModel>(id, 0, id % 4, 100, 100, false, "made-" + std::to_string(id)));
    }
    // Comes after the loop, when the played songs and the results are in place.
    player->BuildCacheCategoryPosition();
  }
  LayoutDiscovery& Make() {
    SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
    SceneObject& tab = Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_Discovery"), &canvas);
    tab.SetActive(true);
    return *tab.Get<LayoutDiscovery>();
  }
  LayoutDiscovery& Open() {
    LayoutDiscovery& tab = Make();
    app.run(1);
    return tab;
  }
};

// It comes back after a song.
void OpenTab(benchmark::State& state, bool isDrawn) {
  // A first tab is opened and destroyed before the loop, so that what is loaded just once isn't
  // charged to a round.
  LongTab run;
  LayoutDiscovery& before = run.Open();
  if (isDrawn) SaveScreenshot(run.app.dataFolder() + "/tab.png");  // opens the device
  DestroyNow(before.object());
  double longest = 0, all = 0;
  int rounds = 0;
  for (auto _ : state) {
    // Taken before Make, so the first frame carries the cost of making the tab.
    double begun = Milliseconds();
    LayoutDiscovery& tab = run.Make();
    // The number of frames isn't fixed: a round goes on until the rows say that they are built.
    while (!tab.rows->IsBuilt()) {
      run.app.step();
      if (isDrawn) {
        Frame::Draw();
        // Waits for the device, so that the drawing counts in the frame that asked for it.
        Device::Finish();
      }
      const double now = Milliseconds();
      longest = std::max(longest, now - begun);
      all += now - begun;
      // The next frame starts from the same reading, so no time between two frames is lost.
      begun = now;
    }
    ++rounds;
    DestroyNow(tab.object());
  }
  // This is the worst frame of all rounds, while "work ms" is the mean for one opening. Taking the
  // tab down is in neither.
  state.counters["longest frame ms"] = longest;
  state.counters["work ms"] = all / rounds;
}

// One strip moves by less than a card, and by many cards.
void MoveStrip(benchmark::State& state, float way) {
  LongTab run;
  LayoutDiscovery& tab = run.Open();
  run.app.run(10);  // all pictures have come
  // The second strip; there must be at least two by now.
  ScrollView& strip = tab.rows->rows()[1]->loopList->View();
  Allocations allocations(state);
  float x = 0;
  for (auto _ : state) {
    // Turns back to 0 before it would pass 800: in steps of 37 it climbs to 777, and as 814 is too
    // far, the next value is 0.
    x = x + way > 800 ? 0 : x + way;
    // A way below 1 is scaled down: 0.5 moves the strip by 0.0005 in a round and to 0.8 at most,
    // so it stays within a card.
    strip.SetOffset({way < 1 ? x / 1000 : x, 0});
    run.app.step();
  }
}

// The list is shown over itself, with no reset between rounds as in OpenArtistOfThousand.
void OpenAllSongs(benchmark::State& state) {
  LongTab run;
  LayoutDiscovery& tab = run.Open();
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  for (auto _ : state) {
    tab.ShowSongList({.title = "All", .data = songs}, true);
    run.app.step();
  }
}

void OpenArtistOfThousand(benchmark::State& state) {
  LongTab run;
  LayoutDiscovery& tab = run.Open();
  const auto& all = ConfigManager::Instance()->configSongData()->records;
  // The first 1,000 songs, whoever sings them, copied once outside the loop. The table has to hold
  // at least that many.
  const std::vector<SongRow> songs(all.begin(), all.begin() + 1000);
  for (auto _ : state) {
    tab.ShowSuggestionList("Somebody", songs, true);
    run.app.step();
    // The reset is kept out of the time, but it has to happen, so that the next round opens the
    // list from the same state.
    state.PauseTiming();
    tab.ResetState();
    state.ResumeTiming();
  }
}

void FlingThroughSongs(benchmark::State& state) {
  LongTab run;
  LayoutDiscovery& tab = run.Open();
  tab.ShowSongList({.title = "All", .data = ConfigManager::Instance()->configSongData()->records}, true);
  run.app.step();
  ScrollView& view = tab.songList->list->View();
  std::vector<double> frames;
  for (auto _ : state) {
    for (float y = 0; y < view.Range().y; y += 200) {
      view.SetOffset({0, y});
      // Taken after SetOffset, so a frame's time is that of the step alone.
      const double begun = Milliseconds();
      run.app.step();
      frames.push_back(Milliseconds() - begun);
    }
  }
  std::sort(frames.begin(), frames.end());
  // The times are sorted, so the middle one is the median and the last one the worst. The list
  // must be longer than its view, or there would be no frames to pick from.
  state.counters["median ms"] = frames[frames.size() / 2];
  state.counters["worst ms"] = frames.back();
}

// From the text to the cells that are shown.
void PressKey(benchmark::State& state, const char* text) {
  LongTab run;
  LayoutDiscovery& tab = run.Open();
  // The field is opened and the app runs on before the loop, so a round holds just the change of
  // text and one frame.
  tab.searchLayout->OnBtnClickTextfield();
  run.app.run(1);
  for (auto _ : state) {
    tab.searchLayout->OnSearchTextfieldChange(text);
    run.app.step();
    benchmark::DoNotOptimize(tab.searchLayout->rows().size());
  }
  state.counters["rows"] = double(tab.searchLayout->rows().size());
}

BENCHMARK_CAPTURE(OpenTab, alone, false)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(OpenTab, drawn, true)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(MoveStrip, within a card, 0.5f)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(MoveStrip, over cards, 37.0f)->Unit(benchmark::kMicrosecond);
BENCHMARK(OpenAllSongs)->Unit(benchmark::kMillisecond);
BENCHMARK(OpenArtistOfThousand)->Unit(benchmark::kMillisecond);
// One pass has frames enough for a median, and the benchmark's own time is that of the whole way
// down.
BENCHMARK(FlingThroughSongs)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(PressKey, two words, "gar win")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PressKey, a letter, "a")->Unit(benchmark::kMillisecond);

}  // namespace
