#pragma once

#include <string>
#include <vector>

namespace kit {

// The texts of one language: all files of assets/text/English/, a key and its text a line. A text that begins
// or ends with a blank stands inside "...".
struct Language {
  struct Text {
    std::string key, text, place;  // the place: "assets/text/English/home.txt:12"
  };
  std::string name;
  std::vector<Text> texts;

  static Language Read(const std::string& folder);
};

// One line a key, one column a language. What English doesn't have is a Fault; what another lacks stays
// empty.
std::string LanguageTable(const std::vector<Language>& languages);

}  // namespace kit
