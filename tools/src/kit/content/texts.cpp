/*
 * Reads the texts of a language from its folder and joins several languages into one table with
 * tabs between the columns. Language::Read checks the lines and keeps their places, which
 * LanguageTable needs for its own faults. The first language in the list decides which keys there
 * are and their order, so the list must not be empty.
 */
#include "kit/content/texts.h"

#include <filesystem>

#include "engine/data/text.h"
#include "kit/content/content.h"
#include "kit/content/fault.h"

namespace kit {

Language Language::Read(const std::string& folder) {
  if (!std::filesystem::is_directory(folder)) throw Fault(folder, "texts stand in their language's folder");
  Language language{std::filesystem::path(folder).filename(), {}};
  // Holds the keys of all files in the folder, so a key repeated in another file is found too.
  std::unordered_map<std::string, std::string> places;  // by key
  for (const std::string& file : FindTexts(folder)) {
    int number = 0;
    for (const std::string& line : engine::Split(kit::Read(file), '\n')) {
      const std::string place = file + ":" + std::to_string(++number);
      if (line.empty() || line[0] == '#') continue;
      const size_t blank = line.find("  ");  // a key may have blanks of its own
      // "play again  Once more" has the key "play again". Blanks alone behind the key count as no
      // text.
      const size_t start = blank == std::string::npos ? blank : line.find_first_not_of(' ', blank);
      if (start == std::string::npos) throw Fault(place, "a key without a text");
      std::string key = line.substr(0, blank), value = line.substr(start);
      // The size check spares a text that is a single quotation mark. Just the outer pair goes;
      // marks further in stay.
      if (value.size() > 1 && value.front() == '"' && value.back() == '"')
        value = value.substr(1, value.size() - 2);
      if (line.find('\t') != std::string::npos) throw Fault(place, "a tab would end its column");
      const auto [first, isNew] = places.try_emplace(key, place);
      if (!isNew) throw Fault(place, "the key \"" + key + "\" is given twice, first at " + first->second);
      language.texts.push_back({std::move(key), std::move(value), place});
    }
  }
  return language;
}

std::string LanguageTable(const std::vector<Language>& languages) {
  std::unordered_map<std::string, std::vector<std::string>> rows;
  std::string table = "KEY";
  for (size_t i = 0; i < languages.size(); ++i) {
    table += "\t" + languages[i].name;
    for (const auto& [key, text, place] : languages[i].texts) {
      // The first language has filled `rows` by now, so a key that isn't there is one it lacks.
      if (i > 0 && !rows.count(key)) throw Fault(place, "the key \"" + key + "\" has no English text");
      auto& row = rows[key];
      // Gives languages without this key an empty cell, which keeps the columns in line.
      row.resize(languages.size());
      row[i] = text;
    }
  }
  table += "\n";
  for (const auto& [key, english, place] : languages.front().texts) {
    table += key;
    for (const std::string& text : rows[key]) table += "\t" + text;
    table += "\n";
  }
  return table;
}

}  // namespace kit
