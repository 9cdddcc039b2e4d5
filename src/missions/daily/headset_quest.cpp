/*
 * Polls for a headset every two seconds, waits half a second once one is found, then reports
 * HEADPHONE 1 as a new session.
 */
#include "missions/daily/headset_quest.h"

#include "audio/output_delay.h"
#include "missions/daily/daily_quest_service.h"

void ReportHeadset() {
  DailyQuestService::Instance()->ReportDailyQuest({{DAILYQUEST_PARAM::HEADPHONE, 1}}, true);
  DailyQuestService::Instance()->Save();
}

Routine HeadsetReported() {
  constexpr double kBetweenLooks = 2, kAfterPlugging = 0.5;  // seconds
  while (!DetectHeadset::Detect()) co_await Seconds(kBetweenLooks);
  co_await Seconds(kAfterPlugging);
  ReportHeadset();
}
