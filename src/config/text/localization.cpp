/*
 * Holds the game's texts in all loaded languages and answers Get with the one for a key. Load
 * reads the main tab-separated table and, the first time, chooses the language; TextSheet::Add
 * merges further CSV texts in the background. Both put a new map in place of the old one and never
 * change a map in use. SetLanguage only moves the column that is read, then tells listeners and
 * the interface. TextIn works on a table of its own and leaves the loaded one alone.
 */
#include "config/text/localization.h"

#include "base/bus/message_bus.h"
#include "config/files/game_setting_initial.h"
#include "config/text/text_sheet.h"
#include "engine/data/text.h"
#include "engine/draw/font.h"
#include "engine/files/preferences.h"
#include "engine/ui/canvas.h"
#include "game.h"
#include "services/device.h"

namespace {

constexpr std::string_view kEnglish = "English", kPreference = "Language";

using Cells = std::vector<std::string>;
using Texts = std::unordered_map<std::string, Cells>;

// Cell i of a row belongs to languages[i]. The map is shared and constant, so a background merge
// can read it while another takes its place. current or english equal to the number of languages
// means that the table has no such column.
struct Table {
  std::vector<std::string> languages;
  std::shared_ptr<const Texts> texts = std::make_shared<Texts>();
  size_t current = 0, english = 0;
  std::string language;
  int changes = 0;
  Event<> changed;
};
Table& table() {
  return PerRun<Table>();
}

// The language in the table's name has its own forms of characters that others write too.
void ShapeTextsIn(std::string_view language) {
  constexpr std::pair<std::string_view, std::string_view> kTags[] = {{"Japanese", "ja"},
                                                                     {"Korean", "ko"},
                                                                     {"Chinese (Simplified)", "zh-Hans"},
                                                                     {"Chinese (Traditional)", "zh-Hant"},
                                                                     {"Vietnamese", "vi"},
                                                                     {"Hindi", "hi"}};
  // A language without an entry is shaped as "en".
  const auto tag = std::find_if(std::begin(kTags), std::end(kTags),
                                [&](const auto& one) { return one.first == language; });
  SetTextLanguage(tag == std::end(kTags) ? "en" : tag->second);
}

std::string WithLineBreaks(std::string text) {
  // Looks for a backslash followed by the letter n, as tables write it, and puts a real line break
  // there.
  for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
  return text;
}

// All letters but those of the markup.
std::string UpperCase(std::string_view text) {
  std::string result;
  while (!text.empty()) {
    const size_t open = std::min(text.find('<'), text.size());
    result += ToUpper(text.substr(0, open));
    // Without a closing ">" the rest of the text counts as markup and stays as it is. "a<b>c"
    // becomes "A<b>C".
    const size_t close = std::min(text.find('>', open), text.size() - 1);
    if (open < text.size()) result += text.substr(open, close - open + 1);
    text.remove_prefix(open < text.size() ? close + 1 : text.size());
  }
  return result;
}

// Tries the current language, then English where that cell is empty or absent. The English cell is
// returned even if empty; null comes only for an unknown key or a row without an English cell, and
// then Get uses its fallback.
const std::string* Find(std::string_view key) {
  const auto found = table().texts->find(std::string(key));
  if (found == table().texts->end()) return nullptr;
  const std::vector<std::string>& row = found->second;
  if (table().current < row.size() && !row[table().current].empty()) return &row[table().current];
  return table().english < row.size() ? &row[table().english] : nullptr;
}

// Cells in quotes may have commas, line breaks and doubled quotes.
std::vector<Cells> ReadCsv(std::string_view text) {
  // Starts with one row of one empty cell, so back() and the caller's front() are valid even for
  // an empty text.
  std::vector<Cells> rows(1, Cells(1));
  bool isQuoted = false;
  // Skips the UTF-8 byte order mark, which would otherwise become part of the first cell.
  for (size_t i = text.starts_with("\xEF\xBB\xBF") ? 3 : 0; i < text.size(); ++i) {
    const char c = text[i];
    std::string& cell = rows.back().back();
    const bool isDoubled = isQuoted && c == '"' && i + 1 < text.size() && text[i + 1] == '"';
    if (isDoubled) cell += text[++i];
    else if (c == '"' && (isQuoted || cell.empty())) isQuoted = !isQuoted;
    else if (isQuoted) cell += c;
    else if (c == ',') rows.back().emplace_back();
    else if (c == '\n') rows.emplace_back(1);
    else if (c != '\r') cell += c;
  }
  return rows;
}

Table ReadTable(std::string_view text) {
  Table read;
  Texts texts;
  for (const std::string& line : Split(text, '\n')) {
    std::vector<std::string> cells =
        Split(line.ends_with('\r') ? line.substr(0, line.size() - 1) : line, '\t');
    // Passes over empty lines and those without a tab. The first line that remains names the
    // languages.
    if (cells.size() < 2) continue;
    const std::string key = cells[0];
    // With the key gone, the cells line up with the languages. The key was copied before, as
    // erasing moves the cells.
    cells.erase(cells.begin());
    if (read.languages.empty()) {
      read.languages = std::move(cells);
      continue;
    }
    for (std::string& cell : cells) cell = WithLineBreaks(std::move(cell));
    // A key that comes twice keeps its last row.
    texts[key] = std::move(cells);
  }
  read.texts = std::make_shared<Texts>(std::move(texts));
  return read;
}

// Nothing where the first line names none of these languages.
std::shared_ptr<const Texts> WithAdded(const Texts& before, std::string_view csv,
                                       const std::vector<std::string>& languages) {
  const std::vector<Cells> rows = ReadCsv(csv);
  std::vector<size_t> places;  // of each column among the languages
  // An unknown name gets languages.size() as its place. With English and Korean loaded, the header
  // "key,Korean" gives 2 and 1, so the second column goes to cell 1.
  for (const std::string& name : rows.front())
    places.push_back(size_t(std::find(languages.begin(), languages.end(), Trim(name)) - languages.begin()));
  const auto isKnown = [&languages](size_t place) { return place < languages.size(); };
  // The first column holds the keys, so its heading doesn't count.
  if (std::none_of(places.begin() + 1, places.end(), isKnown)) return nullptr;
  // Works on a copy, as the map it came from may still be in use.
  const auto result = std::make_shared<Texts>(before);
  for (size_t row = 1; row < rows.size(); ++row) {
    const Cells& cells = rows[row];
    if (cells[0].empty()) continue;
    Cells& texts = (*result)[cells[0]];
    // A new or short row is filled up with empty cells, so each place below exists.
    texts.resize(std::max(texts.size(), languages.size()));
    for (size_t i = 1; i < std::min(cells.size(), places.size()); ++i) {
      // An empty cell leaves the text that was there.
      if (isKnown(places[i]) && !cells[i].empty()) texts[places[i]] = WithLineBreaks(cells[i]);
    }
  }
  return result;
}

}  // namespace

bool Localization::Load(std::string_view text) {
  Table read = ReadTable(text);
  // Returns before anything is stored, so a bad table leaves the loaded texts in use.
  if (read.languages.empty()) {
    LogError("the table of texts holds no language");
    return false;
  }
  const auto place = [&](std::string_view name) {
    return size_t(std::find(read.languages.begin(), read.languages.end(), name) - read.languages.begin());
  };
  read.english = place(kEnglish);
  // A later Load keeps the chosen language. If the new table lacks it, Find falls back to English.
  read.current = place(table().language);
  if (table().language.empty()) {
    // The first start speaks the device's language where it can.
    for (const std::string& name :
         {preferences().GetText(kPreference), device().language, std::string(kEnglish)}) {
      read.current = place(name);
      // Not in this table, so the next candidate is tried: saved choice, device language, English.
      // If none fits, the language stays empty and the next Load chooses again.
      if (read.current == read.languages.size()) continue;
      table().language = name;
      break;
    }
    ShapeTextsIn(table().language);
  }
  table().languages = std::move(read.languages);
  table().texts = std::move(read.texts);
  table().english = read.english;
  table().current = read.current;
  ++table().changes;
  return true;
}

void TextSheet::Add(std::string csv, std::function<void(bool)> done) {
  struct Work {
    std::string csv;
    std::vector<std::string> languages;
    std::shared_ptr<const Texts> before, after;
  };
  // Takes what the worker needs along, so that the worker never touches table().
  const auto work = std::make_shared<Work>(Work{std::move(csv), table().languages, table().texts, nullptr});
  const auto read = [work] { work->after = WithAdded(*work->before, work->csv, work->languages); };
  RunInBackground(read, [work, done = std::move(done)] {
    Table& t = table();
    // Another Load or Add has put in a new map. Storing this result would lose their texts, so the
    // merge starts again from the new map; done waits for that round.
    if (t.texts != work->before) return Add(std::move(work->csv), done);  // others came meanwhile
    if (work->after) t.texts = work->after, ++t.changes;
    // To take a large table apart takes long, too.
    RunInBackground([before = std::move(work->before)]() mutable { before.reset(); });
    if (work->after) {
      t.changed();
      TellInterface("OnLocalize");
    }
    // Called after listeners and interface have been told; false means that the first line named
    // no loaded language.
    done(work->after != nullptr);
  });
}

std::string Localization::TextIn(std::string_view table, std::string_view key, std::string_view language) {
  const Table read = ReadTable(table);
  const auto found = read.texts->find(std::string(key));
  // Goes by the order of wishes, not of columns: the wanted language, the device's, then English.
  // Empty cells are passed over, and without any text the key itself is the answer.
  for (const std::string_view wanted : {language, std::string_view(device().language), kEnglish}) {
    for (size_t i = 0;
         found != read.texts->end() && i < std::min(read.languages.size(), found->second.size()); ++i) {
      if (read.languages[i] == wanted && !found->second[i].empty()) return found->second[i];
    }
  }
  return std::string(key);
}

// True from the first successful Load on.
bool Localization::localizationHasBeenSet() {
  return !table().languages.empty();
}
const std::vector<std::string>& Localization::knownLanguages() {
  return table().languages;
}
const std::string& Localization::language() {
  return table().language;
}
// Counts new maps of texts: Load and a successful Add raise it, SetLanguage doesn't.
int Localization::changes() {
  return table().changes;
}
Event<>& Localization::onLocalize() {
  return table().changed;
}

void Localization::SetLanguage(std::string_view name) {
  Table& t = table();
  const auto known = std::find(t.languages.begin(), t.languages.end(), name);
  // An unknown name changes nothing and tells nobody.
  if (known == t.languages.end()) return;
  t.current = size_t(known - t.languages.begin());
  t.language = name;
  ShapeTextsIn(name);
  // The first Load of a later run looks here before it asks for the device's language.
  preferences().SetText(kPreference, name);
  // Sent after column and name are set, so a listener that calls Get already receives the new
  // language.
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::LanguageChanged, t.language));
  if (Ref<GameSettingInitial> settings = GameSettingInitial::Instance()) settings->SetupGameFont(t.language);
  t.changed();
  TellInterface("OnLocalize");
}

std::string Localization::Get(std::string_view key, bool bold, bool upperCase) {
  // A key without a text is shown as itself.
  return Get(key, key, bold, upperCase);
}

std::string Localization::Get(std::string_view key, std::string_view fallback, bool bold, bool upperCase) {
  const std::string* found = Find(key);
  std::string text = found ? *found : std::string(fallback);
  // The fallback is turned to capitals as well. The bold tags come afterwards and stay in small
  // letters.
  if (upperCase) text = UpperCase(text);
  return bold ? "<b>" + text + "</b>" : text;
}

void TellInterface(std::string_view method, const Any* argument) {
  for (SceneObject* root : RootObjects()) {
    // Reaches only roots that are active now and have a Canvas in them; one that is inactive at
    // this moment isn't told later.
    if (root->IsActiveInHierarchy() && root->GetInChildren<Canvas>()) root->Broadcast(method, argument);
  }
}
