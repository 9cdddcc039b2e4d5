/*
 * Lets a tester read and change the game's A/B tests by hand and have the changes hold from the
 * next start on. BuildExperimentsPage draws the tool page from one GM_ABTest object: Select picks
 * a test, Focus, Edit and the state choice write into its model, and Apply or ApplyAndClear saves
 * the configuration before the game quits. The preference kHasChosenOptions marks a configuration
 * set by hand, until ReloadRemoteConfig takes the mark away. Clicks on a test, an option or a list
 * have the page rebuilt by a later call, not on the spot.
 */
#include "devtools/pages/gm_ab_test.h"

#include "base/game_const.h"
#include "base/preference_keys.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "devtools/console/layout.h"
#include "devtools/pages/page_pieces.h"
#include "devtools/panel/tool_pages.h"
#include "devtools/panel/wipe.h"
#include "engine/data/colour.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"

using Framework::Layout;
using Orvane::Utils::GeoLocationManager;

bool GM_ABTest::IsManualSetConfigFB() {
  return preferences().GetInt(PreferenceKey::kHasChosenOptions, -1) == 1;
}

AbTestList GM_ABTest::Tests() {
  // Copies the list but not the tests, which are shared pointers: sorting leaves the source in its
  // order, while edits reach the models themselves.
  AbTestList tests = *ConfigManager::Instance()->configsFrb->GetListAllAbtest();
  std::ranges::stable_sort(tests, {}, [](const auto& test) { return ToLower(test->abName); });
  return tests;
}

// A test in focus for new players passes by those who were here before it.
std::string GM_ABTest::WhomFor(const AbTestModel& test) {
  if (test.applyFor != "newuser") return "For everybody";
  const bool isOne = preferences().GetInt(AbtestController::NEWUSERFOCUS) == 1;
  return isOne ? "For new players, and you count as one"
               : "For new players: \"Apply and clear\" makes you one";
}

void GM_ABTest::Apply() {
  FireBaseConfigManager::Instance()->GM_SaveCurrentConfig();
  preferences().SetInt(PreferenceKey::kHasChosenOptions, 1);
  preferences().Save();
  EmptyDatabase();
}

void GM_ABTest::ApplyAndClear() {
  FireBaseConfigManager::Instance()->GM_SaveCurrentConfig();
  // What is handed to the wipe to be kept: the mark, and those of the three texts below that
  // aren't empty. They are read only after the configuration has been saved, so they are as the
  // save left them.
  Json kept = Json::Object({{PreferenceKey::kHasChosenOptions, 1}});
  for (const char* const key : {FireBaseConfigManager::CONFIG_FIREBASE_LOCAL, GameConst::LAST_GAME_VERSION,
                                GeoLocationManager::kForced}) {
    const std::string text = preferences().GetText(key);
    if (!text.empty()) kept.Set(key, text);
  }
  WipePlayer(std::move(kept));
}

void GM_ABTest::ReloadRemoteConfig() {
  preferences().SetInt(PreferenceKey::kHasChosenOptions, -1);
  preferences().Save();
}

void GM_ABTest::Select(const std::shared_ptr<AbTestModel>& test) {
  model = test;
  list = List::Data;
  // The option is the controller's, not the model's focusOp; with no test the last chosenOption
  // stays.
  if (test) chosenOption = AbtestController::Instance()->GetOptionAb(test->GetAbName());
}

void GM_ABTest::Focus(int option) {
  LogInfo("Before: " + std::to_string(model->focusOp));
  // Both are set: chosenOption lights the button on the page, focusOp is the change in the model.
  // -1 means outside the test.
  chosenOption = model->focusOp = option;
  LogInfo("After: " + std::to_string(model->focusOp));
}

std::vector<std::string> GM_ABTest::Rows() const {
  std::vector<std::string> rows;
  switch (list) {
    case List::Data: return model->listData;
    case List::Events: return model->eventName;
    case List::Percents:
      for (const int percent : model->percentOps) rows.push_back(std::to_string(percent));
      return rows;
    case List::Json: return {model->dataJsonStr};
  }
  return rows;
}

void GM_ABTest::Edit(size_t row, const std::string& text) {
  if (row >= Rows().size()) return;
  switch (list) {
    case List::Data: model->listData[row] = text; break;
    case List::Events: model->eventName[row] = text; break;
    case List::Percents:
      // " 25 " sets 25; a text that is no number, or lies beyond a million either way, leaves the
      // old share. The bound also makes the cast to int fit.
      if (const auto percent = ParseInt(Trim(text)); percent && std::abs(*percent) <= 1'000'000)
        model->percentOps[row] = int(*percent);
      break;
    case List::Json: model->dataJsonStr = text;
  }
}

// ---- Its page

namespace {

GM_ABTest& experimentsPage() {
  return PerRun<GM_ABTest>();
}

void AndQuit(void (*work)()) {
  work();
  Quit();
}
void ApplyToNewPlayer() {
  AskBeforeWipe("Apply, and begin anew?", [] { AndQuit(GM_ABTest::ApplyAndClear); });
}

// One for each option, and -1 for who isn't in the test.
void ShowOptions(GM_ABTest& page) {
  constexpr int kInRow = 6;
  // Option n stands at place n + 1, because -1 comes first: three options give four buttons, -1 to
  // 2. Seven options give eight buttons, in rows of six and two.
  const int count = int(page.model->percentOps.size()) + 1;
  for (int first = 0; first < count; first += kInRow) {
    const Layout::AlignToCenter row;
    for (int i = first; i < std::min(first + kInRow, count); ++i) {
      SceneObject& piece = Layout::Piece("devtools/RoundButton");
      const std::string name = std::to_string(i - 1);
      piece.SetName("Option " + name);
      Label& label = *piece.Find("Label")->Get<Label>();
      label.SetPlainText(name);
      if (i == page.chosenOption + 1) {
        piece.Get<Image>()->colour = *ParseColour("#3DE0D0");
        label.colour = *ParseColour("#0E0B1F");
      }
      piece.Get<engine::Button>()->clicked.Add(&piece, [&page, i] {
        page.Focus(i - 1);
        // Put off, since rebuilding the page at once would replace the button whose click is still
        // being handled.
        CallLater(0, RefreshToolPage);
      });
    }
  }
}

void ShowLists(GM_ABTest& page) {
  {
    const Layout::Horizontal row;
    constexpr std::pair<const char*, GM_ABTest::List> kLists[] = {{"Data", GM_ABTest::List::Data},
                                                                  {"Events", GM_ABTest::List::Events},
                                                                  {"Shares", GM_ABTest::List::Percents},
                                                                  {"JSON", GM_ABTest::List::Json}};
    for (const auto& [name, list] : kLists) {
      engine::Button& button = Layout::Button(name, [&page, list = list] {
        page.list = list;
        CallLater(0, RefreshToolPage);
      });
      if (list == page.list) button.object().Find("Label")->Get<Label>()->colour = *ParseColour("#3DE0D0");
    }
  }
  const std::vector<std::string> rows = page.Rows();
  if (rows.empty()) Layout::Text("This list is empty.");
  for (size_t i = 0; i < rows.size(); ++i) {
    const bool isLong = page.list == GM_ABTest::List::Data || page.list == GM_ABTest::List::Json;
    // Rows are numbered like the option buttons, from 0; the button -1 has no row.
    const std::string name =
        page.list == GM_ABTest::List::Json ? "For all options" : "Option " + std::to_string(i);
    if (!isLong) Layout::Text(name);
    InputField& field = isLong ? PagePieces::LongField(name, rows[i]) : Layout::Field("", rows[i]);
    // Only the row number is kept, so Edit writes to the list that page.list names at that time;
    // the buttons that change it have the page rebuilt.
    field.changed.Add(&field, [&page, i](const std::string& text) { page.Edit(i, text); });
  }
}

void ShowTest(GM_ABTest& page) {
  const AbTestModel& test = *page.model;
  const auto state = std::ranges::find(GM_ABTest::Ab_State, test.state);
  const int place = state == GM_ABTest::Ab_State.end() ? -1 : int(state - GM_ABTest::Ab_State.begin());
  LogInfo("index: " + std::to_string(place) + "  " + test.state + "  " + test.abName);
  Layout::Text(GM_ABTest::WhomFor(test) + ". Drawn for " + std::to_string(test.percentUserAb) +
               "% while it runs.");
  Layout::Choice({GM_ABTest::Ab_State.begin(), GM_ABTest::Ab_State.end()}, place,
                 [&page](int chosen) { page.model->state = GM_ABTest::Ab_State[size_t(chosen)]; });
  Layout::Text("The option that holds, or will");
  ShowOptions(page);
  ShowLists(page);
}

void BuildExperimentsPage() {
  GM_ABTest& page = experimentsPage();
  if (GM_ABTest::IsManualSetConfigFB())
    PagePieces::WhatIsOn("Set by hand: nothing from afar counts", "Reload from afar, quits",
                         [] { AndQuit(GM_ABTest::ReloadRemoteConfig); });
  const AbTestList tests = GM_ABTest::Tests();
  if (tests.empty())
    return void(Layout::Text("There is no experiment. Files on the tab \"Switches\" bring some."));
  // Compares pointers: the test chosen before stays while the configuration still holds it,
  // otherwise the first by name is taken. The list can't be empty here, as that case has returned
  // above.
  if (std::ranges::find(tests, page.model) == tests.end()) page.Select(tests.front());
  std::vector<std::string> names;
  for (const auto& test : tests) names.push_back(test->abName);
  const auto chosen = std::ranges::find(tests, page.model) - tests.begin();
  // The list of tests is copied into the function, so the index chosen fits the names shown here.
  Layout::Choice(names, int(chosen), [&page, tests](int test) {
    page.Select(tests[size_t(test)]);
    CallLater(0, RefreshToolPage);
  });
  ShowTest(page);
  Layout::Title("From the next start on");
  // A test for new players passes by someone who isn't one, so then the main button is the one
  // that clears, and plain "Apply" moves to the row below.
  const bool needsNew =
      page.model->applyFor == "newuser" && preferences().GetInt(AbtestController::NEWUSERFOCUS) != 1;
  const auto apply = [] { AndQuit(GM_ABTest::Apply); };
  needsNew ? PagePieces::MainButton("Apply and clear", ApplyToNewPlayer)
           : PagePieces::MainButton("Apply", apply);
  const Layout::Horizontal row;
  needsNew ? Layout::Button("Apply", apply) : Layout::Button("Apply and clear", ApplyToNewPlayer);
  Layout::Button("Exit", [] { Quit(); });
}

// The note is added only once the page has been, and its text is empty unless the configuration is
// set by hand.
[[maybe_unused]] const bool hasExperimentsPage =
    AddToolPage({"Experiments", "Their options, by hand", BuildExperimentsPage}) &&
    AddPanelNote(
        {[] { return std::string(GM_ABTest::IsManualSetConfigFB() ? "Set by hand" : ""); }, "Experiments"});

}  // namespace
