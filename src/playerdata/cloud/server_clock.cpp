/*
 * Keeps a moment told by the server next to the reading of the real-time counter at which it came,
 * and answers questions about the time by adding what the counter has gained since. Answers enter
 * through SaveCurrentTimeServer, which also writes the time into the profile. AutoSyncTime asks
 * for a new one once the configured wait is over and Start was called; the pause step calls it on
 * return. Before the first answer the getters fall back to the device's clock, or to 1970 for the
 * one five hours back.
 */
#include "playerdata/cloud/server_clock.h"

#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "game.h"
#include "playerdata/cloud/parse_cloud_client.h"
#include "playerdata/player_data_service.h"

namespace {

constexpr double kFiveHours = 5 * 3600;

// Seconds from universal to the player's time, kept from the first time that it is asked for.
int DeviceOffset() {
  constexpr const char* kTimeZone = "time_zone";
  int offset = preferences().GetInt(kTimeZone, -1);
  if (offset < 0) {
    const UtcTime now = Time().UtcNow();
    offset = int((Time().ToLocal(now).ticks - now.ticks) / kTicksPerSecond);
    preferences().SetInt(kTimeZone, offset);
  }
  return offset;
}

bool IsDeviceTimeForced() {
  return preferences().GetInt("gm_tool_set_localtime") == 1;
}

void KeepServerTime(LocalTime time) {
  const auto player = PlayerDataService::Instance();
  player->SetCurrentGameTimeSyncData(time.ticks);
  player->GetPlayerData().NeedSaveOnly();
}

// A player who was away for long gets the time anew.
[[maybe_unused]] const bool serverClockPauses = AddPauseStep([](bool paused) {
  // Leaving overwrites the stamp, so what AutoSyncTime measures on return is the time away, not
  // the time since the last answer.
  if (paused)
    serverClock().lastAutoSyncTime = Time().RealTime();
  else
    serverClock().AutoSyncTime();
});

}  // namespace

ServerClock& serverClock() {
  return PerRun<ServerClock>();
}

void ServerClock::SaveCurrentTimeServer(int64_t javaScriptTime) {
  if (javaScriptTime < 1) return;
  isGetTimeServer_ = true;
  OnUpdateTimeServer();
  // Whole seconds only: 1700000000999 becomes 1700000000. The three values belong together, since
  // SinceServerTime counts from this moment for both zones.
  utcTime_ = FromUnixSeconds(javaScriptTime / 1000);
  serverTime_ = {utcTime_.ticks + DeviceOffset() * kTicksPerSecond};
  realTimeSinceSync_ = Time().RealTime();
  KeepServerTime(serverTime_);
}

void ServerClock::TakeAnswer(int64_t javaScriptTime) {
  if (javaScriptTime < 1) return;
  SaveCurrentTimeServer(javaScriptTime);
  lastAutoSyncTime = Time().RealTime();
}

void ServerClock::RoutineSaveCurrentTime() {
  KeepServerTime(GetCurrentTimeServer());
}

double ServerClock::SinceServerTime() const {
  return Time().RealTime() - realTimeSinceSync_;
}

LocalTime ServerClock::GetCurrentTimeServer() const {
  if (!isGetTimeServer_ || IsDeviceTimeForced()) return Time().LocalNow();
  return serverTime_.AddSeconds(SinceServerTime() + double(secondCheatAdd));
}
LocalTime ServerClock::GetCurrentTime() const {
  return ConfigManager::Instance()->configs->IS_SERVER_TIME ? GetCurrentTimeServer() : Time().LocalNow();
}
UtcTime ServerClock::GetCurrentUTCTime() const {
  return isGetTimeServer_ && utcTime_.Parts().year > 1970 ? utcTime_.AddSeconds(SinceServerTime())
                                                          : Time().UtcNow();
}
UtcTime ServerClock::GetCurrentUSATimeServer() const {
  if (!isGetTimeServer_ || utcTime_.Parts().year <= 1970) return {kUnixEpochTicks};
  return utcTime_.AddSeconds(SinceServerTime() + double(secondCheatAdd) - kFiveHours);
}
LocalTime ServerClock::GetCurrentServerTimeWithTimeZone() const {
  const UtcTime now = Time().UtcNow();
  // Adds the device's present offset, not the kept one: with 09:00 local at 07:00 universal and a
  // server at 07:10, the result is 09:10.
  return {GetCurrentUTCTime().ticks + Time().ToLocal(now).ticks - now.ticks};
}

void ServerClock::SyncTimeServerProcess(std::function<void(bool)> callback) {
  const auto take = [callback = std::move(callback)](const CloudTask<Json>& task) {
    const bool isAnswered = !task.IsFaulted() && task.Result().code == 0;
    if (isAnswered) {
      const Json &answer = task.Result().result, &time = answer["server_time"];  // milliseconds since 1970
      if (!time.IsNull() && !time.IsNumber() && !ParseInt(time.AsText())) return LogError("Sync Time Error");
      const bool isKnown = answer["result_code"].AsInt() == 1;
      // A time sent as text goes in as the fallback of AsInt; a missing one becomes 0, which
      // SaveCurrentTimeServer ignores.
      if (isKnown) serverClock().SaveCurrentTimeServer(time.AsInt(ParseInt(time.AsText()).value_or(0)));
      serverClock().lastAutoSyncTime = Time().RealTime();
    }
    if (callback) callback(isAnswered);
  };
  ParseCloudClient::CallCloudFunctionAsync<Json>("GetTimeServer", {})->ContinueWith(take);
}

void ServerClock::AutoSyncTime() {
  const double now = Time().RealTime();
  if (!isStarted_ || now - lastAutoSyncTime <= ConfigManager::Instance()->configs->COFF_UPDATE_TIME_SERVER)
    return;
  // Stamped before the answer, so that further calls in the meantime don't send a second request.
  lastAutoSyncTime = now;
  SyncTimeServerProcess();
}
