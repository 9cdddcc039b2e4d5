/*
 * Measures work on a player's saved data: writing it, joining two versions of it, asking about
 * songs row by row, and logging an event. The first three share a profile that GrownProfile fills
 * with a thousand songs, each played, bought and marked as a favourite. Each benchmark makes its
 * app before it touches the services.
 */
#include "../allocations.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/app/test_app.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/database/sqlite_tables.h"
#include "playerdata/merge/profile_join.h"
#include "playerdata/player_data_service.h"

namespace {

// Of a player who knows a thousand songs.
PlayerDataModel& GrownProfile() {
  // Fills the shared profile in place and returns a reference to it, not a copy: what a benchmark
  // changes there is changed for whoever asks for the profile next.
  PlayerDataModel& profile = Profile();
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

// Two devices have played half of all songs since they last met.
static void JoinedProfiles(benchmark::State& state) {
  TestApp app;
  PlayerDataModel& profile = GrownProfile();
  // The common state has to be taken before playOn runs, since that changes the profile itself.
  const Json common = ProfileJoin::SharedPart(profile.ToJson());
  const auto playOn = [&](int from, int score) {
    // Steps of two split the songs: from 1 it takes the 500 odd ids, from 2 the 500 even ones.
    for (int id = from; id <= 1000; id += 2) {
      PlayerSongModel& song = *profile.GetPlayerSongData(id, "");
      song.score = score;
      ++song.playedCount;
    }
    return ProfileJoin::SharedPart(profile.ToJson());
  };
  const Json there = playOn(1, 1000), here = playOn(2, 2000);
  for (auto _ : state) benchmark::DoNotOptimize(ProfileJoin::Join(common, here, there));
}
BENCHMARK(JoinedProfiles)->Unit(benchmark::kMillisecond);

// Asks the three questions a song's card has: its data, whether it is a favourite, whether it is
// bought. The rows carry the ids 1 to 1000, the same as in the profile, so each question should
// find something.
static void CardOfALongList(benchmark::State& state) {
  TestApp app;
  PlayerDataModel& profile = GrownProfile();
  PlayerDataService& service = *PlayerDataService::Instance();
  std::vector<ConfigSongDataItem> rows(1000);
  for (size_t i = 0; i < rows.size(); ++i) rows[i].id = int(i) + 1;
  size_t next = 0;
  int found = 0;
  const auto ask = [&] {
    const ConfigSongDataItem& row = rows[next++ % rows.size()];
    found += bool(service.GetSongData(&row)) + profile.IsFavorite(row.IdToString()) +
             service.IsSongPurchased(&row);
  };
  while (next < rows.size()) ask();  // a row works out its texts once
  const Allocations allocations(state);
  for (auto _ : state) ask();
  // The first round over the rows counts too: after 500 iterations next is 1500 and found must be
  // 4500.
  if (found != 3 * int(next)) state.SkipWithError("some weren't found");
}
BENCHMARK(CardOfALongList);

// What it costs the frame; the database works behind it.
static void LoggedEvent(benchmark::State& state) {
  TestApp app;
  SQLiteService::SetDatabasePathNative();
  // Made once and shared, so that building the parameters isn't part of an insert's time.
  const auto parameters = std::make_shared<const Orvane::Utils::Params>(
      Orvane::Utils::Params{{"song_id", "12"}, {"source", "home"}});
  for (auto _ : state) SQLiteTableEvent::Insert("song_start", parameters);
}
BENCHMARK(LoggedEvent)->Iterations(1000);
