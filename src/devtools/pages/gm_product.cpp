/*
 * Fetches song, pack and text tables from a spreadsheet, tries them, and puts them into the
 * running game. Check gets the list of sheets and Choose asks for one entry; the answers arrive
 * later and leave their tables in the members, from which Append installs them. The button's text
 * doubles as the state: while it is "close", nothing is ready for use. Reset raises question_, so
 * that answers to earlier questions are dropped when they come.
 */
#include "devtools/pages/gm_product.h"

#include "base/util/string_utilities.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/files/game_setting_initial.h"
#include "config/text/text_sheet.h"
#include "devtools/console/layout.h"
#include "devtools/pages/page_pieces.h"
#include "devtools/pages/sheets.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/tool_pages.h"
#include "engine/data/colour.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"

using Framework::Layout;
using Orvane::SongManager::AlbumManager;
using Orvane::SongManager::SongListManager;

namespace {

constexpr const char *kProductPage = "Product tables", *kClose = "close",
                     *kAppendSongs = "Append to Song list", *kAddTexts = "Add to main Localize",
                     *kNoSheet = "-----------select a sheet------------", *kRed = "#FF1717",
                     *kGreen = "#22FF00";

std::string Fetched(const std::string& what, const std::string& sheet) {
  return what + sheet + " - : OK\n .......";
}

// Those that gave no song.
std::string FaultyLines(const std::string& text, const ConfigSongData& table) {
  const std::vector<std::string> lines = StringExtensionMethods::GetLines(text, true);
  // One line is the heading: 12 lines with 10 records leave 1 fault. The counts are made signed
  // first, so that an empty text gives a number below zero and not a huge one.
  const int64_t faults = int64_t(lines.size()) - 1 - int64_t(table.records.size());
  if (faults <= 0) return "";
  return " " + std::to_string(faults) + (faults == 1 ? " line is" : " lines are") + " no song, and left out";
}

}  // namespace

// From "pop_songdata", "pop_songpack" and "rock_songdata", Pack makes only
// "pop_songdata+pop_songpack"; a song sheet without a pack is left out, and one with two packs
// appears twice. The match minds upper and lower case. A name without an underscore counts whole
// as its first word.
std::vector<std::string> GMProduct::Entries(const std::vector<std::string>& sheets, Kind kind) {
  const auto has = [](const std::string& name, std::string_view part) {
    return name.find(part) != name.npos;
  };
  const auto firstWord = [](const std::string& name) { return name.substr(0, name.find('_')); };
  std::vector<std::string> entries;
  for (const std::string& sheet : sheets) {
    if (!has(sheet, kind == Kind::Localize ? "localize" : "songdata")) continue;
    if (kind != Kind::Pack) {
      entries.push_back(sheet);
      continue;
    }
    for (const std::string& pack : sheets) {
      if (has(pack, "songpack") && firstWord(pack) == firstWord(sheet)) entries.push_back(sheet + "+" + pack);
    }
  }
  return entries;
}

// ---- The list of sheets

void GMProduct::Reset() {
  // Makes every answer still on its way an old one. The sheets' names and the last choice are
  // kept, so entries can be listed again without a fetch and Check can return to that choice.
  ++question_;
  entries.clear();
  chosen = 0;
  isBusy = false;
  btnText = kClose;
  cf_songData = nullptr;
  cf_songPack = nullptr;
  songDataText = LocalizationData = "";
}

void GMProduct::SetKind(Kind wanted) {
  Reset();
  kind = wanted;
  entries = Entries(sheets_, kind);
  Tell(sheets_.empty() ? "" : "select one sheet u want");
}

void GMProduct::Check() {
  Reset();
  if (Setting("productSheetUrl").empty()) return Tell("No address of the sheets is set");
  isBusy = true;
  Tell("Waitting for load Sheet....");
  // A random number makes the address differ from the last one, so that a cache on the way doesn't
  // answer with an old list.
  const std::string number = std::to_string(Dice().Range(0, 100'000'000));
  Sheets::Fetch(Setting("productSheetUrl") + "?r=" + number,
                [this, question = question_](const Sheets::Answer& answer) {
                  if (question != question_) return;
                  answer.error.empty() ? TakeList(answer.text) : End(answer.error, kRed);
                });
}

void GMProduct::TakeList(const std::string& answer) {
  const Json::Parsed list = Json::Parse(answer);
  if (!list) return End("That is no list of sheets: " + list.error, kRed);
  sheets_.clear();
  for (const Json& name : list.value.items()) sheets_.push_back(name.AsText());
  if (sheets_.empty()) return End("sheet list not yet!!");
  entries = Entries(sheets_, kind);
  const auto last = std::ranges::find(entries, last_);
  if (last == entries.end()) return End("select one sheet u want");
  // Places on the page count from 1, as 0 is the line that asks to choose: the third entry has
  // index 2 and is chosen as 3. This sets isBusy again, so the page stays locked until that sheet
  // has come.
  Choose(int(last - entries.begin()) + 1);
}

// ---- One sheet

void GMProduct::Choose(int entry) {
  // Whatever was ready before is no longer offered, even if this fetch fails.
  btnText = kClose;
  chosen = std::clamp(entry, 0, int(entries.size()));
  if (chosen == 0) return End("Choose a sheet you want!");
  last_ = entries[size_t(chosen) - 1];
  isBusy = true;
  Tell("Wait....");
  if (kind == Kind::Localize) return Ask(last_, &GMProduct::TakeTexts);
  // "pop_songdata+pop_songpack" is cut at the plus: songs are asked for first, and the pack's name
  // waits in packSheet_ for TakeSongs. Without a plus the whole entry is the song sheet and no
  // pack follows.
  const size_t plus = last_.find('+');
  packSheet_ = plus == last_.npos ? "" : last_.substr(plus + 1);
  const std::string songs = last_.substr(0, plus);
  if (songs.empty()) return End("Null URL... Are you kidding me??", kRed);
  Ask(songs, &GMProduct::TakeSongs);
}

// The caller passes the method that is to take the text, so all three kinds of sheet share one
// check for old answers and errors.
void GMProduct::Ask(const std::string& sheet,
                    void (GMProduct::*take)(const std::string& sheet, const std::string& text)) {
  LogInfo("Sheet: " + sheet);
  const std::string url = Setting("productSheetUrl") + "?v=" + std::to_string(Dice().Range(0, 100'000'000)) +
                          "&s=" + EscapeUrl(sheet);
  Sheets::Fetch(url, [=, this, question = question_](const Sheets::Answer& answer) {
    if (question != question_) return;
    answer.error.empty() ? (this->*take)(sheet, answer.text) : End(answer.error, kRed);
  });
}

void GMProduct::TakeSongs(const std::string& sheet, const std::string& text) {
  songDataText = "";
  SongListManager::Read(text, [=, this, question = question_](const SongListManager::Table& table) {
    // Checked once more, since the table comes through a callback and the page may have been reset
    // meanwhile.
    if (question != question_) return;
    if (!table) return End("Parse config song data FAIL : \n" + sheet + " has no song", kRed);
    cf_songData = table;
    const std::string faults = FaultyLines(text, *table);
    if (faults.empty()) songDataText = text;  // what has a fault isn't kept
    // Tell and not End: isBusy stays on and the button stays "close" until the pack has come too,
    // so songs of a pair can't go in without it.
    if (!packSheet_.empty()) {
      Tell(Fetched("song data : url : ", sheet) + faults + "\n loading pack...", kGreen);
      return Ask(packSheet_, &GMProduct::TakePacks);
    }
    btnText = kAppendSongs;
    End(Fetched("song data : url : ", sheet) + faults, kGreen);
  });
}

void GMProduct::TakePacks(const std::string& sheet, const std::string& text) {
  const auto table = std::make_shared<ConfigSongPack>();
  const std::string fault = table->AppendConfigFromDataForCheck(text);
  // The pack is stored only after this, so a table with a fault or without content never reaches
  // Append.
  if (!fault.empty() || table->isEmpty())
    return End("Parse config song pack FAIL : \n" + (fault.empty() ? "null content in Sheet" : fault), kRed);
  cf_songPack = table;
  btnText = kAppendSongs;
  End(Fetched("song pack url: ", sheet), kGreen);
}

void GMProduct::TakeTexts(const std::string& sheet, const std::string& text) {
  LocalizationData = text;
  // The text isn't examined here; whether its first line names a language turns out in Append.
  btnText = kAddTexts;
  End(Fetched("Localize : url : ", sheet), kGreen);
}

// ---- Into the game

void GMProduct::Append(std::function<void()> done) {
  if (isBusy) return;
  // Shared by both ways to succeed. The message can still name the sheet because Reset leaves
  // last_ alone, and done comes last, as it may close the page.
  const auto end = [this, done = std::move(done)] {
    Reset();
    entries = Entries(sheets_, kind);
    Sheets::ShowAnew();
    Tell(last_ + " is in the game", kGreen);
    done();
  };
  if (kind == Kind::Localize) {
    if (LocalizationData.empty()) return;
    isBusy = true;
    Tell("Wait....");
    return TextSheet::Add(LocalizationData, [this, end, question = question_](bool isAdded) {
      if (question != question_) return;
      // On failure the text and the button stay as they are, so it can be tried again.
      isAdded ? end() : End("Its first line names none of the game's languages", kRed);
    });
  }
  if (!cf_songData) return;
  SongListManager::Install(cf_songData);
  // songDataText was filled only if each line gave a song; the table itself is installed either
  // way.
  SongListManager::Keep(songDataText);
  if (cf_songPack) AlbumManager::Install(cf_songPack);
  end();
}

void GMProduct::Tell(const std::string& text, const char* colour) const {
  GMTool::Instance()->Panel().Tell(text, colour);
  // An answer can come after the tester has gone to another page, hence a refresh only if this one
  // is open.
  CallLater(0, [] { RefreshIfOpen(kProductPage); }, {.id = "product tables"});
}
void GMProduct::End(const std::string& text, const char* colour) {
  isBusy = false;
  Tell(text, colour);
}

// ---- Its page

namespace {

void ClosePage() {
  GMTool::Instance()->Panel().TakeBack();
}

void PressMain(GMProduct& page) {
  if (page.btnText == kClose) return ClosePage();
  page.Append([] {
    ClosePage();
    GMTool::Instance()->Back();
  });
}

void BuildProductPage() {
  GMProduct& page = PerRun<GMProduct>();
  if (page.HasNoSheets()) {
    const Layout::SetColor red(*ParseColour(kRed));
    Layout::Text("Click Reset for get Sheet's list");
  }
  // The order of these names must be that of Kind, because the chosen place is cast to it.
  Layout::Choice({"Songs with their packs", "Songs", "Texts"}, int(page.kind),
                 [&page](int kind) { page.SetKind(GMProduct::Kind(kind)); });
  std::vector<std::string> names = {kNoSheet};
  names.insert(names.end(), page.entries.begin(), page.entries.end());
  {
    // Locked while an answer is due: Choose doesn't raise question_, so two of its answers
    // couldn't be told apart. Check stays free, as it resets first.
    const Layout::GUIEnabled canChoose(!page.isBusy && !page.entries.empty());
    Layout::Choice(names, page.chosen, [&page](int entry) { page.Choose(entry); });
  }
  const auto check = [&page] { page.Check(); };
  const auto use = [&page] { PressMain(page); };
  // Until something is ready, Check is the main button and close the small one; then the main one
  // puts the table into the game.
  const bool hasNothing = page.btnText == kClose;
  hasNothing ? PagePieces::MainButton("Check", check) : PagePieces::MainButton(page.btnText, use);
  hasNothing ? Layout::Button(page.btnText, use) : Layout::Button("Check", check);
  Layout::Text("Texts stay until the game ends, and so do packs. " +
               std::string(GameSettingInitial::Instance()->bDevMode
                               ? "So do songs in developer mode, which reads no kept list."
                               : "Songs stay until the address of the players' list changes."));
}

[[maybe_unused]] const bool hasProductPage =
    AddToolPage({kProductPage, "Songs, packs and texts from sheets", BuildProductPage});

}  // namespace
