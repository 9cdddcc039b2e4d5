#pragma once

#include <cstdlib>

#include "engine/files/files.h"

// For tests that need the songs and pictures that the game ships with.
inline void MakeGameContent() {
  const std::string make = engine::SourceAssetsFolder() + "/../tools/content >/dev/null";
  ASSERT_EQ(std::system(make.c_str()), 0) << "tools/content says why";
}
