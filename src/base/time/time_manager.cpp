/*
 * Keeps two clocks, the game's and the server's, each as a moment once told plus the seconds that
 * TimePassed has counted since. From the first frame two routines run side by side. One asks a
 * time source, sets the game's clock and waits a minute; the other looks at that clock's date at
 * the end of a frame and raises OnNewDay when it has grown. Both share lastDateCheck, which a
 * correction may lower. The server's clock is set by SaveCurrentTimeServer alone, and until then
 * its getters fall back to the device's time or to 1970.
 */
#include "base/time/time_manager.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "services/analytics_sinks.h"

DESCRIBE(TimeManager) {}

namespace {

constexpr const char* kForceSystemTime = "isCheat_ForceUseSystemTime";
constexpr double kFiveHours = 5 * 3600;

struct Forced {
  std::optional<bool> isSystemTime;
};

LocalTime ToDevice(const WrittenDate& date) {
  // A date without a zone is taken as it stands. One with an offset goes through universal time:
  // 12:00 at +02:00 is 10:00 universal, to which the device's own zone is then applied.
  if (date.zone == WrittenDate::Zone::None) return {date.ticks};
  return Time().ToLocal({date.ticks - date.offsetTicks});
}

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

}  // namespace

// ---- Sources

WorldTimeAPI::WorldTimeAPI() : GetTimeAPI(Setting("timeServiceUrl"), 16 << 10) {}

LocalTime WorldTimeAPI::HandleResponse(std::string_view response) const {
  const LocalTime now = Time().LocalNow();
  if (Trim(response).empty()) return now;
  const Json::Parsed answer = Json::Parse(response);
  const Json* const written = answer.value.Find("datetime");
  // Well-formed JSON without "datetime" passes quietly as the device's time. Only broken JSON or
  // an unreadable date gets as far as the report below.
  if (answer && !written) return now;
  const std::optional<WrittenDate> date = written ? ParseDate(written->AsText()) : std::nullopt;
  if (date) return ToDevice(*date);
  constexpr size_t kQuoted = 200;
  const std::string fault = "WorldTimeAPI response: " + std::string(response.substr(0, kQuoted)) +
                            " - error: " + (answer ? "that is no date" : answer.error);
  LogError(fault);
  analyticsSinks().crashes.recordException(fault);
  return now;
}

WorldTimeServer::WorldTimeServer() : GetTimeAPI(Setting("timePageUrl"), 1 << 20) {}

LocalTime WorldTimeServer::HandleResponse(std::string_view response) const {
  constexpr std::string_view kMarker = R"(id="serverTimeStamp" value=")";
  const size_t marker = response.find(kMarker);
  if (marker == response.npos) return Time().LocalNow();
  response.remove_prefix(marker + kMarker.size());
  // The number ends at the closing quote or at a decimal point, whichever comes first, so
  // 1700000000123.45 is read as 1700000000123.
  const std::optional<int64_t> milliseconds = ParseInt(response.substr(0, response.find_first_of("\".")));
  return milliseconds ? Time().ToLocal(FromUnixMilliseconds(*milliseconds)) : Time().LocalNow();
}

// ---- The clock

TimeManager::TimeManager() {
  SetGameTime(Time().LocalNow());
  SetUtcGameTime(Time().UtcNow());
  // Begins at today's date, so that starting up doesn't by itself count as a new day.
  lastDateCheck = gameTime.Date();
  getTimeAPIs.push_back(std::make_unique<WorldTimeAPI>());
  getTimeAPIs.push_back(std::make_unique<WorldTimeServer>());
}

void TimeManager::SetGameTime(LocalTime time) {
  // The moment and the reading of TimePassed have to change together, as GetGameTime adds the
  // difference: 12:00:00 set at reading 50 is 12:00:30 at reading 80.
  gameTime = time;
  timeSinceGotUserTime = TimePassed();
}
void TimeManager::SetUtcGameTime(UtcTime time) {
  utcGameTime = time;
  timeSinceGotUserUtcTime = TimePassed();
}

LocalTime TimeManager::GetEndOfDay() const {
  return {GameTime().Date().ticks + kTicksPerDay - kTicksPerMillisecond};
}

bool TimeManager::IsCheat_ForceUseSystemTime() {
  std::optional<bool>& known = PerRun<Forced>().isSystemTime;
  // The preference is read at the first call and then held. The setter changes both, so a switch
  // takes effect at the next round of RequestTimeService.
  if (!known) known = preferences().GetInt(kForceSystemTime) == 1;
  return *known;
}
void TimeManager::SetIsCheat_ForceUseSystemTime(bool isForced) {
  PerRun<Forced>().isSystemTime = isForced;
  preferences().SetInt(kForceSystemTime, isForced);
  preferences().Save();
}

void TimeManager::OnFirstFrame() {
  StartRoutine(CheckDatePass());
  StartRoutine(RequestTimeService());
}

Routine TimeManager::RequestTimeService() {
  while (true) {
    if (IsCheat_ForceUseSystemTime()) {
      HandleCheatLocalTimeResponse();
    } else if (const GetTimeAPI* source = SourceToAsk()) {
      HttpCall call;
      call.url = source->GetAPI();
      call.maxBytes = source->mostBytes;
      const std::shared_ptr<HttpRequest> request = SendHttp(std::move(call));
      co_await Until(request);
      if (request->error() == HttpError::None) {
        HandleLocalTimeResponse(*source, request->body());
      } else {
        LogError("TimeManager request error: " + request->errorText());
        // A failed request leaves the game's time alone and turns to the next source for the next
        // round. A body that tells no time keeps its source and sets the device's time.
        SwitchAPI();
      }
    }
    // Stands outside the branches because the loop must also pause when no source has an address;
    // it would otherwise never give way.
    co_await RealSeconds(updateInterval);
  }
}

const GetTimeAPI* TimeManager::SourceToAsk() {
  // Switching is the loop's own step, so currentAPIIndex rests on the source that is returned.
  // After a full round without an address it is back where it began.
  for (size_t tried = 0; tried < getTimeAPIs.size(); ++tried, SwitchAPI()) {
    const GetTimeAPI& source = *getTimeAPIs[size_t(currentAPIIndex)];
    if (!source.GetAPI().empty()) return &source;
  }
  return nullptr;
}

void TimeManager::HandleLocalTimeResponse(const GetTimeAPI& source, std::string_view response) {
  SetGameTime(source.HandleResponse(response));
  SetUtcGameTime(Time().ToUtc(GameTime()));
  KeepDay();
}

void TimeManager::HandleCheatLocalTimeResponse() {
  SetGameTime(Time().LocalNow());
  KeepDay();
}

// A clock that ran ahead and was put right would else miss the next midnight.
void TimeManager::KeepDay() {
  // If the clock stood on the 12th and is corrected to the 11th, the mark drops to the 11th and
  // the 12th is announced when it comes. A correction forward leaves the mark for CheckDatePass to
  // raise.
  lastDateCheck = std::min(lastDateCheck, GameTime().Date());
}

Routine TimeManager::CheckDatePass() {
  while (true) {
    co_await EndOfFrame();
    const LocalTime today = GameTime().Date();
    // A clock that was set back brings no new day, and a jump over several days raises the event
    // once.
    if (today <= lastDateCheck) continue;
    lastDateCheck = today;
    OnNewDay(GameTime());
  }
}

// ---- The server's time

LocalTime TimeManager::SaveCurrentTimeServer(int64_t javaScriptTime) {
  isGetTimeServer = true;
  // Listeners already get true from CanGetTimeServer, while the getters still count from the
  // earlier values.
  OnUpdateTimeServer();
  utcTime = FromUnixSeconds(javaScriptTime / 1000);
  serverTime = {utcTime.ticks + DeviceOffset() * kTicksPerSecond};
  serverTimeTakenAt_ = TimePassed();
  return serverTime;
}

LocalTime TimeManager::GetCurrentTimeServer() const {
  const bool isForced = preferences().GetInt("gm_tool_set_localtime") == 1;
  if (!isGetTimeServer || isForced) return Time().LocalNow();
  // The developers' shift counts here and in GetCurrentUSATimeServer, but not in
  // GetCurrentUTCTime.
  return serverTime.AddSeconds(SinceServerTime() + double(secondCheatAdd));
}
UtcTime TimeManager::GetCurrentUTCTime() const {
  // The year is checked too because the flag is set before utcTime: during the first
  // OnUpdateTimeServer it still holds 1970, and the device's time is answered.
  return isGetTimeServer && utcTime.Parts().year > 1970 ? utcTime.AddSeconds(SinceServerTime())
                                                        : Time().UtcNow();
}
UtcTime TimeManager::GetCurrentUSATimeServer() const {
  if (!isGetTimeServer || utcTime.Parts().year <= 1970) return {kUnixEpochTicks};
  return utcTime.AddSeconds(SinceServerTime() + double(secondCheatAdd) - kFiveHours);
}
LocalTime TimeManager::GetCurrentServerTimeWithTimeZone() const {
  const UtcTime now = Time().UtcNow();
  // The zone's offset is measured afresh here, whereas serverTime goes through the preference in
  // DeviceOffset.
  return {GetCurrentUTCTime().ticks + Time().ToLocal(now).ticks - now.ticks};
}
