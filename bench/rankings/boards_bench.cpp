/*
 * Measures what rankings cost the game: adding up a player's totals over many songs, and turning a
 * server's answer into visible rows, for a board and for a season. The answers are made and
 * written to text once, before the loop, so an iteration starts from text as it would arrive. The
 * rows are made once too, and filled again each time.
 */
#include <benchmark/benchmark.h>

#include "engine/app/test_app.h"
#include "engine/data/json.h"
#include "engine/scene/scenes.h"
#include "playerdata/player_data_service.h"
#include "rankings/boards/leaderboard_item.h"
#include "rankings/boards/leaderboard_services.h"
#include "rankings/profile/user_profile_services.h"
#include "rankings/seasons/season_board.h"

namespace {

// What the frame of a better result pays, for a player who knows ten thousand songs.
void TotalsOfTenThousandSongs(benchmark::State& state) {
  TestApp app;
  UserProfileServices::Instance()->Initialize();
  app.step(5);
  PlayerDataModel& player = Profile();
  player.country = "fr";
  // Each song gets the same result, so the work depends on their number and not on their values.
  for (int id = 1; id <= 10'000; ++id) {
    const std::string key = std::to_string(id);
    player.SetSongData(key, std::make_shared<PlayerSongModel>(id, 1, 3, 900, 1800, false, ""));
  }
  for (auto _ : state) {
    // A missing result counts as an error, since the time of an early return would say nothing
    // about ten thousand songs.
    if (!LeaderboardServices::TotalsOfPlayer()) state.SkipWithError("there are none");
  }
}
BENCHMARK(TotalsOfTenThousandSongs)->Unit(benchmark::kMicrosecond);

// Read, and filled into the ten rows that are seen.
void BoardOfAHundredPlayers(benchmark::State& state) {
  TestApp app;
  Json body = Json::Array();
  // The stars fall from 8999 to 8900 as the rank rises, so the records are already in order.
  // Regions alternate, fr for odd and jp for even, and the avatars repeat after twenty: 19 gives
  // avatar_20, 20 gives avatar_1.
  for (int i = 1; i <= 100; ++i) {
    body.Add(Json::Object(
        {{"firebaseId", "0f1e2d3c-4b5a-4978-8695-a4b3c2d1e0f" + std::to_string(i)},
         {"name", "Player " + std::to_string(i)},
         {"avatar", "avatar_" + std::to_string(i % 20 + 1)},
         {"region", i % 2 ? "fr" : "jp"},
         {"customInfo",
          Json::Object(
              {{"level", i}, {"star", 9000 - i}, {"crown", 8}, {"score", 123456}, {"uniqueSongPlayed", 77}})},
         {"rank", i},
         {"rankPercentage", 0.01f * float(i)}}));
  }
  const std::string answer = Json::Object({{"body", std::move(body)}}).Dump();
  std::vector<Ref<Orvane::LeaderboardItem>> rows;
  for (int i = 0; i < 10; ++i)
    rows.push_back(
        *Instantiate(*LoadResource<Template>("templates/rankings/BoardRow")).Get<Orvane::LeaderboardItem>());
  for (auto _ : state) {
    // The whole answer is read, all hundred players, though the loop below shows only the first
    // ten.
    const LeaderboardServices::Items items = LeaderboardServices::ReadBoard(answer).value();
    for (size_t i = 0; i < rows.size(); ++i)
      rows[i]->SetLeaderboardItemViewModel({.Rank = items[i].rank,
                                            .Username = items[i].name,
                                            .AvatarId = items[i].avatar,
                                            .Level = items[i].customInfo.level,
                                            .CountryCode = items[i].region},
                                           false, false);
  }
}
BENCHMARK(BoardOfAHundredPlayers)->Unit(benchmark::kMicrosecond);

// The same for a season, with the wire's records.
void SeasonOfAHundredPlayers(benchmark::State& state) {
  TestApp app;
  BattleMode::ResultDataTop100 reply;
  // The list is optional in the reply and has to be created before records can be added.
  reply.data.emplace();
  for (int i = 1; i <= 100; ++i)
    reply.data->push_back({.facebook_id = "1234567890" + std::to_string(i),
                           .facebook_name = "Player " + std::to_string(i),
                           .country = i % 2 ? "fr" : "jp",
                           .level = i,
                           .battle_points = 9000 - i});
  // Written from the same type that is read back in the loop, so the field names agree on both
  // sides.
  const std::string answer = WriteJson(reply).Dump();
  APIRankingController::Instance()->ShowForSample(1000);
  std::vector<Ref<RankingBattleUser>> rows;
  for (int i = 0; i < 10; ++i)
    rows.push_back(
        *Instantiate(*LoadResource<Template>("templates/rankings/SeasonRow")).Get<RankingBattleUser>());
  for (auto _ : state) {
    // A fresh reply each time, so that no records of the last reading remain in it.
    BattleMode::ResultDataTop100 read;
    ReadJson(Json::Parse(answer).value, read);
    // Models are made for all hundred records; only the first ten reach a row, so the rest is the
    // cost of reading and converting alone.
    const std::vector<RankingBattleModeModel> models = SeasonBoard::RowsOf(*read.data, false);
    for (size_t i = 0; i < rows.size(); ++i) rows[i]->SetData(models[i]);
  }
}
BENCHMARK(SeasonOfAHundredPlayers)->Unit(benchmark::kMicrosecond);

}  // namespace
