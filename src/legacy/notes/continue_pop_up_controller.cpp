/*
 * Offers a lost game another go and gives one yes or no to whoever opened it. OnSet takes the
 * Offer, clears the state of the last showing and starts the countdown. Time running out, the back
 * key and closing lead to FinishGame; diamonds or a finished video lead to Close with a yes. Close
 * sets endGame or continueTap, and the other ways out test both, so a late tap or message changes
 * nothing. The video's reward arrives over the message bus, not through the answer given to
 * AdHelper.
 */
#include "legacy/notes/continue_pop_up_controller.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "audio/output_delay.h"
#include "cards/open_shop_data.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "missions/daily/daily_quest_service.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

using Orvane::Cantrels::ContinuePopUpControllerSyncOp3;

DESCRIBE(ContinuePopUpControllerSyncOp3) {
  using Popup = ContinuePopUpControllerSyncOp3;
  base<SVView>();
  field("countdown", &Popup::countdown).Required();
  field("option1", &Popup::option1).Required();
  field("objPup1", &Popup::objPup1).Required();
  field("objPup2", &Popup::objPup2).Required();
  field("starView", &Popup::starView).Required();
  field("crownView", &Popup::crownView).Required();
  field("lbSupportiveMessage", &Popup::lbSupportiveMessage).Required();
  field("lbPriceToContinue", &Popup::lbPriceToContinue).Required();
  method("ContinueGame", &Popup::ContinueGame);
  method("ShowVideoReward", &Popup::ShowVideoReward);
  method("FinishGame", &Popup::FinishGame);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleNearBest", &Popup::ShowSampleNearBest);
  method("ShowSampleBest", &Popup::ShowSampleBest);
  method("ShowSampleLate", &Popup::ShowSampleLate);
  method("ShowSampleReminder", &Popup::ShowSampleReminder);
}

namespace Orvane::Cantrels {
namespace {

// Turns on the question before letting go, the events sent through Log and the impression event.
bool IsImproved() {
  return ConfigManager::Instance()->configsFrb->improveContinue;
}

// The two texts are localization keys, so Around("43", 20, "44") puts 20 between the translations
// of 43 and 44.
std::string Around(const char* before, int number, const char* after) {
  return Localization::Get(before) + " " + std::to_string(number) + " " + Localization::Get(after);
}

}  // namespace

void ContinuePopUpControllerSyncOp3::OnEnabled() {
  SVView::OnEnabled();
  MessageBus::Hear(MessageBusType::RewardForContinueGame, this,
                   &ContinuePopUpControllerSyncOp3::ShowVideoRewardSuccess);
}

void ContinuePopUpControllerSyncOp3::OnSet(const Any& data) {
  constexpr float kSeconds = 8;
  // Data that holds no Offer gives an empty one: price 0 and no callback to answer.
  offer_ = data.Or(Offer());
  // The flags survive from an earlier showing; left set, they would make every way out return at
  // once.
  endGame = continueTap = false;
  turnClick = 0;
  objPup1->SetActive(true);
  objPup2->SetActive(false);
  // Shown for numContinue 0 and 1, hidden from 2 on.
  option1->SetActive(offer_.numContinue < 2);
  lbPriceToContinue->SetText("x " + std::to_string(offer_.price));
  ShowMessage();
  countdown->DoCountdown(kSeconds, 1, [this] { FinishGame(); });
  if (DetectHeadset::Detect())
    DailyQuestService::Instance()->ReportDailyQuest({{DAILYQUEST_PARAM::HEADPHONE, 1}}, false);
  if (IsImproved())
    Utils::AnalyticsHelper::Instance().LogEventSongReviveImpression(
        GlobalService::Instance()->CurrentSongPlay(), "normal", "single");
}

// What is nearer: the player's best, or the next star.
void ContinuePopUpControllerSyncOp3::ShowMessage() {
  // Both rows start hidden, because the early returns below show neither and an earlier showing
  // may have left one on.
  starView->SetVisible(false, 0);
  crownView->SetVisible(false, 0);
  // With best 200 and 30 notes to the star, a score of 180 misses 20 and names the best; a score
  // of 150 misses 50 and names the star. A score equal to the best or above it takes the first
  // branch.
  const int missing = offer_.best - offer_.score;
  if (missing < 1) return lbSupportiveMessage->SetText(Around("45", offer_.score, "46"));
  if (missing < offer_.notesToStar) return lbSupportiveMessage->SetText(Around("43", missing, "44"));
  if (offer_.stars > 5) return lbSupportiveMessage->SetText("");
  lbSupportiveMessage->SetText(Around("47", offer_.notesToStar, "48"));
  // With 1 star the star row shows 2 marks; with 3 stars the crown row shows 1, and with 4 it
  // shows 2. The row shows the mark to be reached, not those already held.
  const bool isStar = offer_.stars < 3;
  RecordView& marks = isStar ? *starView : *crownView;
  marks.SetVisible(true, 0);
  marks.ShowNumRecord(isStar ? offer_.stars + 1 : offer_.stars - 2, true);
}

// ---- Letting it go

void ContinuePopUpControllerSyncOp3::OnKeyBack() {
  if (::Cantrels::SceneManager::Instance()->IsWaiting()) return;
  // The first back key asks again if the improved form is on; the second one, or the first in the
  // plain form, ends the game.
  if (!IsImproved() || turnClick != 0) return FinishGame();
  // It isn't started again here, so the question waits for a choice without a time limit.
  countdown->StopCountdown();
  ++turnClick;
  objPup1->SetActive(false);
  objPup2->SetActive(true);
  Log("Continue_Remind");
}

void ContinuePopUpControllerSyncOp3::FinishGame() {
  // Also reached by the countdown and by OnClose, so it may be called after an answer was given.
  if (endGame || continueTap) return;
  Log("Continue_Close");
  Close(false);
}

void ContinuePopUpControllerSyncOp3::Close(bool isContinue) {
  (isContinue ? continueTap : endGame) = true;
  countdown->StopCountdown();
  // Called on the base by name: the override in this class would lead back to FinishGame.
  SVView::OnClose();
  // The callback is taken out before it runs, so it can't be answered twice, and a new offer it
  // may set isn't wiped afterwards.
  if (const auto answer = std::exchange(offer_.callback, nullptr)) answer(isContinue);
}

// ---- Going on

void ContinuePopUpControllerSyncOp3::ContinueGame() {
  if (endGame || continueTap) return;
  countdown->StopCountdown();
  PlayerDataService& player = *PlayerDataService::Instance();
  // With a price of 10, 9 rubies open the shop and 10 are enough. Nothing is paid or answered on
  // the way to the shop, so the offer stays undecided.
  if (player.GetRuby() < offer_.price) return OpenShopForMore(ShopItemType::Diamond);
  player.AddRuby(-offer_.price);
  Utils::AnalyticsHelper::Instance().LogNormalAnalytic("Continue Game");
  LogActionService::Instance()->logRubySpent(offer_.price, RubySpendType::To_Continue_Game);
  Log("Continue_UseDiamond");
  Close(true);
}

void ContinuePopUpControllerSyncOp3::ShowVideoReward() {
  if (endGame || continueTap) return;
  // Otherwise the time could run out during the video and end the game.
  countdown->StopCountdown();
  AdHelper::Instance()->Ask({.type = TypeReward::ContinueGame,
                             .placementId = "reborn",
                             .answer = {this, &ContinuePopUpControllerSyncOp3::OnVideo}});
}

void ContinuePopUpControllerSyncOp3::ShowVideoRewardSuccess(Message&) {
  if (endGame || continueTap) return;
  Utils::AnalyticsHelper::Instance().LogNormalAnalytic("Continue By RewardVideo");
  Log("Continue_UseRewardAds");
  Close(true);
}

void ContinuePopUpControllerSyncOp3::Log(const char* event) const {
  // Quiet in the plain form; the events for a paid or video continue that bypass this method are
  // sent in both.
  if (IsImproved()) Utils::AnalyticsHelper::Instance().LogNormalAnalytic(event);
}

void ContinuePopUpControllerSyncOp3::ShowSampleReminder() {
  // Opens a fresh offer with turnClick at 0, so the key that follows counts as the first one.
  ShowSample();
  OnKeyBack();
}

}  // namespace Orvane::Cantrels
