#pragma once

#include <string>

// What the build says of itself.
struct GMVersionInfo {
  static std::string Version();  // "1.0.3-22"
  static std::string Mode();     // "DEV" or "RELEASE"
};
