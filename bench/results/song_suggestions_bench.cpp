/*
 * Times the choice of next songs from a table of 10,000 whose first 2,000 are in the player's
 * data. The table, the player and the wish are made before the loop, so only the choice itself is
 * timed.
 */
#include <benchmark/benchmark.h>

#include "allocations.h"
#include "engine/app/test_app.h"
#include "playerdata/player_data_service.h"
#include "results/suggestions/song_suggestions.h"

// The next songs for a player who knows 2,000 of 10,000. It runs as the result is shown: under 2 ms.
static void SuggestFromTenThousandSongs(benchmark::State& state) {
  TestApp app;
  ConfigSongData table;
  for (int id = 1; id <= 10'000; ++id) {
    const auto song = std::make_shared<ConfigSongDataItem>();
    song->id = id;
    song->levelUnlock = 1;
    table.records.push_back(song);
    if (id <= 2'000)
      PlayerDataService::Instance()->GetPlayerData().SetSongData(
          song->IdToString(), std::make_shared<PlayerSongModel>(id, 0, 0, 100, 100, false, ""));
  }
  table.OnDataLoaded();
  SuggestionWish wish;
  wish.shown = table.records;
  // The two runs differ only here: ten songs, or INT64_MAX, which is far more than the table's
  // 10,000 rows.
  wish.most = size_t(state.range(0));
  for (auto _ : state) benchmark::DoNotOptimize(SuggestSongs(table, wish));
}
BENCHMARK(SuggestFromTenThousandSongs)->Arg(10)->Arg(INT64_MAX)->Unit(benchmark::kMillisecond);
