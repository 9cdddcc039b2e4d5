/*
 * Ties the records of seasons and tournaments to the keys of their JSON, so that reading can fill
 * them. The seasons' replies take over the fields of ResultData through base and add their own,
 * which lets one client handle them all. The tournaments' records are described without that base
 * and are read from text by CreateFronJson. The key is the string given here, not the member's
 * name: a member can be renamed freely, but its key has to stay as the service writes it.
 */
#include "rankings/seasons/ranking_records.h"

#include "engine/data/describe.h"

// isUnheard isn't described here, because it tells how the call went: the client sets it, and it
// isn't read from an answer.
DESCRIBE(BattleMode::ResultData) {
  field("result_code", &BattleMode::ResultData::result_code);
  field("detail", &BattleMode::ResultData::detail);
  field("rawdata", &BattleMode::ResultData::rawdata);
}
DESCRIBE(BattleMode::SeasonReward) {
  using Reward = BattleMode::SeasonReward;
  field("rank", &Reward::rank);
  field("rank_frame", &Reward::rank_frame);
  field("avatar", &Reward::avatar);
  field("diamond", &Reward::diamond);
  field("coin", &Reward::coin);
  field("songs", &Reward::songs);
}
DESCRIBE(BattleMode::SeasonRanking) {
  using Season = BattleMode::SeasonRanking;
  field("season", &Season::season);
  field("detail", &Season::detail);
  field("status", &Season::status);
  field("total_players", &Season::total_players);
  field("time_start", &Season::time_start);
  field("time_end", &Season::time_end);
  field("duration", &Season::duration);
  field("season_rewards", &Season::season_rewards);
}
// Two spellings stand side by side, facebook_id and avatarType. Making them uniform would leave
// the members of the changed keys unfilled.
DESCRIBE(BattleMode::UserRankingModel) {
  using User = BattleMode::UserRankingModel;
  field("facebook_id", &User::facebook_id);
  field("facebook_name", &User::facebook_name);
  field("country", &User::country);
  field("level", &User::level);
  field("battle_points", &User::battle_points);
  field("total_battle", &User::total_battle);
  field("total_win", &User::total_win);
  field("avatarType", &User::avatarType);
  field("avatarFrameType", &User::avatarFrameType);
  field("subFrameType", &User::subFrameType);
}
DESCRIBE(BattleMode::ResultDataTop100) {
  base<BattleMode::ResultData>();
  field("data", &BattleMode::ResultDataTop100::data);
}
DESCRIBE(BattleMode::ResultDataSession) {
  base<BattleMode::ResultData>();
  field("data", &BattleMode::ResultDataSession::data);
  // This key stands beside data, not inside the season, which has time_start and time_end of its
  // own.
  field("time_left", &BattleMode::ResultDataSession::time_left);
}
DESCRIBE(BattleMode::ResultDataUserSeason) {
  using Result = BattleMode::ResultDataUserSeason;
  base<BattleMode::ResultData>();
  field("final_rank", &Result::final_rank);
  field("season", &Result::season);
  field("current_season", &Result::current_season);
  field("data", &Result::data);
}
DESCRIBE(BattleMode::ResultDataIndexMe) {
  base<BattleMode::ResultData>();
  field("rank_me", &BattleMode::ResultDataIndexMe::rank_me);
  field("battle_points", &BattleMode::ResultDataIndexMe::battle_points);
}
DESCRIBE(BattleMode::ResultDataScore) {
  base<BattleMode::ResultData>();
  field("season", &BattleMode::ResultDataScore::season);
}
DESCRIBE(BattleMode::ResultAllAvatarId) {
  base<BattleMode::ResultData>();
  field("data", &BattleMode::ResultAllAvatarId::data);
}

// ---- Tournaments

DESCRIBE(APITournamentResponse::TournamentPlayerRank) {
  using Player = APITournamentResponse::TournamentPlayerRank;
  field("appsflyer_id", &Player::appsflyer_id);
  field("facebook_id", &Player::facebook_id);
  field("name", &Player::name);
  field("score", &Player::score);
}
DESCRIBE(APITournamentResponse::TournamentPersonalReward) {
  using Reward = APITournamentResponse::TournamentPersonalReward;
  field("milestone", &Reward::milestone);
  field("totalStar", &Reward::totalStar);
  field("reward", &Reward::reward);
}
DESCRIBE(APITournamentResponse::TournamentReward) {
  field("rank", &APITournamentResponse::TournamentReward::rank);
  field("reward", &APITournamentResponse::TournamentReward::reward);
}
DESCRIBE(APITournamentResponse::TournamentResponseData) {
  using Data = APITournamentResponse::TournamentResponseData;
  field("tournament_id", &Data::tournament_id);
  field("type", &Data::type);
  field("is_claimed", &Data::is_claimed);
  field("season_name", &Data::season_name);
  field("start_time", &Data::start_time);
  field("end_time", &Data::end_time);
  field("status", &Data::status);
  field("players", &Data::players);
  field("personal_reward", &Data::personal_reward);
  field("tour_reward", &Data::tour_reward);
  field("next_tournament_id", &Data::next_tournament_id);
  field("next_tournament_date", &Data::next_tournament_date);
}
// Shares its one key with TournamentResponseData, so a change of that key on the wire has to be
// made in both.
DESCRIBE(APITournamentResponse::TourNotFoundData) {
  field("next_tournament_date", &APITournamentResponse::TourNotFoundData::next_tournament_date);
}

namespace APITournamentResponse {

// Fills a local record and hands it out only if reading succeeds; otherwise the caller gets
// nullopt and never a half-filled record. The keys come from the description of T, so T needs one.
template <class T>
std::optional<T> BaseJSON<T>::CreateFronJson(std::string_view text) {
  T record;
  return ReadJsonText(text, record) ? std::optional(std::move(record)) : std::nullopt;
}
// The body of CreateFronJson stands in this source file, so other files can link only to the types
// instantiated here. A further record needs its own line, or its callers won't link.
template struct BaseJSON<TournamentResponseData>;
template struct BaseJSON<TourNotFoundData>;

}  // namespace APITournamentResponse
