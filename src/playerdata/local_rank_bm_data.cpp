/*
 * Describes the battle's season data for storing and joining, and keeps the list of past seasons
 * in order. UpdateRank and UpdateSeason set the current figures and then pass through
 * UpdateHistory, which writes the current rank into the list and cuts it to its limit. ClaimReward
 * works on the list directly and may add a season that isn't there yet.
 */
#include "playerdata/local_rank_bm_data.h"

#include "engine/data/describe.h"
#include "playerdata/merge/join_kind.h"

DESCRIBE(RankingMatchHistory) {
  // Joining finds the entries of a list of records again by their first field, so season has to
  // stay first.
  Joined(field("season", &RankingMatchHistory::season), JoinKind::Own);
  Joined(field("rank", &RankingMatchHistory::rank), JoinKind::Own);
  Joined(field("claimed", &RankingMatchHistory::claimed), JoinKind::Owned);
}
DESCRIBE(BattleRankingTrace) {
  field("isPlayed", &BattleRankingTrace::isPlayed);
  field("lastTimePlayed", &BattleRankingTrace::lastTimePlayed);
}
DESCRIBE(LocalRankBMData) {
  // Of the Season members the first that differs decides for them all, so curSeason has to come
  // before the points and the rank: season 4 with 0 points beats season 3 with 900.
  Joined(field("curSeason", &LocalRankBMData::curSeason), JoinKind::Season);
  Joined(field("curPoints", &LocalRankBMData::curPoints), JoinKind::Season);
  Joined(field("curRank", &LocalRankBMData::curRank), JoinKind::Season);
  Joined(field("total_battle", &LocalRankBMData::total_battle), JoinKind::Amount);
  Joined(field("total_win", &LocalRankBMData::total_win), JoinKind::Amount);
  Joined(field("curAvatarType", &LocalRankBMData::curAvatarType), JoinKind::Own);
  Joined(field("curAvatarFrameType", &LocalRankBMData::curAvatarFrameType), JoinKind::Own);
  Joined(field("allAvatar", &LocalRankBMData::allAvatar), JoinKind::Owned);
  Joined(field("history", &LocalRankBMData::history), JoinKind::Parts);
  Joined(field("battleRankingTrace", &LocalRankBMData::battleRankingTrace), JoinKind::Season);
}

void LocalRankBMData::ClaimReward(int season, int rank) {
  // Searched from the newest season back. A season not found is added as claimed, with rank 0 if
  // none was given.
  const auto found =
      std::find_if(history.rbegin(), history.rend(), [=](const auto& one) { return one.season == season; });
  if (found != history.rend()) {
    if (rank != -1) found->rank = rank;
    found->claimed = true;
    return;
  }
  history.insert(history.begin(), {season, rank == -1 ? 0 : rank, true});
  std::stable_sort(history.begin(), history.end(), CompareSeason);
}

void LocalRankBMData::AddAvatar(std::string_view id) {
  if (!id.empty() && std::ranges::find(allAvatar, id) == allAvatar.end()) allAvatar.emplace_back(id);
}

void LocalRankBMData::UpdateRank(int rank) {
  curRank = rank;
  UpdateHistory();
}

void LocalRankBMData::UpdateSeason(int season) {
  // A new season starts without a rank, so UpdateHistory adds nothing for it until UpdateRank
  // brings one.
  if (season > curSeason) curRank = 0;
  curSeason = season;
  UpdateHistory();
}

void LocalRankBMData::UpdateHistory() {
  if (curRank == 0) return;
  if (!history.empty() && history.back().season == curSeason) {
    history.back().rank = curRank;
  } else {
    history.push_back({curSeason, curRank});
    std::stable_sort(history.begin(), history.end(), CompareSeason);
  }
  // The list is sorted by now, so what is cut from the front are the oldest seasons.
  if (history.size() > LIMIT_HISTORY_BATTLE_RANKING) {
    history.erase(history.begin(), history.end() - ptrdiff_t(LIMIT_HISTORY_BATTLE_RANKING));
  }
}

void LocalRankBMData::DropDoubleAvatars() {
  std::vector<std::string> once;
  for (std::string& id : allAvatar) {
    if (std::ranges::find(once, id) == once.end()) once.push_back(std::move(id));
  }
  allAvatar = std::move(once);
}
