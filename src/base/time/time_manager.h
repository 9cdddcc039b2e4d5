#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/bus/singletons.h"
#include "engine/time/time_passed.h"

// A place on the internet that tells the time.
class GetTimeAPI {
 public:
  GetTimeAPI(std::string address, int64_t mostBytes) : mostBytes(mostBytes), API(std::move(address)) {}
  virtual ~GetTimeAPI() = default;
  const std::string& GetAPI() const { return API; }
  const int64_t mostBytes;  // that a sensible answer has
  // The device's time where the answer doesn't tell one.
  virtual LocalTime HandleResponse(std::string_view response) const = 0;

 private:
  std::string API;  // "" when the settings have none
};

// A service that answers {"datetime": "..."}.
class WorldTimeAPI : public GetTimeAPI {
 public:
  WorldTimeAPI();
  LocalTime HandleResponse(std::string_view response) const override;
};

// A page with a clock for people, which holds the time in milliseconds.
class WorldTimeServer : public GetTimeAPI {
 public:
  WorldTimeServer();
  LocalTime HandleResponse(std::string_view response) const override;
};

// What time it is, for the game and by its server. Either is the device's until somebody has told it, and
// goes on from there by the time that really passes. It tells when a new day of the game begins.
class TimeManager : public SingletonMonoDontDestroy<TimeManager> {
 public:
  TimeManager();

  LocalTime GameTime() const { return GetGameTime(); }
  void SetGameTime(LocalTime time);
  LocalTime GetGameTime() const { return gameTime.AddSeconds(TimePassed() - timeSinceGotUserTime); }
  UtcTime UtcGameTime() const { return GetUtcGameTime(); }
  void SetUtcGameTime(UtcTime time);
  UtcTime GetUtcGameTime() const { return utcGameTime.AddSeconds(TimePassed() - timeSinceGotUserUtcTime); }
  LocalTime GetEndOfDay() const;  // a millisecond before midnight
  Event<LocalTime> OnNewDay;

  // The device's time in place of all this, for developers.
  static bool IsCheat_ForceUseSystemTime();
  static void SetIsCheat_ForceUseSystemTime(bool isForced);

  // ---- The server's time, which no player can set

  // Milliseconds since 1970. Answers it in the player's zone.
  LocalTime SaveCurrentTimeServer(int64_t javaScriptTime);
  bool CanGetTimeServer() const { return isGetTimeServer; }
  LocalTime GetCurrentTimeServer() const;
  UtcTime GetCurrentUTCTime() const;
  UtcTime GetCurrentUSATimeServer() const;  // five hours earlier; 1970 while it isn't known
  LocalTime GetCurrentServerTimeWithTimeZone() const;
  Event<> OnUpdateTimeServer;  // comes before the new time holds
  int64_t secondCheatAdd = 0;  // for developers

  // ---- The sources of the game's time, asked in turn

  static constexpr double updateInterval = 60;  // seconds between two requests
  std::vector<std::unique_ptr<GetTimeAPI>> getTimeAPIs;
  int currentAPIIndex = 0;
  void SwitchAPI() { currentAPIIndex = (currentAPIIndex + 1) % int(getTimeAPIs.size()); }
  void HandleLocalTimeResponse(const GetTimeAPI& source, std::string_view response);
  void HandleCheatLocalTimeResponse();

  void OnFirstFrame() override;

 private:
  Routine RequestTimeService();
  const GetTimeAPI* SourceToAsk();  // none when the settings name none
  Routine CheckDatePass();
  void KeepDay();

  // Each time with the clock's own at which it was taken.
  LocalTime gameTime;
  UtcTime utcGameTime;
  double timeSinceGotUserTime = 0, timeSinceGotUserUtcTime = 0;
  LocalTime lastDateCheck;

  // The server's, in both zones.
  bool isGetTimeServer = false;
  UtcTime utcTime{kUnixEpochTicks};
  LocalTime serverTime;
  double serverTimeTakenAt_ = 0;
  double SinceServerTime() const { return TimePassed() - serverTimeTakenAt_; }
};
