// What fifty campaigns cost as the game is minimised.

#include <benchmark/benchmark.h>

#include "engine/app/test_app.h"
#include "liveops/notifications/local_push_manager.h"
#include "liveops/notifications/local_push_remote_config.h"
#include "liveops/notifications/notifications_setting.h"

namespace {

// Times OnPaused(true), which does the planning. The return to the game is left out of the time,
// but is needed so that each iteration pauses a game that is running.
void PlanFiftyCampaigns(benchmark::State& state) {
  TestApp app;
  NotificationsSettingHandler::Instance()->SetNotificationOn(true);
  LocalPushManager::Instance()->Init();
  LocalPushRemoteConfig& campaigns = *LocalPushRemoteConfig::Instance();
  for (int i = 0; i < 50; ++i) {
    campaigns.ParseConfigToList(
        R"({"notification_id": "c)" + std::to_string(i) +
        R"(", "title": "NewWordTitle", "content": "NewWordText", "type": "recurring", "fireTimeStr": "12h"})");
  }
  for (auto _ : state) {
    campaigns.OnPaused(true);
    state.PauseTiming();
    campaigns.OnPaused(false);
    state.ResumeTiming();
  }
  // 1000 is 20 reminders for each of the 50 campaigns. The check holds only if planning again
  // replaces the list and OnPaused(false) leaves it filled.
  if (campaigns.matchedPushes.size() != 1000) state.SkipWithError("not all are planned");
}
BENCHMARK(PlanFiftyCampaigns)->Unit(benchmark::kMillisecond);

}  // namespace
