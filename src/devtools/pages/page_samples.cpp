// The pages for test data, to be looked at: tools/shot TestPages FILE --say ShowSampleParties

#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/game_config_firebase.h"
#include "devtools/pages/live_ops_testers.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/tool_pages.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "liveops/party/party_manager.h"
#include "navigation/messages/sample_texts.h"

class TestPageSamples : public Component {
 public:
  void ShowSample() { Open("Other content"); }
  void ShowSampleContentLong();
  void ShowSampleAddresses() { Open("Addresses"); }
  void ShowSampleExperiments();
  void ShowSampleExperimentsLong();
  void ShowSampleExperimentsEmpty();
  void ShowSampleParties() { ShowParties(3, "lanterns"); }
  void ShowSamplePartiesLong() { ShowParties(30, SampleTexts::kLongTitle); }
  void ShowSamplePartiesEmpty() { ShowParties(0, ""); }
  void ShowSampleCard();
  void ShowSampleTestData() { Open("Test data"); }
  void ShowSampleNotification() { Open("A notification"); }
  void ShowSampleTables() { Open("Product tables"); }
  void ShowSampleRemote() { Open("From afar"); }

 private:
  // The panel has a sample of its own.
  static void Open(const char* page) {
    GMTool::Instance()->Open();
    CallLater(0.1, [page] { OpenToolPage(page); }, {.id = "sample page"});
  }
  static void ShowParties(int count, const std::string& name);
  static void ShowExperiments(const std::string& name, int options);
};

DESCRIBE(TestPageSamples) {
  using Samples = TestPageSamples;
  method("ShowSample", &Samples::ShowSample);
  method("ShowSampleContentLong", &Samples::ShowSampleContentLong);
  method("ShowSampleAddresses", &Samples::ShowSampleAddresses);
  method("ShowSampleExperiments", &Samples::ShowSampleExperiments);
  method("ShowSampleExperimentsLong", &Samples::ShowSampleExperimentsLong);
  method("ShowSampleExperimentsEmpty", &Samples::ShowSampleExperimentsEmpty);
  method("ShowSampleParties", &Samples::ShowSampleParties);
  method("ShowSamplePartiesLong", &Samples::ShowSamplePartiesLong);
  method("ShowSamplePartiesEmpty", &Samples::ShowSamplePartiesEmpty);
  method("ShowSampleCard", &Samples::ShowSampleCard);
  method("ShowSampleTestData", &Samples::ShowSampleTestData);
  method("ShowSampleNotification", &Samples::ShowSampleNotification);
  method("ShowSampleTables", &Samples::ShowSampleTables);
  method("ShowSampleRemote", &Samples::ShowSampleRemote);
}

void TestPageSamples::ShowSampleContentLong() {
  preferences().SetText(PreferenceKey::kForcedTheme, SampleTexts::kLongTitle);
  preferences().SetText(PreferenceKey::kTestBundles, "https://example.com/" + SampleTexts::Long());
  Open("Other content");
}

void TestPageSamples::ShowExperiments(const std::string& name, int options) {
  AbTestList& tests = *ConfigManager::Instance()->configsFrb->GetListAllAbtest();
  tests.clear();
  if (options > 0) {
    const auto test = std::make_shared<AbTestModel>();
    test->abName = name;
    test->percentOps.assign(size_t(options), 100 / options);
    test->listData.assign(size_t(options), R"({"enable": true, "idRewardTile": 106, "requiredME": 3})");
    tests.push_back(test);
  }
  Open("Experiments");
}
void TestPageSamples::ShowSampleExperiments() {
  preferences().SetInt(PreferenceKey::kHasChosenOptions, 1);
  ShowExperiments("AB_COSMETIC_SHOP", 2);
}
void TestPageSamples::ShowSampleExperimentsLong() {
  ShowExperiments(SampleTexts::kLongTitle, 14);
}
void TestPageSamples::ShowSampleExperimentsEmpty() {
  ShowExperiments("", 0);
}

void TestPageSamples::ShowParties(int count, const std::string& name) {
  using LiveOp::PartySystem::Party, LiveOp::PartySystem::PartyManager;
  GameSettingInitial::Instance()->bDevMode = true;
  if (!PartyManager::Instance()) SceneObject::Make("Parties").Add<PartyManager>();
  PartyManager& parties = *PartyManager::Instance();
  parties.Init([] { return Time().LocalNow(); });
  parties.SetCheatEnabled(count > 0);
  // The list from afar comes first.
  CallLater(0.05, [&parties, count, name] {
    for (int i = 0; i < count; ++i) {
      const std::string year = i % 2 ? "2020" : "2100";
      parties.parties.push_back(Party::ParseFromJSON(
          R"({"partyID": ")" + name + " " + std::to_string(i) + R"(", "startAt": "2020-01-01T00:00:00", "endAt": ")" + year +
          R"(-01-02T00:00:00", "features": []})"));
    }
  });
  Open("Parties");
}

void TestPageSamples::ShowSampleCard() {
  TestIngamePopup::cacheConfig() = R"({"popupId": "waltz", "title": "A night of waltzes", "content": ")" +
                                   SampleTexts::Long() + R"(", "showCloseButton": true})";
  Open("A card of news");
}
