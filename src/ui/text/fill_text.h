#pragma once

#include <string>
#include <string_view>

#include "config/text/localization.h"

// A text of the table with a value in place of its mark, or after it: FillText("657", "[song]", name).
inline std::string FillText(std::string_view key, std::string_view mark, std::string_view value) {
  std::string text = Localization::Get(key);
  const size_t at = text.find(mark);
  return at == text.npos ? text + std::string(value) : text.replace(at, mark.size(), value);
}

// A text of the table with values in place of "{0}", "{1}" and so on. What stands in a value stays as it is.
inline std::string FillText(std::string_view key, const std::vector<std::string>& values) {
  const std::string text = Localization::Get(key);
  std::string filled;
  for (size_t i = 0; i < text.size(); ++i) {
    const size_t value =
        i + 2 < text.size() && text[i] == '{' && text[i + 2] == '}' ? size_t(text[i + 1] - '0') : 99;
    if (value < values.size()) {
      filled += values[value];
      i += 2;
    } else {
      filled += text[i];
    }
  }
  return filled;
}

// A text with a number in it, as it is said or as `shown`. Where it is 1, the text of the key + "One" says
// it.
inline std::string FillCount(std::string_view key, int64_t count, const std::string& shown = "") {
  const std::string one = std::string(key) + "One";
  const bool hasOne = count == 1 && !Localization::Get(one, "", false, false).empty();
  return FillText(hasOne ? one : key, {shown.empty() ? std::to_string(count) : shown});
}

// Who is named below a song's title. Tables write "Original by NAME", which each language says in its own
// way.
inline std::string ArtistLine(std::string singer) {
  constexpr std::string_view kNobodyKnown = "Traditional";
  constexpr std::string_view kOriginal = "Original by";
  if (singer == kNobodyKnown) return Localization::Get(kNobodyKnown, singer, false, false);
  const size_t at = singer.find(kOriginal);
  if (at == singer.npos) return singer;
  singer.erase(at, kOriginal.size());
  const size_t first = singer.find_first_not_of(' ');
  return FillText("639", "[author]", first == singer.npos ? "" : singer.substr(first));
}

// The same under a small cover, where composers stand by their last name.
inline std::string ShortArtistLine(const std::string& artistId, const std::string& singer) {
  return Localization::Get("Short." + artistId, ArtistLine(singer), false, false);
}
