/*
 * Reads and writes numbers and walks through UTF-8 one character at a time. ParseInt and
 * ParseNumber share Parse, the shortest forms of ToText share Shortest; they rest on
 * std::from_chars and std::to_chars, which ignore the locale. The text functions take characters
 * off with TakeCharacter and put them back with AddCharacter. Both put U+FFFD in place of what is
 * broken, so bad input doesn't stop them.
 */
#include "engine/data/text.h"

#include <unicase.h>
#include <unistr.h>

#include <charconv>

namespace engine {
namespace {

constexpr char32_t kBroken = 0xFFFD;

// Takes the first character off a text that isn't empty. A broken byte reads as U+FFFD.
char32_t TakeCharacter(std::string_view& utf8) {
  ucs4_t character = 0;
  const int length = u8_mbtoucr(&character, reinterpret_cast<const uint8_t*>(utf8.data()), utf8.size());
  // Steps over one byte even where no character could be read; otherwise the loops that call this
  // would never end.
  utf8.remove_prefix(length > 0 ? length : 1);
  return length > 0 ? char32_t(character) : kBroken;
}

void AddCharacter(std::string& utf8, char32_t character) {
  uint8_t bytes[6];
  int length = u8_uctomb(bytes, character, sizeof bytes);
  if (length <= 0) length = u8_uctomb(bytes, kBroken, sizeof bytes);
  utf8.append(reinterpret_cast<const char*>(bytes), length);
}

// Letter by letter, so that the number of letters stays: a rule may count them.
std::string Convert(std::string_view utf8, char firstLetter, ucs4_t (*convert)(ucs4_t)) {
  std::string result;
  result.reserve(utf8.size());
  while (!utf8.empty()) {
    const char first = utf8[0];
    if (first & 0x80) {
      AddCharacter(result, convert(TakeCharacter(utf8)));
    } else {
      // ASCII needs no library call: the bit 0x20 is all that parts A, 0x41, from a, 0x61.
      result += first >= firstLetter && first < firstLetter + 26 ? char(first ^ 0x20) : first;
      utf8.remove_prefix(1);
    }
  }
  return result;
}

template <class T>
std::optional<T> Parse(std::string_view text) {
  text = Trim(text);
  // from_chars knows no leading plus. In "+-5" it stays, so that the text fails instead of reading
  // as -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T value;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The second test refuses a rest, as in "12abc"; an empty text or a number out of range is an
  // error already.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

template <class T>
std::string Shortest(T value) {
  // Catches -0 too, which would otherwise keep its sign.
  if (value == 0) return "0";
  char buffer[64];
  // A plain number as long as a person would write it so.
  const T size = std::abs(value);
  // So 1e-5 becomes "0.00001", but 1e15 becomes "1e+15". NaN fails both comparisons and takes the
  // general form.
  const auto format =
      size >= T(1e-5) && size < T(1e15) ? std::chars_format::fixed : std::chars_format::general;
  return {buffer, std::to_chars(buffer, std::end(buffer), value, format).ptr};
}

}  // namespace

std::optional<int64_t> ParseInt(std::string_view text) {
  return Parse<int64_t>(text);
}

std::optional<double> ParseNumber(std::string_view text) {
  const std::optional<double> value = Parse<double>(text);
  // from_chars also accepts "inf" and "nan", which are no numbers here.
  return value && std::isfinite(*value) ? value : std::nullopt;
}

std::string ToText(double value) {
  return Shortest(value);
}
std::string ToText(float value) {
  return Shortest(value);
}

std::string ToText(double value, int decimals) {
  char buffer[400];  // the largest number has 309 digits before its point
  // A sign, 309 digits, a point and 60 places make 371 characters, which the buffer holds.
  decimals = std::clamp(decimals, 0, 60);
  std::string text(buffer,
                   std::to_chars(buffer, std::end(buffer), value, std::chars_format::fixed, decimals).ptr);
  // -0.001 with two places comes out as "-0.00"; the sign goes where nothing but zeros is left.
  if (text.starts_with('-') && text.find_first_not_of("-0.") == text.npos) text.erase(0, 1);
  return text;
}

std::string ToLower(std::string_view utf8) {
  return Convert(utf8, 'A', uc_tolower);
}
std::string ToUpper(std::string_view utf8) {
  return Convert(utf8, 'a', uc_toupper);
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
  while (!a.empty() && !b.empty()) {
    const char32_t left = TakeCharacter(a), right = TakeCharacter(b);
    // The capital decides: some letters have two small forms.
    if (left != right && uc_toupper(left) != uc_toupper(right)) return false;
  }
  return a.empty() && b.empty();
}

size_t LengthUtf16(std::string_view utf8) {
  // A character above U+FFFF takes two units, so the letter a and an emoji count 3.
  size_t length = 0;
  while (!utf8.empty()) length += TakeCharacter(utf8) > 0xFFFF ? 2 : 1;
  return length;
}

bool IsValidUtf8(std::string_view bytes) {
  // u8_check answers with the place of the first broken unit, or null when there is none.
  return !u8_check(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
}

void ToUtf32(std::string_view utf8, std::u32string& into) {
  into.clear();
  into.reserve(utf8.size());
  while (!utf8.empty()) into += TakeCharacter(utf8);
}
std::u32string ToUtf32(std::string_view utf8) {
  std::u32string text;
  ToUtf32(utf8, text);
  return text;
}

std::string ToUtf8(std::u32string_view text) {
  std::string utf8;
  utf8.reserve(text.size());
  for (const char32_t character : text) AddCharacter(utf8, character);
  return utf8;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(kBlanks);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> parts;
  for (size_t start = 0;;) {
    const size_t end = text.find(separator, start);
    // After the last separator end is npos; the count is then far too large and substr cuts it to
    // the rest.
    parts.emplace_back(text.substr(start, end - start));
    if (end == text.npos) return parts;
    start = end + 1;
  }
}

}  // namespace engine
