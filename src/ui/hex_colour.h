#pragma once

#include <string>
#include <string_view>

#include "engine/data/colour.h"

// Colours as settings and live events write them: six hex digits, also after "#" or "0x"; what follows them
// doesn't count. White for a blank text or one that is no colour.
inline engine::Colour HextoColor(std::string_view text) {
  if (text.starts_with('#')) {
    text.remove_prefix(1);
  } else if (text.starts_with("0x") || text.starts_with("0X")) {
    text.remove_prefix(2);
  }
  if (text.size() < 6) return {};
  return engine::ParseColour("#" + std::string(text.substr(0, 6))).value_or(engine::Colour());
}
