#pragma once

#include <cstdlib>

#include "engine/files/files.h"

// For tests that need the songs and pictures that the game ships with.
inline void MakeGameContent() {
  // Once for all tests of a process.
  static const int result =
      std::system((engine::SourceAssetsFolder() + "/../tools/content >/dev/null").c_str());
  ASSERT_EQ(result, 0) << "tools/content says why";
}
