/*
 * Keeps one day of quests, moves its progress on from booked runs and other reports, and records
 * claims in the profile. Readers go through GetDailyQuest, which loads the day on first use,
 * replaces it when it is out of date, matches it with the profile's claims and saves if a new day
 * was made. A booked run becomes a list of reports, from which ReportDailyQuest picks the one the
 * current quest counts. Begin must have led to Init first: until then there is no day, and reports
 * change no quest.
 */
#include "missions/daily/daily_quest_service.h"

#include "base/files/file_utilities.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_file.h"
#include "playerdata/who_plays.h"
#include "session/global_service.h"
#include "session/run_result.h"

DESCRIBE(AB_DailyQuestOption) {
  field("quest_url", &AB_DailyQuestOption::quest_url);
  field("dailyquest_session", &AB_DailyQuestOption::dailyquest_session);
  field("dailyquest_timeeachsession", &AB_DailyQuestOption::dailyquest_timeeachsession);
}

namespace {

int DaysPlayed() {
  return Profile().questDaysPlayed;
}
void CountDayPlayed() {
  ++Profile().questDaysPlayed;
}

// Older versions kept both beside the profile.
void TakeOldDay() {
  constexpr const char *kFile = "QuestService", *kDaysPlayed = "quest_day_count";
  if (const auto stored = FileUtilities::LoadFile(kFile)) {
    Json::Parsed old = Json::Parse(FileUtilities::DecodeData(*stored));
    // A file that can't be parsed leaves the profile's quest null, and Load then makes a new day.
    if (old) Profile().dailyQuest = std::move(old.value);
  } else if (!preferences().Has(kDaysPlayed)) {
    return;
  }
  Profile().questDaysPlayed = preferences().GetInt(kDaysPlayed);
  PlayerDataService::Instance()->ForceSave(true);
  // The old copies go only after the profile is written; if the game dies earlier, they are still
  // there to be taken again.
  ProfileFile::WhenSaved([] {
    FileUtilities::DeleteFile(kFile);
    preferences().Delete(kDaysPlayed);
    preferences().Save();
  });
}

}  // namespace

// ---- The start

void DailyQuestService::Begin() {
  if (!ABTestManager::Instance()->IsUsingDailyQuest()) return;
  LoadTable();
  Instance()->Init();
}

void DailyQuestService::LoadTable() {
  const auto table = std::make_shared<ConfigDailyQuest>();
  table->LoadFromAssetPath(table->GetName());
  ConfigManager::Instance()->configDailyQuest = table;
}

void DailyQuestService::Init() {
  // A second call must not subscribe the handlers twice.
  if (std::exchange(isInit, true)) return;
  MessageBus::Subscribe(MessageBusType::RunBooked, this, &DailyQuestService::OnRunBooked);
  GlobalService::Instance()->OnResetDataForNewGame.Add(this, &DailyQuestService::ResetSession);
  whoPlays().onAnother.Add(this, [this](AnotherPlays) {
    // The cached day belongs to the former player. Dropping it unsaved keeps it out of the next
    // one's profile, from which GetDailyQuest loads afresh.
    dailyQuest.reset();
    isNeedSave = false;
    ResetSession();
  });
}

// ---- The day

DailyQuestModel* DailyQuestService::GetDailyQuest() {
  if (!isInit) return nullptr;
  if (!dailyQuest) Load();
  RefreshDailyQuest();
  TakeClaims();
  Save();
  return &*dailyQuest;
}

void DailyQuestService::Load() {
  if (Profile().dailyQuest.IsNull()) TakeOldDay();
  // Read into a local first, so a failed read can't leave a half-filled day behind.
  DailyQuestModel kept;
  if (!Profile().dailyQuest.IsObject() || !ReadJson(Profile().dailyQuest, kept)) return MakeDay();
  dailyQuest = std::move(kept);
}

// What was claimed on another device isn't claimed again.
void DailyQuestService::TakeClaims() {
  const auto& claimed = Profile().dailyQuestsClaimed;
  // Claims are kept with their day; a record from another date counts for nothing, and done quests
  // then stand as Finished.
  const bool isOfDay = claimed && LocalTime{claimed->day}.Date() == LocalTime{dailyQuest->time_start}.Date();
  for (QuestElementModel& quest : dailyQuest->quest_data) {
    const bool isClaimed = isOfDay && std::ranges::find(claimed->ids, quest.id) != claimed->ids.end();
    if (quest.IsDone()) quest.status = isClaimed ? DailyQuestStatus::Claimed : DailyQuestStatus::Finished;
  }
}

void DailyQuestService::MakeDay() {
  dailyQuest = IsActiveABTestSong() ? DailyQuestModel(DaysPlayed()) : DailyQuestModel(Time().LocalNow());
  isNeedSave = true;
}

// Days are told apart by their number in the year.
void DailyQuestService::RefreshDailyQuest() {
  const LocalTime now = Time().LocalNow();
  const bool isNewDay = now.DayOfYear() != LocalTime{dailyQuest->time_start}.DayOfYear();
  const bool countsDays = IsActiveABTestSong();
  // However long the player was away, the count goes up by one, and it must do so before the group
  // is derived from it: 3 becomes 4, and both group and day are made for 4.
  if (isNewDay && countsDays) CountDayPlayed();
  const std::string group = countsDays ? DailyQuestModel::GetDayGroupByIndex(DaysPlayed())
                                       : DailyQuestModel::GetDayGroupByDateTime(now);
  // A differing group can also replace a day that is still today's, for instance after a switch
  // between counted days and calendar days.
  if (isNewDay || dailyQuest->day_of_week != group) MakeDay();
}

QuestElementModel* DailyQuestService::GetCurrentQuest() {
  DailyQuestModel* const day = GetDailyQuest();
  return day ? day->Current() : nullptr;
}

DailyQuestStatus DailyQuestService::GetQuestStatus() {
  const DailyQuestModel* const day = GetDailyQuest();
  return day ? day->status : DailyQuestStatus::Running;
}

ConfigDailyQuest::Row DailyQuestService::RowOfDay(int questId) {
  DailyQuestModel* const day = GetDailyQuest();
  // Ids outside today's quests have no row, so both rewards come out as 0.
  return day && day->Find(questId) ? ConfigDailyQuest::Find(questId) : nullptr;
}
int DailyQuestService::GetRubyReward(int questId) {
  const auto row = RowOfDay(questId);
  return row ? row->rubyReward : 0;
}
int DailyQuestService::GetExpReward(int questId) {
  const auto row = RowOfDay(questId);
  return row ? row->expReward : 0;
}

// ---- Reports

void DailyQuestService::ReportDailyQuest(const std::vector<ReportQuestModel>& questReport, bool newSession) {
  if (questReport.empty()) return;
  if (newSession) reportQuestInOneSession = 0;
  if (reportQuestInOneSession >= ConfigManager::Instance()->configs->limmitReportQuestInOneSession) return;
  QuestElementModel* const quest = GetCurrentQuest();
  const auto row =
      quest && quest->status == DailyQuestStatus::Running ? ConfigDailyQuest::Find(quest->id) : nullptr;
  if (!row) return;
  // The table's paramEffect is upper-cased to match the enum names, so "score" picks the SCORE
  // report.
  const std::string counted = ToUpper(row->paramEffect);
  const auto report = std::ranges::find_if(
      questReport, [&counted](const ReportQuestModel& each) { return EnumName(each.param) == counted; });
  if (report == questReport.end() || !quest->SetValueData(report->value)) return;
  // Progress alone is free; only a report that completes the quest uses up the session's
  // allowance.
  if (quest->IsDone()) ++reportQuestInOneSession;
  dailyQuest->ReloadStatus();
  ForceSave();  // another may play next
}

void DailyQuestService::ReportRun(const RunResult& run) {
  if (!whoPlays().IsGrownUp()) return;
  using enum DAILYQUEST_PARAM;
  // Three stars and two crowns count as 5.
  const int stars = run.stars + run.crowns;
  const bool isWhole = run.end == RunEnding::Finished || run.stars == 3;  // the third is the last note's
  // Flags become 1 or 0 and accuracy loses its fraction, so 97.8 is reported as 97. The quest's
  // row decides later which figure counts.
  std::vector<ReportQuestModel> reports{{PLAY_STAR, stars},
                                        {STAR_SONG, stars},
                                        {FINISH_SONG, isWhole},
                                        {COMBO, run.longestStreak},
                                        {SONG_RATE, int(run.accuracy)},
                                        {HIT_PERFECT, run.perfect},
                                        {SCORE, run.score}};
  QuestElementModel* const quest = GetCurrentQuest();
  const auto row = quest ? ConfigDailyQuest::Find(quest->id) : nullptr;
  if (!row || !run.song) return;
  const std::string& song = run.song->GetCorrectSongId();
  if (row->customData == song) reports.push_back({PLAY_SONG_STAR, stars});
  // The data field lists the song ids counted so far. With "a,b" stored, playing c makes it
  // "a,b,c" and reports 1, while playing a again reports nothing for this type.
  const std::vector<std::string> counted = Split(quest->data, ',');
  if (row->GetQuestType() == PLAY_SONG_DIFFERENT && std::ranges::find(counted, song) == counted.end()) {
    quest->data += (quest->data.empty() ? "" : ",") + song;
    reports.push_back({PLAY_SONG_DIFFERENT, 1});
  }
  // Each run is a session of its own, so the limit on finished quests starts from 0 again.
  ReportDailyQuest(reports, true);
  Save();
}

void DailyQuestService::OnRunBooked(Message& message) {
  if (const auto run = message.data.Or(std::shared_ptr<const RunResult>())) ReportRun(*run);
}

bool DailyQuestService::OnClaim(int questId) {
  // GetDailyQuest has just applied the profile's claims, so a quest claimed elsewhere is already
  // Claimed here and gets refused.
  DailyQuestModel* const day = GetDailyQuest();
  QuestElementModel* const quest = day ? day->Find(questId) : nullptr;
  if (!quest || quest->status != DailyQuestStatus::Finished) return false;
  quest->status = DailyQuestStatus::Claimed;
  auto& claimed = Profile().dailyQuestsClaimed;
  const int64_t today = day->time_start;
  // The record covers a single date: the first claim of a day starts an empty list, later ones add
  // to it.
  if (!claimed || LocalTime{claimed->day}.Date() != LocalTime{today}.Date())
    claimed = {.day = today, .ids = {}};
  claimed->ids.push_back(questId);
  ForceSave();
  return true;
}

void DailyQuestService::ResetSession() {
  isNewCompleted = false;
  reportQuestInOneSession = 0;
}

// ---- In the profile

void DailyQuestService::SetNewData(DailyQuestModel day) {
  dailyQuest = std::move(day);
  ForceSave();
}

void DailyQuestService::Save() {
  if (isNeedSave) ForceSave();
}

void DailyQuestService::ForceSave() {
  if (!dailyQuest) return;
  Profile().dailyQuest = WriteJson(*dailyQuest);
  Profile().NeedSaveOnly();
  PlayerDataService::Instance()->Save();
  isNeedSave = false;
}

// ---- Songs as quests

bool DailyQuestService::IsActiveABTestSong() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_DAILY_QUEST_SONG) >= 0 ||
         ConfigManager::Instance()->configsFrb->globalConfig.enable_questsongs;
}

const AB_DailyQuestOption* DailyQuestService::GetDailyQuestConfig(bool reload) {
  if (reload || !configDailyQuestABTest) {
    const std::string text = AbtestController::Instance()->GetDataOptionAb(ABName::AB_DAILY_QUEST_SONG);
    auto read = std::make_unique<AB_DailyQuestOption>();
    // No text clears the options, while text that can't be read leaves the former ones in place.
    // Replacing or clearing them invalidates a pointer returned earlier.
    if (text.empty()) {
      configDailyQuestABTest = nullptr;
    } else if (ReadJsonText(text, *read)) {
      configDailyQuestABTest = std::move(read);
    }
  }
  return configDailyQuestABTest.get();
}

// ---- For testers

void DailyQuestService::GMResetDailyQuest() {
  using enum DAILYQUEST_PARAM;
  // One list serves whichever quest is current: for a SCORE quest just the 1001 is used.
  ReportDailyQuest({{STAR_SONG, 6}, {HIT_PERFECT, 50}, {SCORE, 1001}, {HEADPHONE, 2}, {BATTLE_WIN, 1}}, true);
}

void DailyQuestService::NextDayQuestSong() {
  if (!isInit) return;
  // Counted first, because MakeDay builds a counted day from the new number.
  CountDayPlayed();
  MakeDay();
  ForceSave();
}
