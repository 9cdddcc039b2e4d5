/*
 * Measures how songs of a content service become rows, are found again in a cache and are saved.
 * PageBecomesRows takes its page from a local Shelf and looks beside an installed table; the other
 * two first fill the cache of QRDHelper through FindSongs.
 */
#include <benchmark/benchmark.h>

#include "../own_time.h"
#include "bridge/qrd_helper.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/content_song.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "kit/library/shelf.h"
#include "kit/review/made_list.h"

// Songs of the content service beside a table of 10,000.
namespace {

constexpr int kInTable = 10'000, kFound = 5'000;

// Half of the page stands in the table.
void PageBecomesRows(benchmark::State& state) {
  TestApp app;
  const auto table = std::make_shared<ConfigSongData>();
  table->ManualParseFromString(songs::MadeSongList(kInTable));
  ConfigManager::Instance()->SetConfigSongData(table);
  Shelf shelf;
  shelf.AddNew(songs::MadeSongList(50), "http://127.0.0.1/media/");
  Music::QRD::SearchSongResponse page = shelf.Search({{"limit", "50"}});
  // Every second id is changed, so in a full page of 50, 25 songs no longer carry the id they had
  // on the shelf.
  for (size_t i = 0; i < page.data.size(); i += 2) page.data[i].id += "-new";
  for (auto _ : state) {
    for (const auto& song : page.data) benchmark::DoNotOptimize(RowOfContentSong(song, true));
  }
}
BENCHMARK(PageBecomesRows)->Unit(benchmark::kMillisecond);

QRDHelper::Songs FindSongs() {
  QRDHelper::Songs found;
  for (int i = 0; i < kFound; ++i) {
    found.push_back(std::make_shared<ConfigSongDataItem>());
    found.back()->qrdID = "found-" + std::to_string(i);
    found.back()->songName = "Song " + std::to_string(i);
  }
  QRDHelper::Instance()->CheckSongSearchForCache(found);
  return found;
}

void FindAmongFoundSongs(benchmark::State& state) {
  TestApp app;
  FindSongs();
  // This is the last of the 5,000 put in, so a search from the front would take longest to reach
  // it.
  for (auto _ : state) benchmark::DoNotOptimize(QRDHelper::Instance()->GetSongDataFromCache(0, "found-4999"));
}
BENCHMARK(FindAmongFoundSongs);

// What saving them takes of its frame.
void SaveFoundSongs(benchmark::State& state) {
  TestApp app;
  const QRDHelper::Songs found = FindSongs();
  for (auto _ : state) {
    QRDHelper::Instance()->CheckSongSearchForCache({found[0]});
    const double begun = Milliseconds();
    QRDHelper::Instance()->SaveCacheSearch();
    // The benchmark wants seconds: 5 ms becomes 0.005. Putting the song in before and the two
    // steps after aren't counted.
    state.SetIterationTime((Milliseconds() - begun) / 1000);
    app.step(2);
  }
}
BENCHMARK(SaveFoundSongs)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(30);

}  // namespace
