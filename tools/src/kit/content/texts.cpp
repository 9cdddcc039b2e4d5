#include "kit/content/texts.h"

#include <filesystem>

#include "engine/data/text.h"
#include "kit/content/fault.h"

namespace kit {

Language Language::Read(const std::string& file, std::string_view text) {
  Language language{std::filesystem::path(file).stem(), file, {}};
  std::unordered_set<std::string> keys;
  int number = 0;
  for (const std::string& line : engine::Split(text, '\n')) {
    ++number;
    if (line.empty() || line[0] == '#') continue;
    const size_t blank = line.find("  ");  // a key may have blanks of its own
    const size_t start = blank == std::string::npos ? blank : line.find_first_not_of(' ', blank);
    if (start == std::string::npos) throw Fault(file, number, "a key without a text");
    std::string key = line.substr(0, blank), value = line.substr(start);
    if (value.size() > 1 && value.front() == '"' && value.back() == '"')
      value = value.substr(1, value.size() - 2);
    if (line.find('\t') != std::string::npos) throw Fault(file, number, "a tab would end its column");
    if (!keys.insert(key).second) throw Fault(file, number, "the key " + key + " is there twice");
    language.texts.emplace_back(std::move(key), std::move(value));
  }
  return language;
}

void SortLanguages(std::vector<Language>& languages) {
  std::sort(languages.begin(), languages.end(), [](const Language& a, const Language& b) {
    return std::pair(a.name != "English", a.name) < std::pair(b.name != "English", b.name);
  });
}

std::string LanguageTable(const std::vector<Language>& languages) {
  std::unordered_map<std::string, std::vector<std::string>> rows;
  std::string table = "KEY";
  for (size_t i = 0; i < languages.size(); ++i) {
    table += "\t" + languages[i].name;
    for (const auto& [key, text] : languages[i].texts) {
      if (i > 0 && !rows.count(key))
        throw Fault(languages[i].file, "the key " + key + " has no English text");
      auto& row = rows[key];
      row.resize(languages.size());
      row[i] = text;
    }
  }
  table += "\n";
  for (const auto& [key, english] : languages.front().texts) {
    table += key;
    for (const std::string& text : rows[key]) table += "\t" + text;
    table += "\n";
  }
  return table;
}

}  // namespace kit
