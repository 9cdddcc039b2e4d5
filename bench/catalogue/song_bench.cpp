#include <benchmark/benchmark.h>

#include "base/sdk/coroutine_handler.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"

// How a catalogue of 10,000 songs answers.
namespace {

constexpr int kSongs = 10'000;

std::string Text() {
  std::string text = "header\n";
  for (int id = 1; id <= kSongs; ++id) {
    const std::string n = std::to_string(id);
    text += n + "\tSong Número " + n + "\tArtist " + n + "\t-1\t0\t0\t0\t1\t1\t1\thttps://songs/" + n +
            ".mid\thttps://songs/" + n + ".mp3" + std::string(13, '\t') +
            "1\t0\t\tLEVEL\t\t\t\thttps://covers/" + n + ".png\tPop;Rock\t1\t\t\t\t\t" + n + "\t\tcontent" +
            n + std::string(7, '\t') + "\n";
  }
  return text;
}

std::shared_ptr<ConfigSongData> Table() {
  auto table = std::make_shared<ConfigSongData>();
  table->ManualParseFromString(Text());
  return table;
}

void FindById(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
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
  for (auto _ : state) benchmark::DoNotOptimize(table->GetSongDataItemById(0, "content9999"));
}
void SearchTitles(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
  for (auto _ : state) benchmark::DoNotOptimize(table->FilterSong("NÚMERO 99").size());
}
void FilterList(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
  for (auto _ : state) benchmark::DoNotOptimize(table->GetSongListFilter2("Rock").size());
}

// The longest frame while the list is read and becomes the main table.
void ReadInSlices(benchmark::State& state) {
  const std::string text = Text();
  double longest = 0;
  for (auto _ : state) {
    engine::TestApp app;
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
  state.counters["longest frame ms"] = longest * 1000;
}
void Install(benchmark::State& state) {
  engine::TestApp app;
  const auto table = Table();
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
