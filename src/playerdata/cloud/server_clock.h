#pragma once

#include <functional>

#include "engine/time/date.h"
#include "engine/time/event.h"

// The clock that a player can't set: what the server told, and the time that has really passed since. Until
// the server has told its time, the device's counts.
class ServerClock {
 public:
  void SaveCurrentTimeServer(int64_t javaScriptTime);  // milliseconds since 1970
  engine::LocalTime GetCurrentTimeServer() const;
  engine::LocalTime GetCurrentTime() const;  // that, where the configuration wants it
  engine::UtcTime GetCurrentUTCTime() const;
  engine::UtcTime GetCurrentUSATimeServer() const;  // five hours earlier; 1970 while it isn't known
  engine::LocalTime GetCurrentServerTimeWithTimeZone() const;
  bool CanGetTimeServer() const { return isGetTimeServer_; }
  void TakeAnswer(int64_t javaScriptTime);  // the same, of any answer that tells it
  // Keeps the present time in the profile.
  void RoutineSaveCurrentTime();

  // Asks the server; the callback hears whether it answered.
  void SyncTimeServerProcess(std::function<void(bool)> callback = {});
  void Start() { isStarted_ = true; }  // from now on it asks by itself
  void AutoSyncTime();                 // when the last time is too long ago
  engine::Event<> OnUpdateTimeServer;  // comes before the new time holds

  int64_t secondCheatAdd = 0;   // for developers
  double lastAutoSyncTime = 0;  // real time; also that at which the game was left

 private:
  double SinceServerTime() const;

  bool isStarted_ = false;
  // The server's time as it came, in both zones, and the real time of that moment.
  bool isGetTimeServer_ = false;
  engine::UtcTime utcTime_{engine::kUnixEpochTicks};
  engine::LocalTime serverTime_;
  double realTimeSinceSync_ = 0;
};

// That of this run.
ServerClock& serverClock();
