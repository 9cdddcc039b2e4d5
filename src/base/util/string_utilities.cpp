/*
 * Cuts texts into pieces or lines, reads numbers and replaces letters, all without changing what
 * is passed in. The pieces are views into the caller's text, found as the iterator is advanced,
 * while the other functions return strings or numbers of their own. Accented letters are exchanged
 * as whole code points in UTF-32, quotes as bytes in UTF-8.
 */
#include "base/util/string_utilities.h"

#include "engine/data/text.h"

using namespace engine;

TextPieces::Iterator& TextPieces::Iterator::operator++() {
  const auto& [text, separator, showEmpty] = *pieces_;
  while (!isLast_) {
    const size_t end = text.find(separator, next_);
    isLast_ = end == text.npos;
    piece_ = text.substr(next_, end - next_);
    // Tells a text without a separator from an empty rest: "" gives one empty piece, while "a,"
    // gives just "a", even with showEmpty.
    const bool isWhole = isLast_ && next_ == 0;
    next_ = end + 1;
    if (!piece_.empty() || isWhole || (showEmpty && !isLast_)) return *this;
  }
  isOver_ = true;
  return *this;
}

std::vector<std::string> StringExtensionMethods::GetLines(std::string_view text, bool removeEmptyLines) {
  std::vector<std::string> lines;
  while (true) {
    const size_t end = text.find_first_of("\r\n");
    if (end != 0 || !removeEmptyLines) lines.emplace_back(text.substr(0, end));
    if (end == text.npos) break;
    text.remove_prefix(end + (text.substr(end).starts_with("\r\n") ? 2 : 1));
  }
  // The last turn of the loop adds the rest even when it is empty, so back() is there, and an
  // empty rest goes here.
  if (removeEmptyLines && lines.back().empty()) lines.pop_back();
  return lines;
}

int32_t StringUtility::ToInt(std::string_view text) {
  const int64_t value = ParseInt(text).value_or(0);
  // 3000000000 doesn't survive the cast to 32 bits, so it becomes 0 and not a wrapped number.
  return value == int32_t(value) ? int32_t(value) : 0;
}

std::string StringExtensions::StripVietnameseAccent(std::string_view text) {
  // Built once, at the first call. A letter that is in no row stays as it is.
  static const std::unordered_map<char32_t, char32_t> plain = [] {
    constexpr std::pair<char32_t, std::string_view> kRows[] = {{'a', "áàạảãâấầậẩẫăắằặẳẵ"},
                                                               {'A', "ÁÀẠẢÃÂẤẦẬẨẪĂẮẰẶẲẴ"},
                                                               {'e', "éèẹẻẽêếềệểễ"},
                                                               {'E', "ÉÈẸẺẼÊẾỀỆỂỄ"},
                                                               {'o', "óòọỏõôốồộổỗơớờợởỡ"},
                                                               {'O', "ÓÒỌỎÕÔỐỒỘỔỖƠỚỜỢỞỠ"},
                                                               {'u', "úùụủũưứừựửữ"},
                                                               {'U', "ÚÙỤỦŨƯỨỪỰỬỮ"},
                                                               {'i', "íìịỉĩ"},
                                                               {'I', "ÍÌỊỈĨ"},
                                                               {'d', "đ"},
                                                               {'D', "Đ"},
                                                               {'y', "ýỳỵỷỹ"},
                                                               {'Y', "ÝỲỴỶỸ"}};
    std::unordered_map<char32_t, char32_t> map;
    for (const auto& [base, accented] : kRows) {
      for (const char32_t letter : ToUtf32(accented)) map[letter] = base;
    }
    return map;
  }();
  std::u32string letters = ToUtf32(text);
  for (char32_t& letter : letters) {
    // No key of the table is ASCII, so these need no lookup.
    if (letter < 0x80) continue;
    if (const auto found = plain.find(letter); found != plain.end()) letter = found->second;
  }
  return ToUtf8(letters);
}

std::string StringExtensions::StripWhiteSpace(std::string_view text) {
  std::string stripped(text);
  std::erase(stripped, ' ');
  return stripped;
}

std::string StringExtensions::PlainQuotes(std::string_view text) {
  std::string plain(text);
  // Each of these curly quotes takes three bytes in UTF-8, hence the 3 in the replacement below.
  for (const auto& [curly, straight] :
       {std::pair("\u2018", "'"), {"\u2019", "'"}, {"\u201C", "\""}, {"\u201D", "\""}}) {
    for (size_t at = 0; (at = plain.find(curly, at)) != std::string::npos; ++at)
      plain.replace(at, 3, straight);
  }
  return plain;
}
