// The search in 10,000 songs.

#include <benchmark/benchmark.h>

#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "discovery/search/song_list_search_cache.h"
#include "engine/app/test_app.h"
#include "kit/songs/made_list.h"

namespace {

constexpr int kFoundSongs = 10'000;

struct ManySongs {
  ManySongs() {
    MessageBus::Instance()->Initialize();
    const auto config = ConfigManager::Instance();
    const auto table = std::make_shared<ConfigSongData>();
    table->ManualParseFromString(songs::MadeSongList(kFoundSongs));
    config->SetConfigSongData(table);
    if (!config->ConfigSongDataSummary) config->ConfigSongDataSummary = std::make_shared<ConfigSongDataSummary>();
    config->ConfigSongDataSummary->Register(table->records, SongConfigType::Main);
    config->configSongPack = std::make_shared<ConfigSongPack>();
    config->configSongPack->AppendConfigFromData(songs::MadeAlbumList(kFoundSongs));
  }
  engine::TestApp app;
};

// What the main thread does of it, then all of it.
void BeginSearchIndex(benchmark::State& state) {
  ManySongs songs;
  for (auto _ : state) SongListSearchCache::Instance()->InitLayoutSearch();
}
void MakeSearchIndex(benchmark::State& state) {
  ManySongs songs;
  for (auto _ : state) {
    SongListSearchCache::Instance()->InitLayoutSearch();
    benchmark::DoNotOptimize(SongListSearchCache::Instance()->SearchSongByAll().Find({"x"}).size());
  }
}

void AvailableSongs(benchmark::State& state) {
  ManySongs songs;
  const auto summary = ConfigManager::Instance()->ConfigSongDataSummary;
  for (auto _ : state) {
    int available = 0;
    for (const auto& [id, song] : summary->ListSongDataSimple()) available += summary->isSongAvailable(id);
    benchmark::DoNotOptimize(available);
  }
}

void FindSongs(benchmark::State& state, const char* text) {
  ManySongs songs;
  const auto& index = SongListSearchCache::Instance()->SearchSongByAll();
  size_t found = 0;
  for (auto _ : state) found = index.Find(SearchQueries(text, true)).size();
  state.counters["found"] = double(found);
}

BENCHMARK(BeginSearchIndex)->Unit(benchmark::kMillisecond);
BENCHMARK(MakeSearchIndex)->Unit(benchmark::kMillisecond);
BENCHMARK(AvailableSongs)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindSongs, two words, "gar win")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindSongs, a letter, "a")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindSongs, all, "_")->Unit(benchmark::kMillisecond);

}  // namespace
