/*
 * Fills a popup with the quests of a day, one row object for each. Enabling it, a claim and a
 * headset report all end in BuildRows, which takes the day from DailyQuestService and passes it to
 * ShowRows. The samples build a day of their own and pass it to the same ShowRows. Rows are kept
 * between calls and refilled, so whatever a row shows has to be set anew each time.
 */
#include "missions/daily/achivement_controller.h"

#include "analytics/analytics_helper.h"
#include "audio/output_delay.h"
#include "base/logging/log_v2.h"
#include "cards/samples.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/time/clock.h"
#include "missions/daily/daily_quest_service.h"
#include "missions/daily/headset_quest.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE(AchivementController) {
  using Popup = AchivementController;
  base<SVView>();
  field("title", &Popup::title).Required();
  field("list", &Popup::list).Required();
  field("row", &Popup::row).Required();
  field("empty", &Popup::empty).Required();
  field("flight", &Popup::flight).Required();
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
  method("ShowSampleDone", &Popup::ShowSampleDone);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
}

using Orvane::Utils::AnalyticsHelper;

void AchivementController::OnEnableFS() {
  SVView::OnEnableFS();
  MessageBus::Hear(MessageBusType::OnClaimQuest, this, &AchivementController::OnClaimed);
  // Comes before BuildRows, so that whatever the report changes in the quests is already in the
  // rows. Without a headset the popup waits for one, and the handle lets OnDisabled end that wait.
  if (DetectHeadset::Detect()) {
    ReportHeadset();
  } else {
    headset_ = StartRoutine(WaitForHeadset());
  }
  BuildRows();
  AnalyticsHelper::Instance().LogNormalAnalytic("dailyquest_popupshow");
}

void AchivementController::OnDisabled() {
  SVView::OnDisabled();
  StopRoutine(headset_);
  if (IsPlaying()) AnalyticsHelper::Instance().LogNormalAnalytic("dailyquest_popupclose");
}

Routine AchivementController::WaitForHeadset() {
  // Waits for a single report; the next wait starts when the popup is enabled again.
  co_await HeadsetReported();
  BuildRows();
}

void AchivementController::BuildRows() {
  DailyQuestModel* const day = DailyQuestService::Instance()->GetDailyQuest();
  // Only logged: ShowRows takes a null or empty day and shows the empty state.
  if (!day || day->quest_data.empty()) LogV2::Log("No data Quest. Check file QuestConfig again. PLZ");
  ShowRows(day);
}

void AchivementController::ShowRows(DailyQuestModel* day) {
  title->SetText(Localization::Get(DailyQuestModel::GetDayGroupByDateTime(Time().LocalNow())));
  const size_t count = day ? day->quest_data.size() : 0;
  // Rows are added but not destroyed. After a day with five quests, one with three leaves rows 3
  // and 4 inactive, ready for later.
  while (rows_.size() < count) {
    rows_.push_back(Instantiate(*row, list->content.Get()).Get<AchivementItem>());
    rows_.back()->OnTrainingQuest = [] { SV_Root::Instance()->Close(); };
    rows_.back()->flight = flight;
  }
  for (size_t i = 0; i < rows_.size(); ++i) {
    rows_[i]->object().SetActive(i < count);
    if (i >= count) continue;
    // Current() points into the same quest_data, so comparing addresses finds exactly one row, or
    // none when it returns null. This has to be set before ResetUI, which chooses the button's
    // look by it.
    rows_[i]->isCurrent = day->Current() == &day->quest_data[i];
    rows_[i]->ResetUI(day->quest_data[i], int(i));
  }
  empty->SetActive(count == 0);
  list->SetPosition({0, 1});
}

// ---- To be looked at

// Monday's, with a song that is sold.
DailyQuestModel AchivementController::SampleDay(size_t song) {
  // The table must be loaded before the day is built, because the day's constructor copies its
  // quests from there. The sample songs replace those in ConfigManager, where the rows look them
  // up. Monday needs at least one quest in the table, and song must be an index within the
  // samples.
  DailyQuestService::LoadTable();
  const auto songs = std::make_shared<ConfigSongData>();
  songs->SetData(shop_samples::Songs());
  ConfigManager::Instance()->SetConfigSongData(songs);
  DailyQuestModel day(0);
  ConfigDailyQuest::Find(day.quest_data.back().id)->customData = songs->records[song]->IdToString();
  return day;
}

void AchivementController::ShowSample() {
  // A local day is enough, as each row copies its quest in ResetUI.
  DailyQuestModel day = SampleDay(0);
  day.quest_data[0].status = DailyQuestStatus::Finished;
  day.quest_data[1].value = 2;
  ShowRows(&day);
}

void AchivementController::ShowSampleLong() {
  DailyQuestModel day = SampleDay(3);
  // Changes the descriptions in the shared table, since rows read their text from there and not
  // from the day.
  for (const auto& quest : *ConfigManager::Instance()->configDailyQuest)
    quest->description =
        "Play as many songs as you like in a single evening, and then {0} more for your neighbours";
  for (QuestElementModel& quest : day.quest_data) quest.status = DailyQuestStatus::Running;
  ShowRows(&day);
}

void AchivementController::ShowSampleDone() {
  DailyQuestModel day = SampleDay(0);
  for (QuestElementModel& quest : day.quest_data) quest.status = DailyQuestStatus::Claimed;
  ShowRows(&day);
}

void AchivementController::ShowSampleEmpty() {
  ShowRows(nullptr);
}
