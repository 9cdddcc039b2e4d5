#pragma once

#include <cstdint>
#include <functional>

struct CloudLoginResult {
  int result_code = 0;      // 1 only for data that a server has stored
  int64_t server_time = 0;  // ms since 1970
};

// The profile's copy on a server, for who changes the profile. Without an account nothing leaves the device.
struct CloudSync {
  static bool isReadySync();  // the account has answered in this run
  // An upload is due: with the next check, or at once.
  static void ReadyForSync(bool force) {
    if (force) SyncLocalData();
  }
  static void SyncLocalData();
  // Uploads at once, and tells in a later frame what came of it.
  static void SyncNewDataToServer(std::function<void(const CloudLoginResult&)> callback);
  // Calls once what the account's other devices have sent is here; at once for a guest, and after some
  // seconds where the account doesn't answer.
  static void AfterNews(std::function<void()> then);
  // Tells those who wait for the player's data that it is all there.
  static void SessionStarted();
};
