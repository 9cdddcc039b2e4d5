// The clock that a player can't set: what the server told, and the time that has really passed since.
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "playerdata/cloud/parse_cloud_client.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

// What the back end's function GetTimeServer answers.
struct SyncTimeResult {
  int result_code = 0;      // 1: it knows
  int64_t server_time = 0;  // milliseconds since 1970
};
DESCRIBE(SyncTimeResult) {
  field("result_code", &SyncTimeResult::result_code);
  field("server_time", &SyncTimeResult::server_time);
}

namespace {

constexpr double kFiveHours = 5 * 3600;

// Seconds from universal to the player's time, kept from the first time that it is asked for.
int DeviceOffset() {
  constexpr const char* kTimeZone = "time_zone";
  int offset = preferences().GetInt(kTimeZone, -1);
  if (offset < 0) {
    const UtcTime now = Time().UtcNow();
    // The difference in ticks becomes seconds: a device seven hours ahead gives 25200.
    offset = int((Time().ToLocal(now).ticks - now.ticks) / kTicksPerSecond);
    preferences().SetInt(kTimeZone, offset);
  }
  return offset;
}

// A stored 1 makes GetCurrentTimeServer use the device's clock even after a sync.
bool IsDeviceTimeForced() {
  return preferences().GetInt("gm_tool_set_localtime") == 1;
}

}  // namespace

// Takes milliseconds and sets the base that the getters below count on from. A value below 1 is
// ignored and leaves the earlier base in place.
void GlobalService::SaveCurrentTimeServer(int64_t javaScriptTime) {
  if (javaScriptTime < 1) return;
  isGetTimeServer_ = true;
  OnUpdateTimeServer();
  // Whole seconds only: 1999 milliseconds become 1.
  utcTime_ = FromUnixSeconds(javaScriptTime / 1000);
  serverTime_ = {utcTime_.ticks + DeviceOffset() * kTicksPerSecond};
  // The moment of the sync. SinceServerTime subtracts it, so this must be set together with the
  // two times above.
  realTimeSinceSync_ = Time().RealTime();
  KeepServerTime(serverTime_);
}

void GlobalService::KeepServerTime(LocalTime time) {
  const auto player = PlayerDataService::Instance();
  player->SetCurrentGameTimeSyncData(time.ticks);
  player->GetPlayerData().NeedSaveOnly();
}

void GlobalService::RoutineSaveCurrentTime() {
  KeepServerTime(GetCurrentTimeServer());
}

double GlobalService::SinceServerTime() const {
  return Time().RealTime() - realTimeSinceSync_;
}

LocalTime GlobalService::GetCurrentTimeServer() const {
  // Before the first sync there is no base to count from, so the device's local time stands in.
  if (!isGetTimeServer_ || IsDeviceTimeForced()) return Time().LocalNow();
  return serverTime_.AddSeconds(SinceServerTime() + double(secondCheatAdd));
}
LocalTime GlobalService::GetCurrentTime() const {
  return ConfigManager::Instance()->configs->IS_SERVER_TIME ? GetCurrentTimeServer() : Time().LocalNow();
}
// Unlike GetCurrentTimeServer, this leaves out secondCheatAdd and isn't affected by the forced
// device time.
UtcTime GlobalService::GetCurrentUTCTime() const {
  return isGetTimeServer_ && utcTime_.Parts().year > 1970 ? utcTime_.AddSeconds(SinceServerTime())
                                                          : Time().UtcNow();
}
UtcTime GlobalService::GetCurrentUSATimeServer() const {
  // Without a usable server time the answer is the Unix epoch, not the device's clock.
  if (!isGetTimeServer_ || utcTime_.Parts().year <= 1970) return {kUnixEpochTicks};
  return utcTime_.AddSeconds(SinceServerTime() + double(secondCheatAdd) - kFiveHours);
}
LocalTime GlobalService::GetCurrentServerTimeWithTimeZone() const {
  // Shifts universal time by the device's present offset, not by the one that DeviceOffset keeps
  // in the preferences.
  const UtcTime now = Time().UtcNow();
  return {GetCurrentUTCTime().ticks + Time().ToLocal(now).ticks - now.ticks};
}

// The callback hears whether the server answered, also after a failure. It may be empty, as it is
// when AutoSyncTime calls.
void GlobalService::SyncTimeServerProcess(std::function<void(bool)> callback) {
  const auto take = [self = Ref<GlobalService>(this),
                     callback = std::move(callback)](const CloudTask<SyncTimeResult>& task) {
    // Two codes are checked: this one is for the call itself, and result_code below for the time
    // in it. A call that worked but brought no time still counts as answered, and the clock stays
    // unchanged.
    const bool isAnswered = !task.IsFaulted() && task.Result().code == 0;
    if (self && isAnswered) {
      const SyncTimeResult& answer = task.Result().result;
      if (answer.result_code == 1) self->SaveCurrentTimeServer(answer.server_time);
      self->lastAutoSyncTime = Time().RealTime();
    }
    if (callback) callback(isAnswered);
  };
  ParseCloudClient::CallCloudFunctionAsync<SyncTimeResult>("GetTimeServer", {})->ContinueWith(take);
}

void GlobalService::AutoSyncTime() {
  const double now = Time().RealTime();
  if (!isInitial_ || now - lastAutoSyncTime <= ConfigManager::Instance()->configs->COFF_UPDATE_TIME_SERVER)
    return;
  // Set before the answer comes, so that calls made meanwhile don't send more requests. After a
  // failure the full interval has to pass again.
  lastAutoSyncTime = now;
  SyncTimeServerProcess();
}
