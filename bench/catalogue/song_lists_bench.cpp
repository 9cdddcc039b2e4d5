#include <benchmark/benchmark.h>

#include "catalogue/songs/song_suggestions.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "playerdata/player_data_service.h"
#include "rewards/notifications_manager.h"

namespace {

// A player who knows 2,000 of 10,000 songs.
struct ManyKnownSongs {
  TestApp app;
  ConfigSongData table;

  ManyKnownSongs() {
    for (int id = 1; id <= 10'000; ++id) {
      const auto song = std::make_shared<ConfigSongDataItem>();
      song->id = id;
      song->levelUnlock = 1;
      song->typeSong = "NORMAL";
      table.records.push_back(song);
      if (id <= 2'000)
        Profile().SetSongData(song->IdToString(),
                              std::make_shared<PlayerSongModel>(id, 0, 0, 100, 100, false, ""));
    }
    table.OnDataLoaded();
  }
};

}  // namespace

// The songs to play next. It runs as the result is shown: under 2 ms.
static void SuggestFromTenThousandSongs(benchmark::State& state) {
  const ManyKnownSongs songs;
  SuggestionWish wish;
  wish.shown = songs.table.records;
  wish.most = size_t(state.range(0));
  for (auto _ : state) benchmark::DoNotOptimize(SuggestSongs(songs.table, wish));
}
BENCHMARK(SuggestFromTenThousandSongs)->Arg(10)->Arg(INT64_MAX)->Unit(benchmark::kMillisecond);

// The number on the list's button: under 2 ms.
static void CountTenThousandSongs(benchmark::State& state) {
  const ManyKnownSongs songs;
  int count = 0;
  for (auto _ : state) count = CountNewSongs(songs.table, SongListTabType::NORMAL);
  if (count != 8'000) state.SkipWithError("it counts something else");
}
BENCHMARK(CountTenThousandSongs)->Unit(benchmark::kMillisecond);

// What a gift may hold, of songs that are for sale and a player who owns every fifth: under 2 ms.
static void SongsToWinOfTenThousand(benchmark::State& state) {
  const ManyKnownSongs songs;
  const auto table = std::make_shared<ConfigSongData>();
  for (const auto& song : songs.table.records) {
    song->levelUnlock = unlock_code::kEventDrop;
    table->records.push_back(song);
    if (song->id % 5 == 0) Profile().OwnSongs({song->IdToString()});
  }
  table->OnDataLoaded();
  ConfigManager::Instance()->SetConfigSongData(table);
  size_t count = 0;
  for (auto _ : state) count = SongsToWin().size();
  if (count != 8'000) state.SkipWithError("it finds others");
}
BENCHMARK(SongsToWinOfTenThousand)->Unit(benchmark::kMillisecond);
