#pragma once

#include <string>

#include "engine/data/math.h"

// The colours of the labels on a battle's songs.
struct LabelConfig {
  static engine::Colour GetLabelColor(const std::string& label);
};
