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

// Who is named below a song's title. Tables write "Original by NAME", which each language says in its own way.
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
