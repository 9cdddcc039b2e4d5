/*
 * Turns the model of one player into the pictures and texts of a row. OfPlayer makes such a model
 * from the profile, while other callers can fill one themselves. SetLeaderboardItemViewModel then
 * sets the whole row, with helpers that choose the figure, the wording of the rank and the
 * background. It sets parts hidden as well as shown, so a row can be filled again for another
 * player.
 */
#include "rankings/boards/leaderboard_item.h"

#include <cmath>

#include "catalogue/assets/resources_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/resources.h"
#include "playerdata/player_data_service.h"
#include "ui/text/fill_text.h"

DESCRIBE(Orvane::LeaderboardItem) {
  using Row = Orvane::LeaderboardItem;
  field("_imgAvatar", &Row::_imgAvatar).Required();
  field("_imgFlag", &Row::_imgFlag).Required();
  field("_metricSign", &Row::_metricSign).Required();
  field("_txtRank", &Row::_txtRank).Required();
  field("_txtLevel", &Row::_txtLevel).Required();
  field("_txtMetric", &Row::_txtMetric).Required();
  field("_txtUsername", &Row::_txtUsername).Required();
  field("_rankState", &Row::_rankState).Required();
  field("_rankBackgroundVisualState", &Row::_rankBackgroundVisualState).Required();
  field("_avatarFrameLevels", &Row::_avatarFrameLevels).Required();
  field("_rewardChestImage", &Row::_rewardChestImage).Required();
  method("OnRewardChestButtonClick", &Row::OnRewardChestButtonClick);
  method("ShowSampleRow", &Row::ShowSampleRow);
}

namespace Orvane {
namespace {

// The row has room for one figure, the one its board is sorted by. A criterion outside the list
// gives 0.
int FigureOf(const LeaderboardItemViewModel& model) {
  switch (model.LeaderboardSortCriteria) {
    case LeaderboardSortCriteria::StarCount: return model.Star;
    case LeaderboardSortCriteria::CrownCount: return model.Crown;
    case LeaderboardSortCriteria::HighestScore: return model.Score;
    case LeaderboardSortCriteria::UniqueSongCount: return model.UniqueSongPlayed;
    case LeaderboardSortCriteria::Level: return model.Level;
  }
  return 0;
}

}  // namespace

// Rank and share come from the caller, since the profile doesn't hold them. The total score is a
// float and may exceed an int, so it goes through 64 bits and Saturated. The chest and the weekly
// challenge keep their defaults, which means neither.
LeaderboardItemViewModel LeaderboardItemViewModel::OfPlayer(int rank, float rankPercentage) {
  const PlayerDataModel& player = Profile();
  return {.Rank = rank,
          .Username = player.username,
          .AvatarId = player.avatarId,
          .Level = player.levelNew,
          .Star = player.GetTotalStar(),
          .Crown = player.GetTotalCrown(),
          .Score = Saturated(int64_t(player.GetTotalScore())),
          .UniqueSongPlayed = player.GetTotalUniqueSongPlayed(),
          .CountryCode = player.country,
          .IsSelf = true,
          .RankPercentage = rankPercentage,
          .LeaderboardSortCriteria = LeaderboardSortSelectionManager::Instance()->CurrentSortCriteria()};
}

std::string LeaderboardItem::RankText(const LeaderboardItemViewModel& model, bool forceRankPercent) {
  constexpr int kLastNumber = 999;
  const std::string top = Localization::Get("RankTop") + "\n";
  // A rank of 1000 with a share of 0.126 reads 13% below the heading, while 999 is shown as a
  // number. When the share is forced it is used even for a player without a rank; otherwise such a
  // player gets the fixed 99%.
  if (model.Rank > kLastNumber || forceRankPercent)
    return top + std::to_string(std::lround(model.RankPercentage * 100)) + "%";
  return model.Rank <= 0 ? top + "99%" : std::to_string(model.Rank);
}

BackgroundVisualState LeaderboardItem::MapRankToBackgroundVisualState(bool isSelf, bool isWeeklyChallenge,
                                                                      int rank, bool isHighlight) {
  using enum BackgroundVisualState;
  constexpr BackgroundVisualState kMetals[] = {Gold, Silver, Bronze};
  // The player's own row comes before the medals: in first place it still looks Selt, not Gold.
  // `isHighlight` has no effect on the rows of others.
  const BackgroundVisualState look = isSelf                   ? (isHighlight ? SeltHighlight : Selt)
                                     : rank >= 1 && rank <= 3 ? kMetals[rank - 1]
                                                              : Normal;
  // The weekly looks lie six further on, in the same order: Selt is 1 and becomes 7, Gold is 5 and
  // becomes 11. Most of these have no name in the enum, so a look added or moved there shifts the
  // states of the template as well.
  return BackgroundVisualState(int(look) + (isWeeklyChallenge ? int(WeeklyChallengeSeltHighlight) : 0));
}

void LeaderboardItem::SetLeaderboardItemViewModel(const LeaderboardItemViewModel& model,
                                                  bool forceRankPercent, bool isHighlight) {
  const ResourcesManager& pictures = *ResourcesManager::Instance();
  _imgAvatar->sprite = pictures.GetAvatar(model.AvatarId);
  // A country without a picture hides the flag, so that the one from an earlier model doesn't stay
  // on.
  const bool hasFlag = !model.CountryCode.empty() && HasResource("flag-pelko/" + model.CountryCode);
  _imgFlag->object().SetActive(hasFlag);
  if (hasFlag) _imgFlag->sprite = pictures.GetCountryFlag(model.CountryCode);
  _txtUsername->SetPlainText(model.Username);
  _txtLevel->SetText(FillText("198", "-", std::to_string(model.Level)));
  _avatarFrameLevels->LoadSprite(model.Level);
  _metricSign->sprite = LoadResource<Sprite>(FactsOf(model.LeaderboardSortCriteria).sign);
  _txtMetric->SetText(std::to_string(FigureOf(model)));

  _txtRank->SetText(RankText(model, forceRankPercent));
  // Places 1 to 3 give entries 0 to 2, and all others, also those without a rank, give entry 3.
  // The loop switches the rest off, so at most one shows.
  const int medal = model.Rank >= 1 && model.Rank <= 3 ? model.Rank - 1 : 3;
  for (int i = 0; i < int(_rankState.size()); ++i) _rankState[size_t(i)]->SetActive(i == medal);
  _rankBackgroundVisualState->SetState(
      int(MapRankToBackgroundVisualState(model.IsSelf, model.IsWeeklyChallenge, model.Rank, isHighlight)));

  const RewardChestData& chest = model.RewardChestData;
  _rewardChestImage->object().SetActive(bool(chest.Sprite));
  _rewardChestImage->sprite = chest.Sprite;
  // With no chest picture the message becomes NONE even if the data holds one, and a click then
  // does nothing.
  _rewardChestOnClickMessage = chest.Sprite ? chest.OnClickMessage : MessageBusType::NONE;
}

void LeaderboardItem::OnRewardChestButtonClick() {
  if (_rewardChestOnClickMessage != MessageBusType::NONE)
    MessageBus::Announce(Message(MessageBusType::ShowWeeklyChallengeInfo));
}

void LeaderboardItem::ShowSampleRow() {
  // Second place for somebody else shows the silver look and the second medal, with no need of a
  // profile or a server.
  SetLeaderboardItemViewModel(
      {.Rank = 2, .Username = "Clara", .AvatarId = "avatar_2", .Level = 12, .Star = 84, .CountryCode = "fr"},
      false, false);
}

}  // namespace Orvane
