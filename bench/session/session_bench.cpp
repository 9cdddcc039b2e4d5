/*
 * Times what the session is asked around each song: the change to another song while a thousand
 * assets are kept, and three small reads through the managers. Both benchmarks start a test app
 * and install the same table of 2,000 songs before their loops.
 */
#include <benchmark/benchmark.h>

#include "base/time/time_manager.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "engine/files/resources.h"
#include "session/global_service.h"

namespace {

// Returns the table that it has also installed in the ConfigManager, so callers can pick rows from
// it.
std::shared_ptr<ConfigSongData> ManySongs() {
  auto table = std::make_shared<ConfigSongData>();
  for (int id = 1; id <= 2000; ++id) {
    auto song = std::make_shared<ConfigSongDataItem>();
    song->id = id;
    table->records.push_back(song);
  }
  table->OnDataLoaded();
  ConfigManager::Instance()->SetConfigSongData(table);
  return table;
}

// Among the pictures of a home screen, which stay.
void ChooseASong(benchmark::State& state) {
  TestApp app;
  const auto songs = ManySongs();
  std::vector<Ref<Asset>> pictures;
  for (int i = 0; i < 1000; ++i) pictures.emplace_back(KeepAsset(std::make_unique<TextAsset>()));
  GlobalService& session = *GlobalService::Instance();
  // Goes through the 2,000 songs and begins again, so two calls in a row never name the same song.
  size_t next = 0;
  for (auto _ : state)
    session.SetSongToPlay(songs->records[next++ % 2000], "DEFAULT", GAME_PLAY_MODE::NORMAL, "");
}
BENCHMARK(ChooseASong)->Unit(benchmark::kMicrosecond);

void AskTheSession(benchmark::State& state) {
  TestApp app;
  GlobalService::Instance()->SetCurrentSongPlay(ManySongs()->records[0]);
  for (auto _ : state) {
    // Asked for in each round, so that the way to the instance is part of the measured time.
    const auto session = GlobalService::Instance();
    benchmark::DoNotOptimize(session->CurrentSongPlay());
    benchmark::DoNotOptimize(session->playmode);
    benchmark::DoNotOptimize(TimeManager::Instance()->GetCurrentTimeServer());
  }
}
BENCHMARK(AskTheSession);

}  // namespace
