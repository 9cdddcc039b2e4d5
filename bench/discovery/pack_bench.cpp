// Albums in song lists, with 10,000 songs and 250 albums.

#include <benchmark/benchmark.h>

#include "../own_time.h"
#include "discovery/packs/song_pack_promoted.h"
#include "discovery/packs/song_pack_ugui.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "legacy/home/songs/song_list_view.h"
#include "made_catalogue.h"
#include "playerdata/player_data_service.h"

namespace {

// All albums are held: the most that the badge can count.
void CountAlbumSongs(benchmark::State& state) {
  // Albums are marked by their id as text before the loop, so that just the count is timed.
  MadeCatalogue run;
  for (const auto& album : ConfigManager::Instance()->configSongPack->GetAllPacks())
    Profile().songpack_buy.Set(std::to_string(album->id), 1);
  int count = 0;
  for (auto _ : state) count = PromoteNotify::CountUnplayed();
  state.counters["songs"] = count;
}

void UnfoldAlbum(benchmark::State& state) {
  MadeCatalogue run;
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  SceneObject& made = Instantiate(*LoadResource<Template>("templates/discovery/ItemSongPack"), &canvas);
  made.SetActive(true);
  SongPackUGUI& item = *made.Get<SongPackUGUI>();
  // Home has shown songs before: their card and the letters of their names are there.
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  SceneObject& shown = Instantiate(*LoadResource<Template>("kit/SongCard"), &canvas);
  // A frame after each name lets the app do the work that a new text brings before the measuring
  // starts.
  for (int i = 0; i < 20; ++i) {
    shown.Get<Orvane::Cantrels::SongCardUGUI>()->SetModel(songs[size_t(i)]);
    run.app.step();
  }
  const auto album = std::make_shared<ConfigSongPackItem>();
  // Gives "1;2;...;20", with no separator after the last id.
  for (int id = 1; id <= 20; ++id) album->str_songID += std::to_string(id) + (id < 20 ? ";" : "");
  item.SetUp(album);
  // Isn't set back between rounds, so the counter is the worst frame of them all.
  double longest = 0;
  for (auto _ : state) {
    for (int frame = 0; frame < 60; ++frame) {
      const double begun = Milliseconds();
      // Clicks come at frames 0 and 30, two in a round, and each has 30 frames to play out. The
      // click lies between begun and the step, so its own work counts in that frame.
      if (frame % 30 == 0) item.ExpendClick();
      run.app.step();
      longest = std::max(longest, Milliseconds() - begun);
    }
  }
  state.counters["longest frame ms"] = longest;
}

// The older list, and a quick way down in it.
void ScrollOlderSongs(benchmark::State& state) {
  MadeCatalogue run;
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  SceneObject& area = Instantiate(*LoadResource<Template>("templates/discovery/SongArea"), &canvas);
  SceneObject& object = SceneObject::Make("List", &canvas);
  // Stays inactive to the end: the list is driven by the direct calls to RefreshSongList.
  object.SetActive(false);
  auto& list = object.Add<Orvane::Cantrels::SongListView>();
  list.itemScrollList = area.Add<WrapSongList>();
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  // The rows have to be in place before the first refresh, and itemScrollList before the rows.
  list.itemScrollList->dataItem.assign(songs.begin(), songs.end());
  list.RefreshSongList();
  run.app.step(30);
  // Two worst values, as the refresh is timed alone and then the 60 frames after it.
  double refreshed = 0, longest = 0;
  for (auto _ : state) {
    double begun = Milliseconds();
    list.RefreshSongList();
    refreshed = std::max(refreshed, Milliseconds() - begun);
    for (int frame = 0; frame < 60; ++frame) {
      begun = Milliseconds();
      ScrollView& view = *area.Get<ScrollView>();
      // Goes 120 units on from wherever the view stands, so the 60 frames of a round ask for 7,200
      // units.
      view.SetOffset({0, view.Offset().y + 120});
      run.app.step();
      longest = std::max(longest, Milliseconds() - begun);
    }
  }
  state.counters["refreshed ms"] = refreshed;
  state.counters["longest frame ms"] = longest;
}

BENCHMARK(CountAlbumSongs)->Unit(benchmark::kMillisecond);
// A fixed count spares the trial runs by which the library looks for one; each of them would make
// the whole catalogue again.
BENCHMARK(UnfoldAlbum)->Unit(benchmark::kMillisecond)->Iterations(10);
BENCHMARK(ScrollOlderSongs)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
