#pragma once

#include <string>
#include <vector>

#include "kit/content/picture.h"

namespace kit {

// Pixels. Every device takes that much, and finds room for it within a frame.
inline constexpr int kPageWidth = 2048, kPageHeight = 1024;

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
