#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/geometry.h"

namespace engine {

// A stretch of a text with one look.
struct TextSpan {
  size_t begin = 0, end = 0;  // in bytes of the shown text
  bool bold = false, italic = false;
  float size = 0;  // 0: the text's own
  std::optional<Colour32> colour;
};

// Takes the marks out of a text: <b>, <i>, <size=30>, <color=#RRGGBB[AA]> and their ends. What is none of
// them stays as it is.
std::vector<TextSpan> ReadMarkup(std::string_view text, std::string& shown);

}  // namespace engine
