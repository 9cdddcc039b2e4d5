#pragma once

#include <string>

// Watches how long each frame of the start works, and tells the log which step takes longer than a frame of
// the display.
struct StartFrames {
  static void Begin();
  static void SetStep(const std::string& name);
  static void End();
};
