/*
 * Measures lookups, searches and filters on a table of 10,000 songs, and what it costs to read
 * such a table and to install it. Table reads the list in one call; ReadInSlices reads such a list
 * through a coroutine that goes on while the app is stepped. DoNotOptimize keeps results that
 * nothing else uses from being dropped.
 */
#include <benchmark/benchmark.h>

#include "base/sdk/coroutine_handler.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "kit/review/made_list.h"

// How a catalogue of 10,000 songs answers.
namespace {

constexpr int kSongs = 10'000;

std::shared_ptr<ConfigSongData> Table() {
  auto table = std::make_shared<ConfigSongData>();
  table->ManualParseFromString(songs::MadeSongList(kSongs));
  return table;
}

void FindById(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
  // The table is made before the loop, so only the lookup counts; it asks for id 9,999.
  for (auto _ : state) benchmark::DoNotOptimize(table->GetSongDataItemById(kSongs - 1));
}
void FindByIdText(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
  for (auto _ : state) benchmark::DoNotOptimize(table->GetSongDataItemById("9999"));
}
void FindByContentId(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
  for (auto _ : state) benchmark::DoNotOptimize(table->GetSongDataItemById(0, "made-9999"));
}
void SearchTitles(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
  for (auto _ : state) benchmark::DoNotOptimize(table->FilterSong("ÉVENING").size());
}
void FilterList(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
  for (auto _ : state) benchmark::DoNotOptimize(table->GetSongListFilter2("Dance").size());
}

// The longest frame while the list is read and becomes the main table.
void ReadInSlices(benchmark::State& state) {
  const std::string text = [] {
    engine::TestApp app;
    return songs::MadeSongList(kSongs);
  }();
  double longest = 0;
  for (auto _ : state) {
    engine::TestApp app;
    // Set by the sequence's callback and looked at between steps. Each round has a new table, so
    // the text is read again from its start.
    bool isRead = false;
    const auto table = std::make_shared<ConfigSongData>();
    CoroutineHandler::GetStaticCoroutineRunner().StartRoutine(
        table->ManualParseDataSequence(text, [&](bool) { isRead = true; }));
    while (!isRead) {
      const auto begun = std::chrono::steady_clock::now();
      app.step();
      longest =
          std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count());
    }
  }
  // The steps are timed in seconds by a steady clock, so 0.004 is reported as 4; the value is the
  // worst of all rounds.
  state.counters["longest frame ms"] = longest * 1000;
}
void Install(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
  // The same table is installed again each round, so reading it isn't part of the time.
  for (auto _ : state) ConfigManager::Instance()->SetConfigSongData(table);
}

BENCHMARK(FindById);
BENCHMARK(FindByIdText);
BENCHMARK(FindByContentId);
BENCHMARK(SearchTitles)->Unit(benchmark::kMillisecond);
BENCHMARK(FilterList);
BENCHMARK(ReadInSlices)->Unit(benchmark::kMillisecond);
BENCHMARK(Install)->Unit(benchmark::kMillisecond);

}  // namespace
