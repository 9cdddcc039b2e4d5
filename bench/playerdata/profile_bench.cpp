#include "../allocations.h"
#include "engine/app/test_app.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/database/sqlite_tables.h"
#include "playerdata/player_data_service.h"
#include "playerdata/song_key.h"

namespace {

// Of a player who knows a thousand songs.
PlayerDataModel& GrownProfile() {
  PlayerDataModel& profile = PlayerDataService::Instance()->GetPlayerData();
  for (int id = 1; id <= 1000; ++id) {
    const std::string key = std::to_string(id);
    profile.SetSongData(key, std::make_shared<PlayerSongModel>(id, 1, 3, 900, 1800, false, "content-" + key));
    profile.song_buy.Set(key, 638'400'000'000'000'001);
    profile.favorite.Add(key);
  }
  return profile;
}

}  // namespace

static void SavedProfile(benchmark::State& state) {
  TestApp app;
  GrownProfile();
  for (auto _ : state) PlayerDataService::Instance()->ForceSave(true);
}
BENCHMARK(SavedProfile)->Unit(benchmark::kMillisecond);

static void CardOfALongList(benchmark::State& state) {
  TestApp app;
  PlayerDataModel& profile = GrownProfile();
  PlayerDataService& service = *PlayerDataService::Instance();
  const Allocations allocations(state);
  int id = 0, found = 0;
  PlayerDataModel::SongRecord record;
  for (auto _ : state) {
    id = id % 1000 + 1;
    const SongKey key(id);
    found +=
        profile.GetPlayerSongData(id, "", record) + profile.IsFavorite(key) + service.IsSongPurchased(key);
  }
  if (found != 3 * int(state.iterations())) state.SkipWithError("some weren't found");
}
BENCHMARK(CardOfALongList);

// What it costs the frame; the database works behind it.
static void LoggedEvent(benchmark::State& state) {
  TestApp app;
  SQLiteService::SetDatabasePathNative();
  const Json parameters = Json::Object({{"song_id", "12"}, {"source", "home"}});
  int left = 0;
  for (auto _ : state) {
    SQLiteTableEvent::Insert("song_start", parameters);
    if (++left % 1000) continue;
    state.PauseTiming();
    SQLiteActions::Flush();
    state.ResumeTiming();
  }
  SQLiteActions::Flush();
}
BENCHMARK(LoggedEvent);
