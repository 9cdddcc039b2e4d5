/*
 * Searches text for listed words by plain comparison of bytes, so case matters, and either reports
 * a match or covers it with stars.
 */
#include "base/util/bad_word_filter_service.h"

#include "engine/data/text.h"
#include "game.h"

namespace {
struct BadWords {
  std::vector<std::string> all;
};
}  // namespace

std::vector<std::string>& BadWordFilterService::GetBadWords() {
  return PerRun<BadWords>().all;
}

bool BadWordFilterService::IsContainsBadWords(std::string_view input) {
  const std::vector<std::string>& words = GetBadWords();
  return std::any_of(words.begin(), words.end(), [&](const std::string& word) {
    return !word.empty() && input.find(word) != std::string_view::npos;
  });
}

std::string BadWordFilterService::CensorBadWords(std::string_view input,
                                                 const std::vector<std::string>& badWords) {
  std::string text(input);
  for (const std::string& word : badWords) {
    // Counted in UTF-16 units while the replacement counts bytes: "né" has three bytes and gets
    // two stars.
    const std::string stars(LengthUtf16(word), censorChar);
    // An empty word is found everywhere and moves the search by nothing, so the loop would never
    // end.
    if (word.empty()) continue;
    for (size_t at = 0; (at = text.find(word, at)) != std::string::npos; at += stars.size()) {
      text.replace(at, word.size(), stars);
    }
  }
  return text;
}
