#pragma once

#include <string>
#include <string_view>
#include <vector>

// Finds listed words in what players write, letter by letter, inside other words too.
struct BadWordFilterService {
  static constexpr char censorChar = '*';

  // The one list. It starts empty; whoever wants words refused puts them here.
  static std::vector<std::string>& GetBadWords();
  static bool IsContainsBadWords(std::string_view input);
  // Each word becomes as many '*' as it has letters.
  static std::string CensorBadWords(std::string_view input, const std::vector<std::string>& badWords);
};
