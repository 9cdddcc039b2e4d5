/*
 * Reads colours from hex digits or from a table of names, and writes them back as hex.
 */
#include "engine/data/colour.h"

#include "engine/data/text.h"

namespace engine {
namespace {

std::map<std::string, Colour, std::less<>>& Names() {
  // Inside a function, so the table exists even when another file's static initialiser names a
  // colour first.
  static std::map<std::string, Colour, std::less<>> names{
      {"white", {1, 1, 1, 1}}, {"black", {0, 0, 0, 1}}, {"clear", {0, 0, 0, 0}}};
  return names;
}

int Digit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  // Folds upper case into lower: 'F' is 0x46 and becomes 0x66, 'f'.
  c |= 0x20;
  return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

}  // namespace

bool NameColour(std::string_view name, Colour colour) {
  Names()[std::string(name)] = colour;
  return true;
}

std::optional<Colour> ParseColour(std::string_view text) {
  text = Trim(text);
  if (!text.starts_with('#')) {
    const auto found = Names().find(text);
    return found == Names().end() ? std::nullopt : std::optional(found->second);
  }
  text.remove_prefix(1);
  if (text.size() != 3 && text.size() != 4 && text.size() != 6 && text.size() != 8) return std::nullopt;
  const size_t width = text.size() <= 4 ? 1 : 2;
  float parts[4] = {1, 1, 1, 1};
  for (size_t i = 0; i * width < text.size(); ++i) {
    // With one digit per part both read the same one, which doubles it: "#F80" gives 255, 136 and
    // 0.
    const int high = Digit(text[i * width]), low = Digit(text[i * width + width - 1]);
    if (high < 0 || low < 0) return std::nullopt;
    parts[i] = float(high * 16 + low) / 255;
  }
  return Colour{parts[0], parts[1], parts[2], parts[3]};
}

std::string ToText(Colour colour) {
  std::string text = "#";
  for (const float part : {colour.r, colour.g, colour.b, colour.a}) {
    const int byte = int(Round(Clamp01(part) * 255));
    text += "0123456789ABCDEF"[byte >> 4];
    text += "0123456789ABCDEF"[byte & 15];
  }
  // There are always nine characters here, so a final FF is full opacity, and 7 keeps the # and
  // six digits.
  if (text.ends_with("FF")) text.resize(7);
  return text;
}

}  // namespace engine
