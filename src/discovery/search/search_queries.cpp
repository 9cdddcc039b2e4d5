/*
 * Turns typed text into the words a search asks for. SearchQueries makes spaces of underscores,
 * lets SuggestByWord put the apostrophe into short forms such as "dont", and splits the result at
 * spaces. The first word then goes in front once more with "_" before it, the mark of a word's
 * beginning.
 */
#include <unictype.h>

#include "discovery/search/song_list_search_cache.h"
#include "engine/data/text.h"

namespace {

struct ShortForm {
  std::u32string_view begin, end;  // between them stands one character, or none
};
constexpr ShortForm kShortForms[] = {{U"can", U"t"},  {U"couldn", U"t"}, {U"don", U"t"},
                                     {U"you", U"re"}, {U"let", U"s"},    {U"what", U"s"},
                                     {U"that", U"s"}, {U"i", U"m"},      {U"it", U"s"}};

bool IsOfWord(char32_t c) {
  return c == U'_' || uc_is_alnum(c);
}

// Where the short form that begins at a place ends, or none.
size_t EndOfShortForm(std::u32string_view text, size_t at, const ShortForm& form) {
  if (text.substr(at, form.begin.size()) != form.begin || (at > 0 && IsOfWord(text[at - 1])))
    return text.npos;
  // One character between the parts is tried before none. In "can two" the "t" fits after the
  // space, but "w" follows it, so this is no short form.
  for (size_t between = 2; between-- > 0;) {
    const size_t last = at + form.begin.size() + between, end = last + form.end.size();
    if (last > text.size() || text.substr(last, form.end.size()) != form.end) continue;
    if (between && text[last - 1] == U'\n') continue;
    if (end == text.size() || !IsOfWord(text[end])) return end;
  }
  return text.npos;
}

}  // namespace

std::string SuggestByWord(std::string_view wordInput) {
  // In UTF-32 a curly apostrophe is one character, not three bytes, so it fits the single place
  // between the parts.
  std::u32string text = engine::ToUtf32(engine::ToLower(wordInput));
  for (const ShortForm& form : kShortForms) {
    for (size_t at = text.find(form.begin); at != text.npos; at = text.find(form.begin, at + 1)) {
      const size_t end = EndOfShortForm(text, at, form);
      if (end == text.npos) continue;
      const std::u32string full = std::u32string(form.begin) + U"'" + std::u32string(form.end);
      text.replace(at, end - at, full);
      // The next look begins right behind the new text: "dont" at 0 grows to five characters, at
      // becomes 4 and find starts from 5.
      at += full.size() - 1;
    }
  }
  return engine::ToUtf8(text);
}

std::vector<std::string> SearchQueries(std::string_view text, bool keepsEmpty) {
  std::string words(text);
  std::replace(words.begin(), words.end(), '_', ' ');
  std::vector<std::string> queries = engine::Split(SuggestByWord(words), ' ');
  if (!keepsEmpty) std::erase(queries, "");
  if (!queries.empty()) queries.insert(queries.begin(), "_" + queries.front());
  return queries;
}
