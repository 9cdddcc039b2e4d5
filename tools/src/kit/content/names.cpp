/*
 * Turns a text into rules, one for each line that has words, and watches over names that may be
 * given once. ReadRules does the splitting and counts lines; the file and line kept in a rule let
 * Need and NameList name the place of a fault.
 */
#include "kit/content/names.h"

#include "engine/data/text.h"
#include "kit/content/fault.h"

namespace kit {

void Rule::Need(size_t count, const char* usage) const {
  if (words.size() < count) throw Fault(file, line, "\"" + kind + "\" needs: " + usage);
}

std::vector<Rule> ReadRules(const std::string& file, std::string_view text) {
  std::vector<Rule> rules;
  int number = 0;
  for (const std::string& line : engine::Split(text, '\n')) {
    // Blank and comment lines count too, so that the number fits the one in an editor.
    Rule rule{file, ++number, "", {}};
    std::string word;
    bool inside = false, quoted = false;
    const auto end = [&] {
      // `quoted` keeps "" as an empty word, which would otherwise vanish.
      if (!word.empty() || quoted) rule.words.push_back(word);
      word.clear();
      quoted = false;
    };
    for (const char c : line) {
      // Quotation marks don't end a word: ab"c d"e is the one word abc de.
      if (c == '"') {
        inside = !inside;
        quoted = true;
      } else if (!inside && c == '#') {
        break;
      } else if (!inside && (c == ' ' || c == '\t' || c == '\r')) {
        end();
      } else {
        word += c;
      }
    }
    end();
    if (inside) throw Fault(file, number, "a quotation mark is missing");
    if (rule.words.empty()) continue;
    rule.kind = rule.words.front();
    rule.words.erase(rule.words.begin());
    rules.push_back(std::move(rule));
  }
  return rules;
}

void NameList::Add(const std::string& name, const Rule& rule) {
  const auto [entry, added] = places_.try_emplace(engine::ToLower(name), rule.Place());
  if (!added)
    throw Fault(rule.file, rule.line, "the name \"" + name + "\" is given twice, first at " + entry->second);
}

}  // namespace kit
