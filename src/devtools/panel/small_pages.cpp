/*
 * Holds several small tool pages: build ids, sound devices, the language, actions and the
 * database. Each is one build function that lays out its controls, and all are registered together
 * at the end. What a page must keep after its function returns lives in callbacks, in shared
 * pointers or in the state of the run. The link to texts and its switch are kept in the
 * preferences.
 */
#include "actions/action_system.h"
#include "audio/audio_device_detector.h"
#include "base/bus/message_bus.h"
#include "base/game_const.h"
#include "config/framework/game_config_manager.h"
#include "config/text/localization.h"
#include "devtools/console/layout.h"
#include "devtools/console/query_event.h"
#include "devtools/pages/page_pieces.h"
#include "devtools/panel/tool_pages.h"
#include "devtools/panel/version_info.h"
#include "devtools/panel/ways_in.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/input/clipboard.h"
#include "liveops/notifications/firebase_message_service.h"
#include "playerdata/player_data_service.h"

// The pages that need no more than a few lines each.

using Framework::Layout;

// A version 1.4.0 with the build number 52 reads "1.4.0-52".
std::string GMVersionInfo::Version() {
  return GameConst::VERSION() + "-" + GameConst::BUILD_NUMBER();
}
std::string GMVersionInfo::Mode() {
  return DeveloperDoors::IsDeveloper() ? "DEV" : "RELEASE";
}

namespace {

// ---- The build and its ids

void CopyRow(const char* name, const std::string& value) {
  // The value is taken when the page is built and doesn't follow later changes. An empty one is
  // shown as "none", but a touch still copies the empty text.
  Layout::Row(
      name, [value] { return value.empty() ? "none" : value; }, [value] { SetClipboard(value); });
}

void BuildVersionPage() {
  Layout::Text("A touch copies a line.");
  CopyRow("Version", GMVersionInfo::Version());
  CopyRow("Product", "Brasswick");
  CopyRow("Package", Norq::GameConfig::GameConfigManager::Shared().GameInfo->BundleId);
  CopyRow("Mode", "Mode:" + GMVersionInfo::Mode());
  CopyRow("Configuration", Setting("configUrl"));
  CopyRow("Versions", Setting("gameVersionUrl"));
  CopyRow("Attribution id", Profile().appsflyer_id);
  CopyRow("Push token", FirebaseMessageService::Instance()->GetToken());
}

// ---- What the sound comes out of

struct DeviceNews {
  std::string logs;  // the newest first
  bool isHeard = false;
};

void HearOfDevices() {
  DeviceNews& news = PerRun<DeviceNews>();
  // The exchange returns the old value, so only the first call gets past this line. Opening or
  // refreshing the page again would otherwise add the listeners twice and double each line of
  // news.
  if (std::exchange(news.isHeard, true)) return;
  const auto tell = [&news](const char* what) {
    // The listeners keep a reference to the news of the run, not to anything of the page. The new
    // line goes in front; the line break at its start separates it from the older ones.
    return [&news, what](const AudioDeviceInfo& device) { news.logs = what + device.ToString() + news.logs; };
  };
  AudioDeviceDetector::Instance()->OnAudioDeviceAdded.Add(tell("\n-Device Added: "));
  AudioDeviceDetector::Instance()->OnAudioDeviceRemoved.Add(tell("\n-Device Removed: "));
}

void BuildAudioPage() {
  // Called before the layout, so that listening begins with the first opening. News that comes
  // while the page is open is seen after Refresh, which builds it again.
  HearOfDevices();
  Layout::Button("Refresh", RefreshToolPage);
  // Without a present device the three rows are left out, and the news is still shown.
  if (const auto device = AudioDeviceDetector::Instance()->GetInfo()) {
    CopyRow("Model", device->deviceName);
    CopyRow("Type", std::string(ToEventString(device->deviceType)));
    CopyRow("As the system says", device->deviceRawType);
  }
  Layout::Text("Since this page was first opened:" + PerRun<DeviceNews>().logs);
}

// ---- The language, and texts to try

constexpr const char *kUsesLink = "PREF_DEBUG_LOCALIZATION", *kLink = "PREF_DEBUG_LOCALIZATION_URL";

std::string TextsLink() {
  const std::string kept = preferences().GetText(kLink);
  // A stored link of nothing but spaces counts as none, and the address from the settings takes
  // its place.
  return Trim(kept).empty() ? Setting("testTextsUrl") : kept;
}

void BuildLanguagePage() {
  const std::vector<std::string>& known = Localization::knownLanguages();
  if (!known.empty()) {
    // A language that isn't in the list gives the list's length: with 3 known ones the index is 3,
    // one past the last.
    const auto present = std::ranges::find(known, Localization::language()) - known.begin();
    Layout::Choice(known, int(present), [](int index) {
      const std::vector<std::string>& known = Localization::knownLanguages();
      if (index < 0 || index >= int(known.size())) return;
      // Set before it is announced, so that whoever hears the message can already ask for the new
      // language.
      Localization::SetLanguage(known[size_t(index)]);
      MessageBus::Announce(Message(MessageBusType::LanguageChanged, known[size_t(index)]));
    });
  }
  Layout::Title("Texts from a link: stored only");
  const Ref<InputField> link = Layout::Field("A link to texts", TextsLink());
  // Stores the link and writes it into the field, so that what is seen is what is kept.
  const auto keep = [link](const std::string& text) {
    preferences().SetText(kLink, text);
    preferences().Save();
    if (link) link->SetText(text);
  };
  Layout::Row(
      "Use the link", [] { return std::string(preferences().GetInt(kUsesLink) == 1 ? "ON" : "OFF"); },
      [=] {
        // Read before the write below. Anything but 1 counts as off, so the first touch turns it
        // on.
        const bool isOn = preferences().GetInt(kUsesLink) != 1;
        preferences().SetInt(kUsesLink, isOn);
        const std::string typed(Trim(link->Text()));
        // Turning it on also keeps the typed link, or the present one where nothing is typed.
        // Turning it off saves the switch alone and leaves the link.
        isOn ? keep(typed.empty() ? TextsLink() : typed) : preferences().Save();
      });
  const Layout::Horizontal row;
  Layout::Button("Change Link", [=] {
    const std::string typed(Trim(link->Text()));
    if (typed.empty()) return std::string("There is none");
    keep(typed);
    return std::string("OK");
  });
  // Drops what was typed and shows the kept link again; nothing is stored.
  Layout::Button("Cancel", [link] { link->SetText(TextsLink()); });
  // Puts the address from the settings in place of the link. Without such an address the kept link
  // stays, and so does the switch in either case.
  Layout::Button("Reset", [keep] {
    const std::string usual = Setting("testTextsUrl");
    if (usual.empty()) return std::string("No address is set");
    keep(usual);
    return std::string("Reset");
  });
}

// ---- An action, as links and notifications bring it

void BuildActionPage() {
  // Serves both the field's own callback and the button. Empty text is ignored.
  const auto run = [](const std::string& text) {
    if (!text.empty()) Orvane::ActionSystem::ActionSystem::ExecuteAction(text);
  };
  const Ref<InputField> input = Layout::Field("{\"type\": ...}", "", run);
  Layout::Button("Run", [=] { run(input->Text()); });
}

// ---- The database

void BuildSqlPage() {
  const auto query = std::make_shared<QueryEvent>();
  // A shared place for a list that doesn't exist yet: the callbacks below are made first, and the
  // list is put in at the end of this function. Until then show does nothing.
  const auto result = std::make_shared<Ref<RecyclingList>>();
  const auto show = [=] {
    if (*result) PagePieces::ShowLines(**result, query->queryResult);
  };
  const Ref<InputField> input = Layout::Field("select ...", "", [=](const std::string& text) {
    query->queryInput = text;
    query->RunQuery();
    show();
  });
  {
    // The block ends this row before the long text is added, so that the result stands below the
    // buttons.
    const Layout::Horizontal row;
    Layout::Button("Run", [=] {
      query->queryInput = input->Text();
      query->RunQuery();
      show();
    });
    Layout::Button("Tables", [=] {
      query->ListTablesInfo();
      // The field takes over the query's own input after the listing, so that the two hold the
      // same text.
      input->SetText(query->queryInput);
      show();
    });
    Layout::Button("Clear", [=] {
      query->ClearQueryResult();
      show();
    });
    Layout::Button("Copy", [=] {
      query->CopyQueryResult();
      return std::string("Copied");
    });
  }
  constexpr float kAbove = 248;  // the head, the field and the buttons
  *result = PagePieces::LongText(kAbove);
}

// The calls are joined by &&, so they run in this order, and a page that isn't accepted would keep
// those after it from being added.
[[maybe_unused]] const bool areAdded =
    AddToolPage({"This build", "Its version and ids", BuildVersionPage}) &&
    AddToolPage({"Sound devices", "What the sound comes out of", BuildAudioPage}) &&
    AddToolPage({"Language", "And texts from a link", BuildLanguagePage}) &&
    AddToolPage({"Actions", "As links bring them", BuildActionPage}) &&
    AddToolPage({"SQL", "The player's database", BuildSqlPage});

}  // namespace
