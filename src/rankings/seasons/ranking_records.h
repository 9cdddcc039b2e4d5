#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "playerdata/quest_reward.h"

// What the services of seasons and tournaments answer. The members' names are those of the wire.
namespace BattleMode {

// Theirs are 1 and up, 0, and the lower ones to kNoTournament; the game itself says kDataError.
struct ResultData {
  static constexpr int kDone = 1, kRewardWaits = 2, kAlreadyTaken = 3, kNotPosted = 4;
  static constexpr int kUserNotFound = -2, kDataError = -3, kCannotConnect = -4, kNoTournament = -5;
  static constexpr int kErrorInCallback = -101, kNetworkError = -102;

  int result_code = kDataError;
  std::string detail, rawdata;
  bool isUnheard = false;  // the question came to nobody who could act on it: it can be sent again
};

// What the places of a band win.
struct SeasonReward {
  int rank = 0;            // the band's last
  std::string rank_frame;  // of a frame, and after a comma that of a medal
  std::vector<std::string> avatar;
  int diamond = 0, coin = 0;
  std::vector<int> songs;
};

struct SeasonRanking {
  int season = 0;
  std::string detail, status;
  int total_players = 0;
  uint64_t time_start = 0, time_end = 0;
  int duration = 0;  // days
  std::vector<SeasonReward> season_rewards;
};

struct UserRankingModel {
  std::string facebook_id, facebook_name, country;
  int level = 0, battle_points = 0, total_battle = 0, total_win = 0;
  std::string avatarType, avatarFrameType, subFrameType;
};

struct ResultDataTop100 : ResultData {
  std::optional<std::vector<UserRankingModel>> data;
};
struct ResultDataSession : ResultData {
  std::optional<SeasonRanking> data;
  int64_t time_left = 0;  // milliseconds
};
struct ResultDataUserSeason : ResultData {
  int final_rank = 0, season = 0, current_season = 0;
  std::optional<SeasonReward> data;
};
struct ResultDataIndexMe : ResultData {
  int rank_me = 0, battle_points = 0;
};
struct ResultDataScore : ResultData {
  int season = 0;
};
struct ResultAllAvatarId : ResultData {
  std::vector<std::string> data;
};

}  // namespace BattleMode

// What a tournament's answer carries as a text of its own.
namespace APITournamentResponse {

struct TournamentPlayerRank {
  std::string appsflyer_id, facebook_id, name;
  int score = 0;
};
struct TournamentPersonalReward {
  int milestone = 0, totalStar = 0;
  std::vector<QuestReward> reward;
};
struct TournamentReward {
  int rank = 0;
  std::vector<QuestReward> reward;
};
struct TournamentResponseData {
  std::string tournament_id;
  int type = 0;
  bool is_claimed = false;
  std::string season_name, start_time, end_time;
  int status = -1;
  std::vector<TournamentPlayerRank> players;
  std::vector<TournamentPersonalReward> personal_reward;
  std::vector<TournamentReward> tour_reward;
  std::string next_tournament_id, next_tournament_date;
};
struct TourNotFoundData {
  std::string next_tournament_date;
};

// None for what is no such record.
template <class T>
struct BaseJSON {
  static std::optional<T> CreateFronJson(std::string_view text);
};

}  // namespace APITournamentResponse
