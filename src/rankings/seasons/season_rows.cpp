/*
 * Fills the rows of a season's board from a RankingBattleModeModel. A player's row keeps a copy of
 * its model, so that a click on the chest can hand the row to the SeasonBoard above it, which can
 * read the place and band through Data(). A row that opens a band needs only the title and content
 * prepared in the model's promotionData.
 */
#include "rankings/seasons/season_rows.h"

#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "rankings/seasons/season_board.h"
#include "ui/text/fill_text.h"

DESCRIBE(RankingBattleUser) {
  using Row = RankingBattleUser;
  field("portrait", &Row::portrait).Required();
  field("playerName", &Row::playerName).Required();
  field("playerRank", &Row::playerRank).Required();
  field("playerLvl", &Row::playerLvl).Required();
  field("playerPoint", &Row::playerPoint).Required();
  field("badge", &Row::badge).Required();
  field("chestImg", &Row::chestImg).Required();
  field("medals", &Row::medals).Required();
  field("chests", &Row::chests).Required();
  field("rim", &Row::rim).Required();
  method("ChestClicked", &Row::ChestClicked);
  method("ShowSampleRow", &Row::ShowSampleRow);
}
DESCRIBE(RankPromotion) {
  field("title", &RankPromotion::title).Required();
  field("content", &RankPromotion::content).Required();
}

void RankingBattleUser::SetData(const RankingBattleModeModel& model) {
  data_ = model;
  portrait->Show({.isMe = model.isMe,
                  .userId = model.id,
                  .avatarType = model.avatar,
                  .frameType = model.frame,
                  .medalType = model.medal,
                  .country = model.country});
  // Battles have no picture for the own seat.
  if (model.isMe && !model.avatar.empty())
    portrait->picture->SetAddress(BattleAvatarAddress(model.avatar, model.id));
  playerName->SetPlainText(model.name.empty() ? Localization::Get("Guest") : model.name);
  const bool hasLevel = !ConfigManager::Instance()->SongSuggestionOption().isRemoveLevel();
  playerLvl->SetText(hasLevel ? FillText("198", "-", std::to_string(model.level)) : "");
  // A place without points counts as unranked, just as no place does: both texts show "--" and the
  // badge is hidden.
  const bool isRanked = model.rank != 0 && model.battlePoints != 0;
  playerPoint->SetText(isRanked ? std::to_string(model.battlePoints) : NO_DATA);
  const bool hasMedal = isRanked && model.rank <= int(medals.size());
  playerRank->SetText(isRanked ? std::to_string(model.rank) : NO_DATA);
  badge->object().SetActive(hasMedal);
  // Places count from 1 and medals from 0: with three medals, place 3 takes medals[2] and place 4
  // gets none.
  if (hasMedal) badge->sprite = medals[size_t(model.rank - 1)];
  const PromotionText& band = model.promotionData;
  // Its place stays, so that all points stand below each other.
  chestImg->object().SetActive(band.rank != -1);
  if (band.rank != -1) {
    // An index past the end is logged and the last chest is shown instead: index 5 with three
    // chests gives chests[2].
    if (band.rewardIdx >= int(chests.size()))
      LogError("reward idx is too large: " + std::to_string(band.rewardIdx));
    chestImg->sprite = chests[std::min(size_t(band.rewardIdx), chests.size() - 1)];
  }
  rim->SetActive(model.isMe);
}

void RankingBattleUser::ChestClicked() {
  // The chest is hidden when the row has no band, and then there is nothing to show.
  if (!chestImg->object().IsActive()) return;
  if (SeasonBoard* const board = object().GetInParents<SeasonBoard>()) board->ShowBand(*this);
}

// Place 12 shows a row with a chest but no medal, given three medals, and without the rim, as isMe
// stays false.
void RankingBattleUser::ShowSampleRow() {
  SetData({.promotionData = {.rank = 1},
           .rank = 12,
           .id = "a",
           .name = "Clara",
           .level = 14,
           .battlePoints = 2450,
           .country = "fr"});
}

void RankPromotion::SetData(const RankingBattleModeModel& model) {
  title->SetText(model.promotionData.title);
  content->SetText(model.promotionData.content);
}
