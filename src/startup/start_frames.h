#pragma once

#include <string>

// Watches how long each frame works, from the program's first to that in which the first screen opens, and
// tells the log which step takes longer than a frame of the display.
struct StartFrames {
  static void SetStep(const std::string& name);
  static void End();  // with this frame
};
