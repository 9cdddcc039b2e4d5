#pragma once

#include <optional>

#include "config/tables/data_table.h"
#include "engine/time/date.h"

// Small goals for a day: their table, and how far the player has come with those of today.

enum class DailyQuestStatus : int32_t { Running, Finished, Claimed, Lock };

// What of a play counts for a quest.
enum class DAILYQUEST_PARAM : int32_t {
  PLAY_STAR,
  FINISH_SONG,
  COMBO,
  SONG_RATE,
  HEADPHONE,
  HIT_PERFECT,
  SCORE,
  STAR_SONG,
  BATTLE_WIN,
  PLAY_SONG_DIFFERENT,
  PLAY_SONG_STAR,
};
// How plays count together: the best one, all of them, or one that reaches the goal.
enum class TYPEPARAM : int32_t { COMPARE, ADD, GREATER_OR_EQUAL };
enum class TYPESHOWUI : int32_t { NONE, ONE, NUMBER };

struct ConfigDailyQuestItem {
  std::string dayGroup;  // "MONDAY"
  int id = 0;
  std::string description;  // a text's key; {0} is the goal
  std::string paramEffect;  // a DAILYQUEST_PARAM
  int paramValue = 0;       // the goal
  std::string typeParam, typeShowUI;
  int rubyReward = 0, expReward = 0;  // diamonds and experience
  int levelUnlock = 0;                // level 0 is open from the start
  std::string customData;             // the song, where there is one

  TYPEPARAM GetTypeParam() const;
  TYPESHOWUI GetTypeShowUI() const;
  std::optional<DAILYQUEST_PARAM> GetQuestType() const;
  std::string Text() const;  // for the player
};

class ConfigDailyQuest : public GConfigDataTable<ConfigDailyQuestItem> {
 public:
  ConfigDailyQuest() : GConfigDataTable("ConfigDailyQuest") {}
  void OnDataLoaded() override;
  Row GetQuestItemById(int id) const;                             // or none
  std::vector<Row> GetQuestsByDay(const std::string& day) const;  // the lowest level first

  // In the table in force, if there is one.
  static Row Find(int id);
};

struct QuestElementModel {
  int id = 0, value = 0;
  DailyQuestStatus status = DailyQuestStatus::Running;
  int level = 0;
  std::string data;  // songs that have counted: their ids with "," between

  QuestElementModel() = default;
  QuestElementModel(int id, int level, int levelUnlock);
  void UnlockNextlevel(int levelUnlock);
  // Whether that changed it. A goal that is reached finishes it.
  bool SetValueData(int valueData);
  bool IsDone() const { return status == DailyQuestStatus::Finished || status == DailyQuestStatus::Claimed; }
};

struct DailyQuestModel {
  std::string day_of_week;  // whose quests they are: "MONDAY"
  int64_t time_start = 0;   // local ticks
  DailyQuestStatus status = DailyQuestStatus::Running;
  std::vector<QuestElementModel> quest_data;
  int currentLevelQuest = 0;  // the highest that is open

  DailyQuestModel() = default;
  explicit DailyQuestModel(engine::LocalTime date);
  explicit DailyQuestModel(int dayIndex);  // of days on which the player came

  static std::string GetDayGroupByDateTime(engine::LocalTime date);
  static std::string GetDayGroupByIndex(int index);

  QuestElementModel* Find(int questId);
  // The first that runs, else the last one if its level is open; or none.
  QuestElementModel* Current();
  int CountFinished() const;  // that wait to be claimed
  bool IsCompletedCurrentLevel() const;
  bool IsClaimedAllQuest() const;
  // For every quest that it counts for; whether one changed.
  bool SetValueData(DAILYQUEST_PARAM param, int valueData);
  void ReloadStatus();  // after a change: opens the next level, ends the day
  void UnLockNextLevel();

 private:
  explicit DailyQuestModel(std::string day);
};

// What a list shows of a quest's way.
struct QuestProgress {
  int value = 0, goal = 0;
  float Share() const { return goal > 0 ? std::clamp(float(value) / float(goal), 0.0f, 1.0f) : 0; }
  std::string Text() const { return std::to_string(value) + "/" + std::to_string(goal); }
  static QuestProgress Of(const QuestElementModel& quest, const ConfigDailyQuestItem& row);
};
