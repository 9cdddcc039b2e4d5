#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct RankingMatchHistory {
  int season = 0;
  int rank = 0;          // the latest known one
  bool claimed = false;  // its reward
};

// The latest battle that counted.
struct BattleRankingTrace {
  bool isPlayed = false;
  int64_t lastTimePlayed = 0;  // local time, in ticks
};

// How the player stands in the battle's seasons. Its members' names are keys of the profile.
struct LocalRankBMData {
  static constexpr size_t LIMIT_HISTORY_BATTLE_RANKING = 10;

  int curRank = 0;  // 0: none in this season yet
  int curSeason = 0, curPoints = 0;
  int total_battle = 0, total_win = 0;  // never counted
  std::string curAvatarType;
  std::string curAvatarFrameType;  // "frame" or "frame,medal"
  std::vector<std::string> allAvatar;
  std::vector<RankingMatchHistory> history;  // by season
  BattleRankingTrace battleRankingTrace;

  void ClaimReward(int season, int rank = -1);  // -1: the rank stays
  void AddBattlePoint(int points) { curPoints += points; }
  void AddAvatar(std::string_view id);
  void UpdateRank(int rank);
  void UpdateSeason(int season);
  void UpdateHistory();
  void SetPlayed() { battleRankingTrace.isPlayed = true; }
  void DropDoubleAvatars();

  static bool CompareSeason(const RankingMatchHistory& a, const RankingMatchHistory& b) {
    return a.season < b.season;
  }
};
