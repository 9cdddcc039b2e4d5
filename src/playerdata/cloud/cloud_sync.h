#pragma once

#include <cstdint>
#include <functional>

struct CloudLoginResult {
  int result_code = 0;      // 1 only for data that a server has stored
  int64_t server_time = 0;  // ms since 1970
};

// Where the profile's copy in the cloud will be kept. There are no accounts yet, so nothing leaves the
// device.
struct CloudSync {
  static bool isReadySync() { return false; }
  static void ReadyForSync(bool /*force*/) {}
  static void SyncLocalData() {}
  // Answers in a later frame.
  static void SyncNewDataToServer(std::function<void(const CloudLoginResult&)> callback);
  // Tells those who wait for the player's data that it is all there.
  static void SessionStarted();
};
