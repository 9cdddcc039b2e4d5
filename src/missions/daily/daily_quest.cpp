/*
 * Holds the rules of daily quests: the table they come from, the progress of each one and the
 * state of the day. A day copies the ids and levels of its weekday from the table, with level 0
 * running and higher levels locked. Results of play enter through the day's SetValueData, which
 * passes them to the quests of that kind; a finished quest may open the next level and, in the
 * end, finish the day. Goals and kinds aren't copied but looked up by id each time, so the table
 * must stay loaded.
 */
#include "missions/daily/daily_quest.h"

#include "config/config_manager.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "missions/daily/daily_quest_service.h"
#include "playerdata/player_data_service.h"
#include "ui/text/fill_text.h"

DESCRIBE_ENUM(DailyQuestStatus) {
  value("Running", DailyQuestStatus::Running);
  value("Finished", DailyQuestStatus::Finished);
  value("Claimed", DailyQuestStatus::Claimed);
  value("Lock", DailyQuestStatus::Lock);
}
// GetQuestType compares the table's paramEffect with these names as written, without changing case
// as it is done for typeParam and typeShowUI.
DESCRIBE_ENUM(DAILYQUEST_PARAM) {
  using enum DAILYQUEST_PARAM;
  value("PLAY_STAR", PLAY_STAR);
  value("FINISH_SONG", FINISH_SONG);
  value("COMBO", COMBO);
  value("SONG_RATE", SONG_RATE);
  value("HEADPHONE", HEADPHONE);
  value("HIT_PERFECT", HIT_PERFECT);
  value("SCORE", SCORE);
  value("STAR_SONG", STAR_SONG);
  value("BATTLE_WIN", BATTLE_WIN);
  value("PLAY_SONG_DIFFERENT", PLAY_SONG_DIFFERENT);
  value("PLAY_SONG_STAR", PLAY_SONG_STAR);
}
DESCRIBE_ENUM(TYPEPARAM) {
  value("COMPARE", TYPEPARAM::COMPARE);
  value("ADD", TYPEPARAM::ADD);
  value("GREATER_OR_EQUAL", TYPEPARAM::GREATER_OR_EQUAL);
}
DESCRIBE_ENUM(TYPESHOWUI) {
  value("NONE", TYPESHOWUI::NONE);
  value("ONE", TYPESHOWUI::ONE);
  value("NUMBER", TYPESHOWUI::NUMBER);
}
DESCRIBE(ConfigDailyQuestItem) {
  using Row = ConfigDailyQuestItem;
  field("dayGroup", &Row::dayGroup);
  field("id", &Row::id);
  field("description", &Row::description);
  field("paramEffect", &Row::paramEffect);
  field("paramValue", &Row::paramValue);
  field("typeParam", &Row::typeParam);
  field("typeShowUI", &Row::typeShowUI);
  field("rubyReward", &Row::rubyReward);
  field("expReward", &Row::expReward);
  field("levelUnlock", &Row::levelUnlock);
  field("customData", &Row::customData).MayEnd();
}
DESCRIBE(QuestElementModel) {
  field("id", &QuestElementModel::id);
  field("value", &QuestElementModel::value);
  field("status", &QuestElementModel::status);
  field("level", &QuestElementModel::level);
  field("data", &QuestElementModel::data);
}
DESCRIBE(DailyQuestModel) {
  field("day_of_week", &DailyQuestModel::day_of_week);
  field("time_start", &DailyQuestModel::time_start);
  field("status", &DailyQuestModel::status);
  field("quest_data", &DailyQuestModel::quest_data);
  field("currentLevelQuest", &DailyQuestModel::currentLevelQuest);
}

namespace {

// Sunday comes first, to fit the number that DayOfWeek gives. The words are also the keys of
// dayGroup in the table, so they must be spelt the same there.
constexpr const char* kWeekdays[] = {"SUNDAY",   "MONDAY", "TUESDAY", "WEDNESDAY",
                                     "THURSDAY", "FRIDAY", "SATURDAY"};

}  // namespace

// ---- The table

TYPEPARAM ConfigDailyQuestItem::GetTypeParam() const {
  // Any case is accepted, and an unknown or empty word counts as ADD.
  return EnumValue<TYPEPARAM>(ToUpper(typeParam)).value_or(TYPEPARAM::ADD);
}
TYPESHOWUI ConfigDailyQuestItem::GetTypeShowUI() const {
  return EnumValue<TYPESHOWUI>(ToUpper(typeShowUI)).value_or(TYPESHOWUI::NONE);
}
std::optional<DAILYQUEST_PARAM> ConfigDailyQuestItem::GetQuestType() const {
  // An unknown word gives no value, so such a quest matches no result and never advances.
  return EnumValue<DAILYQUEST_PARAM>(paramEffect);
}
std::string ConfigDailyQuestItem::Text() const {
  return FillCount(description, paramValue);
}

void ConfigDailyQuest::OnDataLoaded() {
  // The lookups by id and by day below go through these two indexes, so each load has to build
  // them again.
  RebuildIndexField<int>("id");
  RebuildIndexField<std::string>("dayGroup");
}

ConfigDailyQuest::Row ConfigDailyQuest::GetQuestItemById(int id) const {
  return isEmpty() ? nullptr : FindRecordByIndex("id", id);
}

std::vector<ConfigDailyQuest::Row> ConfigDailyQuest::GetQuestsByDay(const std::string& day) const {
  if (isEmpty()) return {};
  const auto found = FindRecordsByIndex("dayGroup", day);
  std::vector<Row> quests(found.begin(), found.end());
  // Stable, so quests of one level keep the table's order. Current() relies on the levels rising:
  // it takes the first that runs and treats the last as the highest.
  std::ranges::stable_sort(quests, {}, [](const Row& quest) { return quest->levelUnlock; });
  return quests;
}

ConfigDailyQuest::Row ConfigDailyQuest::Find(int id) {
  const auto table = ConfigManager::Instance()->configDailyQuest;
  return table ? table->GetQuestItemById(id) : nullptr;
}

// ---- A quest

QuestElementModel::QuestElementModel(int id, int level, int levelUnlock)
    : id(id),
      status(levelUnlock < level ? DailyQuestStatus::Lock : DailyQuestStatus::Running),
      level(level) {}

void QuestElementModel::UnlockNextlevel(int levelUnlock) {
  // Equal, not lower or equal: opening level 1 must not set a claimed quest of level 0 running
  // again.
  if (levelUnlock == level) status = DailyQuestStatus::Running;
}

// Returns whether anything changed, so callers can tell if there is something new to show. Locked
// and finished quests take no more results. With COMPARE, a best of 30 stays after a play of 20
// and the answer is false; with ADD the two make 50. With GREATER_OR_EQUAL and a goal of 100, a
// play of 80 is ignored and one of 120 is stored.
bool QuestElementModel::SetValueData(int valueData) {
  const auto row = ConfigDailyQuest::Find(id);
  if (status != DailyQuestStatus::Running || !row) return false;
  const int before = value;
  switch (row->GetTypeParam()) {
    case TYPEPARAM::COMPARE: value = std::max(value, valueData); break;
    // Added in 64 bits, since the sum of two ints could overflow before Saturated brings it back
    // into range.
    case TYPEPARAM::ADD: value = Saturated(int64_t(value) + valueData); break;
    case TYPEPARAM::GREATER_OR_EQUAL:
      if (valueData >= row->paramValue) value = valueData;
      break;
  }
  if (value < row->paramValue) return value != before;
  status = DailyQuestStatus::Finished;
  DailyQuestService::Instance()->isNewCompleted = true;
  return true;
}

QuestProgress QuestProgress::Of(const QuestElementModel& quest, const ConfigDailyQuestItem& row) {
  // Shown as "0/1" or "1/1", however large the goal in the table is.
  if (row.typeShowUI == "ONE") return {quest.IsDone(), 1};
  const bool isRunning = quest.status == DailyQuestStatus::Running;
  // A finished quest shows its goal and not its value, so 5 of 3 reads "3/3". A locked one shows
  // 0.
  return {quest.IsDone() ? row.paramValue : isRunning ? quest.value : 0, row.paramValue};
}

// ---- A day

DailyQuestModel::DailyQuestModel(std::string day) : day_of_week(std::move(day)) {
  const auto table = ConfigManager::Instance()->configDailyQuest;
  // Without a table the day stays empty, which Current() and the lists have to bear.
  if (!table) return;
  // The row's levelUnlock becomes the quest's level, and the 0 is the level open at the start.
  // Level 0 thus begins as Running and level 1 as Lock.
  for (const auto& row : table->GetQuestsByDay(day_of_week))
    quest_data.emplace_back(row->id, row->levelUnlock, 0);
}

DailyQuestModel::DailyQuestModel(LocalTime date) : DailyQuestModel(GetDayGroupByDateTime(date)) {
  time_start = date.ticks;
}
DailyQuestModel::DailyQuestModel(int dayIndex) : DailyQuestModel(GetDayGroupByIndex(dayIndex)) {
  time_start = Time().LocalNow().ticks;
}

std::string DailyQuestModel::GetDayGroupByDateTime(LocalTime date) {
  return kWeekdays[date.DayOfWeek()];
}
std::string DailyQuestModel::GetDayGroupByIndex(int index) {
  // Day 0 is Monday, as (0 + 1) % 7 is 1; day 6 gives 0, Sunday, and day 7 is Monday again. A
  // negative remainder is raised to 0, so it can't index before the array.
  return kWeekdays[(std::max(index % 7, 0) + 1) % 7];
}

QuestElementModel* DailyQuestModel::Find(int questId) {
  const auto found = std::ranges::find(quest_data, questId, &QuestElementModel::id);
  // Points into quest_data, so it is valid only until that vector grows or is replaced.
  return found == quest_data.end() ? nullptr : &*found;
}

QuestElementModel* DailyQuestModel::Current() {
  const auto running = std::ranges::find(quest_data, DailyQuestStatus::Running, &QuestElementModel::status);
  if (running != quest_data.end()) return &*running;
  // When none runs, the last quest stands in once its level has been opened, so there is still one
  // to show after all are done. The check for an empty list must come first, because back() needs
  // an element.
  return !quest_data.empty() && currentLevelQuest >= quest_data.back().level ? &quest_data.back() : nullptr;
}

int DailyQuestModel::CountFinished() const {
  return int(std::ranges::count(quest_data, DailyQuestStatus::Finished, &QuestElementModel::status));
}
bool DailyQuestModel::IsCompletedCurrentLevel() const {
  // A finished quest needn't be claimed for its level to be complete, and a level without quests
  // is complete at once.
  return std::ranges::none_of(quest_data, [this](const QuestElementModel& quest) {
    return quest.level == currentLevelQuest && quest.status == DailyQuestStatus::Running;
  });
}
bool DailyQuestModel::IsClaimedAllQuest() const {
  return std::ranges::all_of(quest_data,
                             [](const auto& quest) { return quest.status == DailyQuestStatus::Claimed; });
}

bool DailyQuestModel::SetValueData(DAILYQUEST_PARAM param, int valueData) {
  bool hasChanged = false;
  // The day's status is tested at each step, so the loop ends as soon as the day is finished.
  for (size_t i = 0; i < quest_data.size() && status == DailyQuestStatus::Running; ++i) {
    const auto row = ConfigDailyQuest::Find(quest_data[i].id);
    // SetValueData comes last in the condition because it changes the quest, which must happen
    // only for one of the right kind.
    if (!row || row->GetQuestType() != param || !quest_data[i].SetValueData(valueData)) continue;
    hasChanged = true;
    // Runs inside the loop, so a quest further on that this opens still takes the same result. If
    // a score finishes level 0 and level 1 also asks for a score, the one play counts for both.
    ReloadStatus();
  }
  return hasChanged;
}

void DailyQuestModel::ReloadStatus() {
  if (status != DailyQuestStatus::Running) return;
  UnLockNextLevel();
  // A locked quest isn't done, so the day can't finish before all its levels are open. Unclaimed
  // rewards don't hold it back.
  if (std::ranges::all_of(quest_data, &QuestElementModel::IsDone)) status = DailyQuestStatus::Finished;
}

void DailyQuestModel::UnLockNextLevel() {
  // Opens at most one level for each call. After the last level the number goes one past it, which
  // still satisfies the comparison in Current().
  if (!IsCompletedCurrentLevel()) return;
  ++currentLevelQuest;
  for (QuestElementModel& quest : quest_data) quest.UnlockNextlevel(currentLevelQuest);
}
