#pragma once

#include <cstdint>
#include <functional>

// Asks the server for its time. TimeManager goes by it from then on, and the profile keeps it.
class ServerTimeSync {
 public:
  // Asks now; the callback hears whether the server answered.
  void SyncTimeServerProcess(std::function<void(bool)> callback = {});
  void Start() { isStarted_ = true; }       // from now on it asks by itself
  void AutoSyncTime();                      // when the last time is too long ago
  void TakeAnswer(int64_t javaScriptTime);  // of any answer that tells it: milliseconds since 1970
  void RoutineSaveCurrentTime();            // keeps the present time in the profile

  double lastAutoSyncTime = 0;  // by TimePassed

 private:
  bool isStarted_ = false;
};

// That of this run.
ServerTimeSync& serverTimeSync();
