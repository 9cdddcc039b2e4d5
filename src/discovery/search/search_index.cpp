/*
 * Gathers names in one string, a zero behind each, and splits them into lower-case words when the
 * index is first asked for; a word's value is its name's place in the order of adding.
 */
#include "discovery/search/search_index.h"

#include "engine/data/text.h"

void NamesToIndex::Add(std::string_view name, std::string_view secondName) {
  names_.append(name);
  if (secondName.data()) names_.append(" ").append(secondName);
  names_.push_back('\0');
}

const WordIndex& NamesToIndex::Words() {
  std::call_once(made_, [this] { MakeWords(); });
  return words_;
}

void NamesToIndex::MakeWords() {
  const std::string names = engine::ToLower(std::exchange(names_, {}));
  // If "Moon River" is the first name added, it gives "_moon" and "_river", both with value 0.
  std::string word = "_";
  int value = 0;
  for (const char letter : names) {
    if (letter && letter != ' ') {
      word += letter;
      continue;
    }
    words_.Add(word, value);
    word = "_";
    if (!letter) ++value;
  }
}
