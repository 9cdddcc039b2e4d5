/*
 * Fills the tournament, the player's profile and the stored times with made-up values, so that the
 * popups can be shown without asking for a tournament. It writes over what tournament(), Profile()
 * and preferences() held before.
 */
#include "rankings/tournaments/tournament_samples.h"

#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "playerdata/player_data_service.h"
#include "rankings/tournaments/tournament.h"

void ShowTournamentForSample(int place, const std::string& name, int score) {
  constexpr int kPlayers = 20, kStars = 34;
  // Began 30 hours ago, with 2 days, 5 hours, 3 minutes and 9 seconds left.
  constexpr double kBegan = -30 * 3600, kLeft = 2 * 86400 + 5 * 3600 + 189;  // seconds
  using enum QuestRewardType;
  Tournament& its = tournament();
  its = {};
  its.needCheckTournament = false;
  PlayerDataModel& player = Profile();
  player.appsflyer_id = "me";
  player.tournamentUsername = name;
  player.crownsTournament = kStars;
  player.claimedPersonalReward = 1;
  // The score is that of the first place, and each place below has a 25th less. From 48200 the
  // step is 1928, so place 7 has 36632. A place outside 1 to 20 leaves the player out of the
  // ranks.
  for (int i = 0; i < kPlayers; ++i)
    its.ranks.push_back({.appsflyer_id = i + 1 == place ? "me" : "other",
                         .facebook_id = "",
                         .name = name,
                         .score = score - score / 25 * i});
  its.personalRewards = {
      {1, 10, {{SHIELD, 1}}}, {2, 30, {{CHECKPOINT, 2}}}, {3, 60, {{SONGS, 1}, {SHIELD, 3}}}};
  its.rewards = {{1, {{SONGS, 3}, {INF_SHIELD, 3}, {SHIELD, 10}}},
                 {2, {{SONGS, 2}, {SHIELD, 8}}},
                 {3, {{SONGS, 1}, {SHIELD, 6}}},
                 {10, {{SONGS, 1}, {SHIELD, 3}}},
                 {20, {{SHIELD, 2}}}};
  its.tournamentStatus = Tournament::kRunning;
  its.tournamentRank = place;
  const auto set = [](const char* key, double fromNow) {
    const UtcTime time = Time().UtcNow().AddSeconds(fromNow);
    preferences().SetText(key, ToText(WrittenDate{time.ticks, WrittenDate::Zone::Utc, 0}));
  };
  set(Tournament::TOUR_START_TIME, kBegan);
  set(Tournament::TOUR_END_TIME, kLeft);
  preferences().SetText(Tournament::TOUR_NAME, "Winter_Serenade");
}
