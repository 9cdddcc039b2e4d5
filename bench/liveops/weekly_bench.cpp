// The board of the weekly challenge, with as many opponents as a table from afar may have.

#include <benchmark/benchmark.h>

#include "../benched_game.h"
#include "base/time/time_manager.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "kit/review/made_list.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "playerdata/player_data_service.h"

namespace {

// Times the two things the board asks for, the player's rank and the rows, on a season put
// straight into the profile. The season has to be there before Init is called.
void RankAndRowsOfTheWeek(benchmark::State& state) {
  using Orvane::WeeklyChallengeController;
  engine::TestApp app;
  auto table = std::make_shared<ConfigSongData>();
  table->ManualParseFromString(songs::MadeSongList(10));
  ConfigManager::Instance()->SetConfigSongData(table);
  Orvane::WeeklyChallengeInfo season;
  // The challenge has one song, the first of the made table. The player's score below must go to
  // the same id.
  season.CurrentChallengeConfig = {
      "made", 42, "2026-01-12T00:00:00", "2026-01-19T00:00:00", {table->records[0]->id}};
  // The scores fall by 100 from 20000 to 8100, so the player's 9000 lands inside the board and not
  // at an end.
  for (int i = 0; i < 120; ++i)
    season.WeeklyChallengeLeaderBoardItems.push_back(
        {"A player's name", "fr", i, 20000 - 100 * i, "avatar_7"});
  Profile().weeklyChallenge = Orvane::WeeklyChallenges{.season = season};
  WeeklyChallengeController& week = *WeeklyChallengeController::Instance();
  week.Init();
  app.run(0.2);
  week.UpdateSongDataScore(table->records[0]->id, 0, 3, 9000, false, "");
  for (auto _ : state) {
    benchmark::DoNotOptimize(week.GetPlayerRank());
    benchmark::DoNotOptimize(week.GetLeaderboardItemViewModels(true));
  }
  // Opponents 0 to 109 score more than 9000 and opponent 110 has exactly that, so the expected 111
  // also depends on how a tie is ranked. Change the scores and this number together.
  if (week.GetPlayerRank().first != 111) state.SkipWithError("there is no board");
}
BENCHMARK(RankAndRowsOfTheWeek)->Unit(benchmark::kMicrosecond);

}  // namespace
