// The pages for test data, to be looked at: tools/shot TestPages FILE --say ShowSampleOf=Parties, or
// ShowSampleLongOf=Parties, or ShowSampleEmptyOf=Parties.

#include "actions/action_system.h"
#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/game_config_firebase.h"
#include "devtools/pages/firebase_database_service.h"
#include "devtools/pages/gm_product.h"
#include "devtools/pages/live_ops_testers.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/tool_pages.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "liveops/party/party_manager.h"
#include "navigation/messages/sample_texts.h"
#include "playerdata/cloud/orv_passport.h"

// Puts made-up data where the developer panel's pages read it, so that a page can be looked at
// bare, with ordinary data or with overlong texts. Each way goes through ShowSampleEmptyOf, which
// empties the list of experiments, opens the panel and asks for the page 0.1 seconds later. The
// other two then run the page's filler from kPageSamples at once, before the page is built. The
// fillers write to the preferences and the shared objects of the running game, not to copies.
class TestPageSamples : public Component {
 public:
  void ShowSample() { ShowSampleEmptyOf("Other content"); }
  void ShowSampleOf(const std::string& page);
  void ShowSampleLongOf(const std::string& page);
  void ShowSampleEmptyOf(const std::string& page);
};

DESCRIBE(TestPageSamples) {
  method("ShowSample", &TestPageSamples::ShowSample);
  method("ShowSampleOf", &TestPageSamples::ShowSampleOf);
  method("ShowSampleLongOf", &TestPageSamples::ShowSampleLongOf);
  method("ShowSampleEmptyOf", &TestPageSamples::ShowSampleEmptyOf);
}

namespace {

// The filler is a plain function pointer, so a lambda in the table below can't capture anything.
struct PageSample {
  const char* page;
  void (*fill)(bool isLong);
};

std::string SampleAddress(bool isLong) {
  return "https://example.com/" + (isLong ? SampleTexts::Long() : "songs.txt");
}

void FillContent(bool isLong) {
  preferences().SetText(PreferenceKey::kForcedTheme, isLong ? SampleTexts::kLongTitle : "japan_01");
  preferences().SetText(PreferenceKey::kTestBundles, SampleAddress(isLong));
}

// Fills two of the addresses that the page lists. They start with "http", so the page offers to
// open them.
void FillAddresses(bool isLong) {
  for (const char* const key : {PreferenceKey::kGameConfigAddress, PreferenceKey::kSongAddress})
    preferences().SetText(key, SampleAddress(isLong));
}

// Shares come from integer division: two options get 100 / 2 = 50 each, fourteen get 100 / 14 = 7
// each, which makes 98 together.
void FillExperiments(bool isLong) {
  const int options = isLong ? 14 : 2;
  const auto test = std::make_shared<AbTestModel>();
  test->abName = isLong ? SampleTexts::kLongTitle : "AB_COSMETIC_SHOP";
  test->percentOps.assign(size_t(options), 100 / options);
  test->listData.assign(size_t(options), R"({"enable": true, "idRewardTile": 106, "requiredME": 3})");
  // The list belongs to the running configuration and is appended to. ShowSampleEmptyOf clears it
  // first, so samples shown one after the other don't pile up.
  ConfigManager::Instance()->configsFrb->GetListAllAbtest()->push_back(test);
  preferences().SetInt(PreferenceKey::kHasChosenOptions, 1);
}

// May be called repeatedly: a manager is made and given its clock only where there is none yet,
// while developer mode is set each time.
LiveOp::PartySystem::PartyManager& SampleParties() {
  using LiveOp::PartySystem::PartyManager;
  GameSettingInitial::Instance()->bDevMode = true;
  if (!PartyManager::Instance()) {
    SceneObject::Make("Parties").Add<PartyManager>();
    PartyManager::Instance()->Init([] { return Time().LocalNow(); });
  }
  return *PartyManager::Instance();
}

void FillParties(bool isLong) {
  SampleParties().SetCheatEnabled(true);
  // The list from afar comes first.
  CallLater(0.05, [isLong] {
    // The number in the name keeps the ids apart. Even ones end in 2100 and odd ones ended in
    // 2020, so the three short samples are two parties that still run and one that is over.
    for (int i = 0; i < (isLong ? 30 : 3); ++i) {
      const std::string name = isLong ? SampleTexts::kLongTitle : "lanterns", year = i % 2 ? "2020" : "2100";
      SampleParties().parties.push_back(
          LiveOp::PartySystem::Party::ParseFromJSON(R"({"partyID": ")" + name + " " + std::to_string(i) +
                                                    R"(", "startAt": "2020-01-01T00:00:00", "endAt": ")" +
                                                    year + R"(-01-02T00:00:00", "features": []})"));
    }
  });
}

// The text goes into the JSON unescaped, so a quotation mark in it would end the string too early.
std::string SampleNews(bool isLong) {
  return R"({"popupId": "waltz", "title": "A night of waltzes", "content": ")" +
         (isLong ? SampleTexts::Long() : "The doors open at eight") + R"(", "showCloseButton": true})";
}

// Switch turns a part over rather than on, so a second run turns it back; the ad test is set to
// true however often this runs.
void FillTestData(bool) {
  for (const auto& config : GMTool::Instance()->testConfigs) config->Switch();
  GMTool::SetShowIronSourceTest(true);
}

void FillTables(bool isLong) {
  GMProduct& page = PerRun<GMProduct>();
  page.entries = {isLong ? SampleTexts::kLongTitle + std::string("_songdata") : "demo_songdata"};
  page.chosen = 1;
  page.btnText = "Append to Song list";
  TellInPanel(isLong ? SampleTexts::Long() : "song data : url : demo_songdata - : OK");
}

void FillRemote(bool isLong) {
  Orvane::OrvSDK::StartPassport();
  ConfigManager::Instance()->configsFrb->remoteLogviewerWhiteList = {FirebaseDatabaseService::myDeviceId()};
  if (isLong) TellInPanel("It doesn't listen: " + SampleTexts::Long());
}

void FillActionLog(bool isLong) {
  using Orvane::ActionSystem::ActionSystem;
  for (int i = 0; i < (isLong ? 20 : 2); ++i)
    ActionSystem::GenerateAction(
        R"({"type": "PlaySong", "param": {"songID": ")" + (isLong ? SampleTexts::Long() : "5") + "\"}}",
        "a card of news");
}

// A name here must be the one that the page has in AddToolPage, letter for letter, since the same
// string picks the filler and opens the page.
constexpr PageSample kPageSamples[] = {
    {"Other content", FillContent},
    {"Addresses", FillAddresses},
    {"Experiments", FillExperiments},
    {"Parties", FillParties},
    {"A card of news", [](bool isLong) { TestIngamePopup::cacheConfig() = SampleNews(isLong); }},
    {"A notification",
     [](bool isLong) {
       preferences().SetText(TestLocalNotification::PREF_TEST_LOCAL_NOTI_CONFIG, SampleNews(isLong));
     }},
    {"Test data", FillTestData},
    {"Product tables", FillTables},
    {"From afar", FillRemote},
    {"Log of actions", FillActionLog},
};

// A name that isn't in the table fills nothing and reports nothing; the page is still asked for.
void FillPage(const std::string& name, bool isLong) {
  for (const PageSample& sample : kPageSamples) {
    if (name == sample.page) sample.fill(isLong);
  }
}

}  // namespace

void TestPageSamples::ShowSampleEmptyOf(const std::string& page) {
  SampleParties();
  ConfigManager::Instance()->configsFrb->GetListAllAbtest()->clear();
  GMTool::Instance()->Open();  // the panel has a sample of its own
  // The delay leaves time for the fillers, of which FillParties adds its parties after 0.05
  // seconds. The name is copied, as the caller's string may be gone by then.
  CallLater(0.1, [page] { OpenToolPage(page); }, {.id = "sample page"});
}
// The order matters: emptying after filling would take the sample experiments out again.
void TestPageSamples::ShowSampleOf(const std::string& page) {
  ShowSampleEmptyOf(page);
  FillPage(page, false);
}
void TestPageSamples::ShowSampleLongOf(const std::string& page) {
  ShowSampleEmptyOf(page);
  FillPage(page, true);
}
