#pragma once

#include <cstdlib>

#include "engine/files/files.h"

// For tests that need the songs and pictures that the game ships with.
inline void MakeGameContent() {
  // Once for all tests of a process.
  static const int result = [] {
    setenv("ASSETS", engine::SourceAssetsFolder().c_str(), 1);  // its path may have blanks
    return std::system("\"$ASSETS/../tools/content\" >/dev/null");
  }();
  ASSERT_EQ(result, 0) << "tools/content says why";
}
