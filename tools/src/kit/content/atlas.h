#pragma once

#include <string>
#include <vector>

#include "kit/content/picture.h"

namespace kit {

inline constexpr int kPageSize = 2048;  // pixels; every device takes that much

// One packed picture with the list of what lies where.
struct AtlasPage {
  std::string name;
  Pixels pixels;
  std::string sprites;  // the text of its .json
};

// Packs the pictures onto as few pages as it can; "NAME" is the first page's name, "NAME_1" the second's. A
// picture that fits no page is a Fault.
std::vector<AtlasPage> PackAtlas(const std::string& name, const std::vector<Picture>& pictures);

}  // namespace kit
