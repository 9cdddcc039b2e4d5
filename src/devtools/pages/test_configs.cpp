/*
 * Switches news, notifications and parties between everybody's data and test data, and shows the
 * page on which a developer does so. News and notifications each keep a preference that is 1 for
 * test data, while parties ask their manager. The page's rows call the same Switch methods as the
 * list of all configs, so both act on one state.
 */
#include "devtools/pages/test_configs.h"

#include "devtools/console/layout.h"
#include "devtools/panel/tool_pages.h"
#include "engine/files/preferences.h"
#include "liveops/cards/ingame_popup_system.h"
#include "liveops/party/party_manager.h"

using Framework::Layout;
using LiveOp::PartySystem::PartyManager;

namespace {

constexpr const char* kTestReminders = "PREF_TEST_LOCAL_NOTIFICATION";

void SwitchPreference(const char* key) {
  // 1 becomes 0, and any other number becomes 1, so a key with an odd value ends up on test data.
  preferences().SetInt(key, preferences().GetInt(key) != 1);
  preferences().Save();
}

}  // namespace

void TestConfigIngamePopup::Switch() {
  SwitchPreference(IngamePopupSystem::PREF_TEST_IG_POPUP);
}
void TestConfigLocalNotification::Switch() {
  SwitchPreference(kTestReminders);
}
// There are three lists, and this knows two: from the third it leads to the first.
void TestConfigParty::Switch() {
  // 0 leads to 1, 1 to 0 and 2 to 1. Without a manager nothing happens.
  if (const Ref<PartyManager> parties = PartyManager::Instance())
    parties->SetTestPartyEnabled((parties->TestPartyEnabled() + 1) % 2);
}

// The page finds its configs by position, 0 to 2, so a new one belongs at the end.
std::vector<std::shared_ptr<TestConfig>> MakeTestConfigs() {
  return {std::make_shared<TestConfigIngamePopup>(), std::make_shared<TestConfigLocalNotification>(),
          std::make_shared<TestConfigParty>()};
}

// ---- Their page

namespace {

void BuildTestDataPage() {
  Layout::Text("From the next start on. \"Test data\" on the tab \"Switches\" turns all three.");
  const auto& configs = GMTool::Instance()->testConfigs;
  const auto isOn = [](const char* key) {
    return [key] { return std::string(preferences().GetInt(key) == 1 ? "test" : "everybody's"); };
  };
  // The row gets its own shared pointer, as the reference to the list is meant for this function's
  // run only.
  const auto turn = [&configs](size_t i) { return [config = configs[i]] { config->Switch(); }; };
  Layout::Row("News at home", isOn(IngamePopupSystem::PREF_TEST_IG_POPUP), turn(0));
  Layout::Row("Notifications", isOn(kTestReminders), turn(1));
  const auto list = [] {
    constexpr const char* kLists[] = {"everybody's", "staging", "test"};
    const Ref<PartyManager> parties = PartyManager::Instance();
    // The clamp keeps a number outside 0 to 2 from reading past the names.
    return std::string(parties ? kLists[std::clamp(parties->TestPartyEnabled(), 0, 2)] : "none here");
  };
  Layout::Row("Parties, in developer mode", list, turn(2));
  Layout::Title("Ads");
  Layout::Row(
      "What each network says, as the game starts",
      [] { return std::string("IronSource Test: ") + (GMTool::IsShowIronSourceTest() ? "ON" : "OFF"); },
      [] { GMTool::SetShowIronSourceTest(!GMTool::IsShowIronSourceTest()); });
}

[[maybe_unused]] const bool hasTestDataPage =
    AddToolPage({"Test data", "News, notifications, parties and ads", BuildTestDataPage});

}  // namespace
