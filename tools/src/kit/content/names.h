#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace kit {

// One line of assets/names.txt: a kind of product, then its words. Blanks inside "..." belong to the word.
struct Rule {
  std::string file;
  int line = 0;
  std::string kind;
  std::vector<std::string> words;

  std::string Place() const { return file + ":" + std::to_string(line); }
  // Throws a Fault that names the line unless there are at least that many words.
  void Need(size_t words, const char* usage) const;
};

std::vector<Rule> ReadRules(const std::string& file, std::string_view text);

// The names given so far. They are the game's: letter case doesn't count, the ending does.
class NameList {
 public:
  // A name that is taken is a Fault, which tells by which line.
  void Add(const std::string& name, const Rule& rule);

 private:
  std::map<std::string, std::string> places_;
};

}  // namespace kit
