/*
 * Builds the addresses of the ranking and tournament services from the configured base, read anew
 * at each call, and turns avatar ids into rarities to be counted or named.
 */
#include "rankings/seasons/ranking_requests.h"

#include <algorithm>

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "rankings/seasons/api_ranking_controller.h"

namespace {
std::string Below(std::string base, std::string_view path) {
  // "host/v1" and "top" become "host/v1/top"; an empty base gets no slash, so the path stays as it
  // came.
  if (!base.empty() && !base.ends_with('/')) base += '/';
  return base.append(path);
}
}  // namespace

std::string RankingAddress(std::string_view path) {
  return Below(ConfigManager::Instance()->configsFrb->newRankingUrl, path);
}
std::string TournamentAddress(std::string_view path) {
  return Below(ConfigManager::Instance()->configsFrb->tournamentUrl, path);
}

std::vector<std::pair<std::string, int>> CountByRarity(const std::vector<std::string>& avatars) {
  std::vector<std::pair<std::string, int>> counts;
  for (const std::string& id : avatars) {
    const std::string rarity = APIRankingController::GetStorageAvatar(id);
    const auto known = std::ranges::find(counts, rarity, &std::pair<std::string, int>::first);
    // The search runs over what was counted so far, which keeps the order of first appearance:
    // Rare, Epic, Rare gives Rare 2, Epic 1.
    known == counts.end() ? void(counts.emplace_back(rarity, 1)) : void(++known->second);
  }
  return counts;
}

std::string RarityName(const std::string& rarity) {
  return Localization::Get("Rarity" + rarity, rarity, false, false);
}
