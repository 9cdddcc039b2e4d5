#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Numbers have a point on every system. Reading takes the whole text, blanks around it aside, or answers
// none; it never throws.
std::optional<int64_t> ParseInt(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);
// The shortest text that reads back as the same value: "0.1", "12", "1e+20".
std::string ToText(double value);
std::string ToText(float value);
// With exactly `decimals` places, halves to even.
std::string ToText(double value, int decimals);

// Letter case in all alphabets that have one.
std::string ToLower(std::string_view utf8);
std::string ToUpper(std::string_view utf8);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

// Length as the game's rules count it: in UTF-16 units.
size_t LengthUtf16(std::string_view utf8);
bool IsValidUtf8(std::string_view bytes);
// Broken bytes read as U+FFFD, so that any input gives a text.
std::u32string ToUtf32(std::string_view utf8);
void ToUtf32(std::string_view utf8, std::u32string& into);  // in the memory that it has
std::string ToUtf8(std::u32string_view text);

// Without the blanks at both ends.
std::string_view Trim(std::string_view text);
// Empty parts stay; an empty text gives one of them.
std::vector<std::string> Split(std::string_view text, char separator);

}  // namespace engine
