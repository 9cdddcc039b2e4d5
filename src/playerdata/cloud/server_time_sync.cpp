/*
 * Fetches the server's time, checks its range, hands it to TimeManager and stores what that
 * returns in the profile. A request starts in SyncTimeServerProcess, called directly or by
 * AutoSyncTime, which needs Start first and a wait longer than the configured one. Both the
 * automatic request and an accepted answer move lastAutoSyncTime, from which that wait is counted.
 */
#include "playerdata/cloud/server_time_sync.h"

#include "base/time/time_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/text.h"
#include "engine/time/time_passed.h"
#include "game.h"
#include "playerdata/cloud/parse_cloud_client.h"
#include "playerdata/player_data_service.h"

namespace {

double LongestWithoutAnswer() {
  return ConfigManager::Instance()->configs->COFF_UPDATE_TIME_SERVER;
}

// A player who was away for long gets the time anew.
[[maybe_unused]] const bool serverTimePauses = AddPauseStep([](bool paused) {
  // A short absence asks nothing, even when the last answer is old; after a long one AutoSyncTime
  // still applies its own conditions.
  if (!paused && TimeAway() > LongestWithoutAnswer()) serverTimeSync().AutoSyncTime();
});

constexpr int64_t kLatest = 253402300799999;  // the end of the year 9999, in milliseconds since 1970

void KeepServerTime(LocalTime time) {
  const auto player = PlayerDataService::Instance();
  player->SetCurrentGameTimeSyncData(time.ticks);
  player->GetPlayerData().NeedSaveOnly();
}

}  // namespace

ServerTimeSync& serverTimeSync() {
  return PerRun<ServerTimeSync>();
}

void ServerTimeSync::TakeAnswer(int64_t javaScriptTime) {
  if (javaScriptTime < 1) return;
  KeepServerTime(TimeManager::Instance()->SaveCurrentTimeServer(javaScriptTime));
  lastAutoSyncTime = TimePassed();
}

void ServerTimeSync::RoutineSaveCurrentTime() {
  KeepServerTime(TimeManager::Instance()->GetCurrentTimeServer());
}

void ServerTimeSync::SyncTimeServerProcess(std::function<void(bool)> callback) {
  const auto take = [callback = std::move(callback)](const CloudTask<Json>& task) {
    const bool isAnswered = !task.IsFaulted() && task.Result().code == 0;
    if (isAnswered) {
      const Json &answer = task.Result().result, &told = answer["server_time"];
      // A missing time counts as 0, which passes the check below but is dropped by TakeAnswer;
      // text that is no number leaves this empty and ends in the error.
      const std::optional<int64_t> time = told.IsNull()     ? 0
                                          : told.IsNumber() ? told.AsInt(-1)
                                                            : ParseInt(told.AsText());
      if (!answer.IsObject() || !time || *time < 0 || *time > kLatest) return LogError("Sync Time Error");
      if (answer["result_code"].AsInt() == 1) serverTimeSync().TakeAnswer(*time);
      serverTimeSync().lastAutoSyncTime = TimePassed();
    }
    if (callback) callback(isAnswered);
  };
  ParseCloudClient::CallCloudFunctionAsync<Json>("GetTimeServer", {})->ContinueWith(take);
}

void ServerTimeSync::AutoSyncTime() {
  const double now = TimePassed();
  if (!isStarted_ || now - lastAutoSyncTime <= LongestWithoutAnswer()) return;
  // Set before the request goes out, so that calls during the wait for an answer don't ask again.
  lastAutoSyncTime = now;
  SyncTimeServerProcess();
}
