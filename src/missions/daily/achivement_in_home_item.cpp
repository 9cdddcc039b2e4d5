/*
 * Shows the player's current quest as a single row on the home screen, with its rewards, its
 * progress and a badge for finished quests. ResetQuest asks DailyQuestService for the quest and
 * Show draws it; being enabled, a claim, a change of language and a headset report all lead there.
 * Once nothing is left to claim, the row asks its list to refresh instead of drawing itself.
 */
#include "missions/daily/achivement_in_home_item.h"

#include "base/logging/log_v2.h"
#include "config/config_manager.h"
#include "missions/daily/daily_quest_service.h"
#include "missions/daily/headset_quest.h"
#include "navigation/scene_manager.h"

DESCRIBE(AchivementInHomeItem) {
  using Item = AchivementInHomeItem;
  field("lbTitle", &Item::lbTitle).Required();
  field("lbEXP", &Item::lbEXP).Required();
  field("lbRuby", &Item::lbRuby).Required();
  field("lbProgress", &Item::lbProgress).Required();
  field("fillImg", &Item::fillImg).Required();
  field("notifi", &Item::notifi).Required();
  field("numNotifiCanClaim", &Item::numNotifiCanClaim).Required();
  field("parentTable", &Item::parentTable);
  method("ShowPopUpQuest", &Item::ShowPopUpQuest);
  method("OnLocalize", &Item::OnLocalize);
  method("ShowSample", &Item::ShowSample);
}

// A day without quests counts as all claimed, so it gives false just as a missing day does.
bool AchivementInHomeItem::IsThere() {
  const DailyQuestModel* const day = DailyQuestService::Instance()->GetDailyQuest();
  return day && !day->IsClaimedAllQuest();
}

void AchivementInHomeItem::OnEnabled() {
  MessageBus::Hear(MessageBusType::OnClaimQuest, this, &AchivementInHomeItem::OnClaimed);
  // Until the service is set up there is nothing to draw, and the row stays as it is.
  if (DailyQuestService::Instance()->isInit) ResetQuest();
}

void AchivementInHomeItem::OnClaimed(Message&) {
  // While quests are left, or without a list around it, the row refills itself. Otherwise the list
  // has to refresh, as the row has nothing more to show. parentTable isn't a required field, hence
  // the check.
  IsThere() || !parentTable ? ResetQuest() : parentTable->RefreshShown();
}

void AchivementInHomeItem::ResetQuest() {
  DailyQuestService& service = *DailyQuestService::Instance();
  const QuestElementModel* const current = service.GetCurrentQuest();
  if (!current)
    return LogV2::LogError("QuestElementModel in HomeScreen is null. Check code or config file. PLZ");
  Show(*current, service.dailyQuest->CountFinished());
}

void AchivementInHomeItem::Show(const QuestElementModel& shown, int waiting) {
  // An id that the table doesn't know leaves the row and its earlier quest untouched.
  const auto row = ConfigDailyQuest::Find(shown.id);
  if (!row) return LogV2::LogError("ConfigDailyQuestItem is null with ID: " + std::to_string(shown.id));
  qModel = shown;
  quest = row;
  // An earlier wait is ended first, so that repeated calls don't leave several running. A new one
  // starts only for a headphone quest that still runs.
  StopRoutine(headset_);
  if (quest->GetQuestType() == DAILYQUEST_PARAM::HEADPHONE && shown.status == DailyQuestStatus::Running)
    headset_ = StartRoutine(WaitForHeadset());
  lbTitle->SetPlainText(quest->Text());
  lbEXP->SetText("+" + std::to_string(quest->expReward));
  lbRuby->SetText("+" + std::to_string(quest->rubyReward));
  const QuestProgress progress = QuestProgress::Of(qModel, *quest);
  lbProgress->SetText(progress.Text());
  fillImg->SetSilently(progress.Share());
  // With nothing to collect the badge is hidden, and the "0" written below isn't seen.
  notifi->SetActive(waiting > 0);
  numNotifiCanClaim->SetText(std::to_string(waiting));
}

Routine AchivementInHomeItem::WaitForHeadset() {
  co_await HeadsetReported();
  ResetQuest();
}

void AchivementInHomeItem::ShowPopUpQuest() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::DailyAchivement);
}

void AchivementInHomeItem::ShowSample() {
  DailyQuestService::LoadTable();
  // Index 0 is Monday. The second quest gets a value of 2, and the badge is told that one quest
  // waits.
  DailyQuestModel day(0);
  day.quest_data[1].value = 2;
  Show(day.quest_data[1], 1);
}
