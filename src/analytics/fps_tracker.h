#pragma once

#include <string>

// Counts the frames of a play, and reports how even they were. A log that couldn't be sent, since the game
// was closed first, goes out at the next start.
struct FPSTracker {
  static void Init();  // once, when events can be sent
  static void EnableTracker(const std::string& context);
  static void DisableTracker();
};
