#pragma once

#include <string>
#include <utility>
#include <vector>

namespace kit {

// The texts of one language: assets/text/English.txt, a key and its text a line. A text that begins or ends
// with a blank stands inside "...".
struct Language {
  std::string name, file;
  std::vector<std::pair<std::string, std::string>> texts;

  static Language Read(const std::string& file, std::string_view text);
};

// English first, then by name.
void SortLanguages(std::vector<Language>& languages);
// One line a key, one column a language. What English doesn't have is a Fault; what another lacks stays
// empty.
std::string LanguageTable(const std::vector<Language>& languages);

}  // namespace kit
