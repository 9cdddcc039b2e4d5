// The search in 10,000 songs.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "discovery/search/song_list_search_cache.h"
#include "made_catalogue.h"

namespace {

double UsedMegabytes() {
  const struct mallinfo2 heap = mallinfo2();
  // uordblks counts the blocks in use within the heap, and hblkhd those that malloc maps on their
  // own, as it does with large ones. An index can have both kinds, so they are added.
  return double(heap.uordblks + heap.hblkhd) / 1e6;
}

// What the main thread does of it, then all of it.
void BeginSearchIndex(benchmark::State& state) {
  MadeCatalogue songs;
  for (auto _ : state) SongListSearchCache::Instance()->InitLayoutSearch();
}
void MakeSearchIndex(benchmark::State& state) {
  MadeCatalogue songs;
  SongListSearchCache& cache = *SongListSearchCache::Instance();
  const auto make = [&cache] {
    cache.InitLayoutSearch();
    // A find in both indexes makes the round last until songs and artists have answered, while
    // BeginSearchIndex stops after the call above.
    benchmark::DoNotOptimize(cache.SearchSongByAll().Find({"x"}).size() +
                             cache.SearchArtistByAll().Find({"x"}).size());
  };
  for (auto _ : state) make();
  // Comes before the first reading, so that the difference is what a fresh index holds, not the
  // growth over the one from the loop.
  cache.ResetState();
  const double before = UsedMegabytes();
  make();
  state.counters["MB held"] = UsedMegabytes() - before;
}

void AvailableSongs(benchmark::State& state) {
  MadeCatalogue songs;
  const auto summary = ConfigManager::Instance()->ConfigSongDataSummary;
  for (auto _ : state) {
    int available = 0;
    for (const auto& [id, song] : summary->ListSongDataSimple()) available += summary->isSongAvailable(id);
    // Uses the sum, so that the compiler can't drop the calls that are to be timed.
    benchmark::DoNotOptimize(available);
  }
}

void FindSongs(benchmark::State& state, const char* text) {
  MadeCatalogue songs;
  const auto& index = SongListSearchCache::Instance()->SearchSongByAll();
  size_t found = 0;
  // Turning the text into queries is part of the time; fetching the index, done before the loop,
  // isn't.
  for (auto _ : state) found = index.Find(SearchQueries(text, true)).size();
  state.counters["found"] = double(found);
}

BENCHMARK(BeginSearchIndex)->Unit(benchmark::kMillisecond);
BENCHMARK(MakeSearchIndex)->Unit(benchmark::kMillisecond);
BENCHMARK(AvailableSongs)->Unit(benchmark::kMillisecond);
// The macro makes a text of the case name, so it may hold spaces.
BENCHMARK_CAPTURE(FindSongs, two words, "gar win")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindSongs, a letter, "a")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindSongs, all, "_")->Unit(benchmark::kMillisecond);

}  // namespace
