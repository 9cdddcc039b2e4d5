#pragma once

#include <memory>

#include "base/bus/message_bus.h"
#include "missions/daily/daily_quest.h"

struct RunResult;

struct ReportQuestModel {
  DAILYQUEST_PARAM param = DAILYQUEST_PARAM::PLAY_STAR;
  int value = 0;
};

struct AB_DailyQuestOption {
  std::string quest_url;
  int dailyquest_session = 0;
  std::vector<int> dailyquest_timeeachsession;
};

// Today's quests, and what plays bring them. They are switched off for players: before Init there is no day,
// no file, and nothing counts. What it gives holds until the next call.
class DailyQuestService : public Cantrel::Singleton<DailyQuestService>, public Tracked {
 public:
  static void Begin();  // at the game's start, for whom they are switched on
  static void LoadTable();
  void Init();

  DailyQuestModel* GetDailyQuest();      // or none
  QuestElementModel* GetCurrentQuest();  // the one that plays count for, or none
  DailyQuestStatus GetQuestStatus();     // of the day
  int GetRubyReward(int questId);
  int GetExpReward(int questId);

  // The first report that fits the current quest counts. A session finishes so many quests, usually one.
  void ReportDailyQuest(const std::vector<ReportQuestModel>& questReport, bool newSession);
  void ReportRun(const RunResult& run);
  // True once, for a finished quest; the caller then gives what it brings and saves the profile.
  bool OnClaim(int questId);

  void SetNewData(DailyQuestModel day);
  void Save();  // if there is something new
  void ForceSave();
  void ResetSession();

  // Songs as quests: the days are those on which the player came.
  static bool IsActiveABTestSong();
  const AB_DailyQuestOption* GetDailyQuestConfig(bool reload);  // or none

  // For testers.
  void GMResetDailyQuest();
  void NextDayQuestSong();

  std::optional<DailyQuestModel> dailyQuest;
  bool isNeedSave = false, isNewCompleted = false, isInit = false;
  int reportQuestInOneSession = 0;  // that finished a quest
  int timeEachSession = 0, songPlayedEachSession = 0;
  std::unique_ptr<AB_DailyQuestOption> configDailyQuestABTest;

 private:
  void Load();
  void TakeClaims();
  void RefreshDailyQuest();
  void MakeDay();
  ConfigDailyQuest::Row RowOfDay(int questId);
  void OnRunBooked(Message& message);
};
