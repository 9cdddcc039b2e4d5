/*
 * Turns the reward bands of a season into text: a list of lines for one band, used by the
 * promotions as well, and titled blocks for the rules.
 */
#include "rankings/seasons/season_rules.h"

#include "rankings/seasons/ranking_requests.h"
#include "ui/text/fill_text.h"

std::string RewardLines(const BattleMode::SeasonReward& band, int days) {
  std::string lines;
  const auto add = [&lines](const std::string& text) { lines += (lines.empty() ? "- " : "\n- ") + text; };
  // Whole weeks only: 28 days give 4, and so do 30.
  if (!band.rank_frame.empty()) add(FillText("914", {std::to_string(days / 7)}));
  for (const auto& [rarity, count] : CountByRarity(band.avatar))
    add(FillText("915", {RarityName(rarity), std::to_string(count)}));
  if (band.diamond > 0) add(FillText("917", {std::to_string(band.diamond)}));
  if (band.coin > 0) add(FillText("925", {std::to_string(band.coin)}));
  return lines;
}

std::vector<PattenReward> RuleRewards(const std::vector<BattleMode::SeasonReward>& bands, int days) {
  constexpr size_t kFewest = 4;
  constexpr int kTop = 10;
  std::vector<PattenReward> blocks;
  if (bands.size() < kFewest) return blocks;
  for (size_t i = 0; i < bands.size(); ++i) {
    const BattleMode::SeasonReward& band = bands[i];
    // Bands above the tenth place get no block. Ranks 1, 2, 3, 10, 50, 100 leave "1-10", "11-50"
    // and a last block titled with 50, the place it follows.
    if (band.rank < kTop) continue;
    const int first = i == 0 || band.rank == kTop ? 1 : bands[i - 1].rank + 1;
    const bool isRest = i + 1 == bands.size() && band.rank != kTop;
    PattenReward block{
        .id = isRest ? FillText("918", {std::to_string(first - 1)})
                     : FillText("926", {}) + " " + std::to_string(first) + "-" + std::to_string(band.rank),
        .content = RewardLines(band, days)};
    // Two bands ending at the same place can give the same title; the first one stays.
    if (std::ranges::none_of(blocks, [&](const PattenReward& one) { return one.id == block.id; }))
      blocks.push_back(std::move(block));
  }
  return blocks;
}
