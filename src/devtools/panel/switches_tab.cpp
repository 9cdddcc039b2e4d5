/*
 * Builds the tab of switches and the page on which the settings of this installation are typed.
 * Plain switches are rows of small tables, shown by ShowSwitch and flipped by PanelWork::Toggle as
 * whole numbers in the preferences. Chosen files are kept there too, as one text, and a start step
 * hands their paths to the remote source. Typed settings go into a settings.json in the persistent
 * folder instead. The switches for the test data and for China ask first, and then quit the game.
 */
#include "base/preference_keys.h"
#include "config/country/geo_location_manager.h"
#include "devtools/console/layout.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/panel_work.h"
#include "devtools/panel/tool_pages.h"
#include "devtools/panel/ways_in.h"
#include "devtools/panel/wipe.h"
#include "engine/data/colour.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "services/remote_source.h"

// All that can be switched for the next start, or at once.

using Framework::Layout;

namespace {

constexpr const char* kChosenFiles = "gm_remote_files";  // names, one a line
constexpr const char* kTestEnvironment = "PREF_TEST_ENVIRONMENT";

// A new switch is one line here: its name, its preference, and what is shown while it is on and off.
struct SwitchLine {
  const char *name, *preference;
  // A line that gives only a name and a preference shows these two, as the one for the device's
  // time does.
  const char *on = "ON", *off = "OFF";
};
constexpr SwitchLine kNextStart[] = {
    {"Developer mode", PreferenceKey::kIsDeveloper, "Disable DevMode", "Enable DevMode"},
    {"Test song list", PreferenceKey::kUsesTestSongs, "Disable Test Song List", "Enable Test Song List"},
    {"Battle server", "gm_battle_mode", "BattleMode\nLocal", "BattleMode\nLive"},
    {"The device's time counts", "gm_tool_set_localtime"},
};
constexpr SwitchLine kFeatures[] = {
    {"Missions", "GM_isUsingMission"},       {"Quests for each day", "GM_isUsingDailyQuest"},
    {"Tournaments", "GM_isUsingTournament"}, {"Playlists", "GM_IsPlaylistEnabled"},
    {"Sign-in", "GM_useFacebookLogin"},
};
constexpr SwitchLine kStoredOnly[] = {
    {"Panel at the start", "gm_show_on_start", "ShowGM: ON", "ShowGM: OFF"},
    {"Test banner", "gm_test_banner", "Test Banner: ON", "Test Banner: OFF"},
};

void ShowSwitch(const SwitchLine& line) {
  Layout::Row(
      line.name,
      [line] { return std::string(preferences().GetInt(line.preference) != 0 ? line.on : line.off); },
      [line] { PanelWork::Toggle(line.preference); });
}

// ---- Those that end the game

bool IsInChina() {
  return preferences().GetText(GeoLocationManager::kForced) == "cn";
}
void AskForChina() {
  // The question is worded for the state at the touch, so it names the direction in which
  // ToggleChina will go.
  AskBeforeWipe(IsInChina() ? "Leave China?" : "Go to China?", PanelWork::ToggleChina);
}

void ToggleTestEnvironment() {
  // Each test config is switched over, not set, so the configs and the preference below have to be
  // changed together to stay in step.
  for (const auto& config : GMTool::Instance()->testConfigs) config->Switch();
  // Only 1 counts as on here, so 0 and any other number become 1.
  preferences().SetInt(kTestEnvironment, preferences().GetInt(kTestEnvironment) != 1);
  preferences().Save();
  Quit();
}

// ---- Files in place of what comes from afar

std::string RemoteFolder() {
  const std::string& assets = SourceAssetsFolder();
  return assets.empty() ? "" : assets + "/../tools/remote/";
}

std::vector<std::string> ChosenFiles() {
  std::vector<std::string> chosen = Split(preferences().GetText(kChosenFiles), '\n');
  // Each name is stored with a line break behind it, so "a.json\nb.json\n" splits into two names
  // and an empty rest, which is removed here.
  std::erase(chosen, "");
  return chosen;
}

void ToggleFile(const std::string& name) {
  std::vector<std::string> chosen = ChosenFiles();
  // The erasing is the test as well: if nothing was removed the name wasn't chosen, and it is
  // added at the end. A name that was there is now gone, even if it stood there twice.
  if (std::erase(chosen, name) == 0) chosen.push_back(name);
  std::string text;
  for (const std::string& file : chosen) text += file + "\n";
  preferences().SetText(kChosenFiles, text);
  preferences().Save();
}

[[maybe_unused]] const bool joinsFiles = AddStartStep(StartStage::BeforeFirstScene, [] {
  // Only the function is put in place at the start. Developer mode and the chosen names are looked
  // up each time it is called.
  remoteSource().moreFiles = [] {
    std::vector<std::string> files;
    if (!DeveloperDoors::IsDeveloper() || RemoteFolder().empty()) return files;
    for (const std::string& name : ChosenFiles()) {
      // The names come from the preferences as plain text, so each is checked before it is joined
      // to the folder's path.
      if (IsSafeFileName(name)) files.push_back(RemoteFolder() + name);
    }
    return files;
  };
});

void ShowFiles() {
  if (RemoteFolder().empty()) return;
  Layout::Title("Settings from afar, in developer mode");
  for (const std::string& name : ListFolder(RemoteFolder())) {
    // Other kinds of files in the folder get no row.
    if (!name.ends_with(".json")) continue;
    Layout::Row(
        name,
        [name] {
          // Read again whenever the row asks for its text, so it shows a change as soon as
          // ToggleFile has stored it.
          const std::vector<std::string> chosen = ChosenFiles();
          return std::string(std::ranges::count(chosen, name) ? "ON" : "OFF");
        },
        [name] { ToggleFile(name); });
  }
}

// ---- The settings of this installation

std::string PlayersSettings() {
  return PersistentFolder() + "/settings.json";
}

// Reads the whole file, changes one entry and writes all of it back, so the other settings stay.
// The text it returns is shown beside the setting's name.
std::string KeepSetting(const std::string& name, const std::string& value, bool isSecret) {
  Json kept = Json::Parse(ReadFile(PlayersSettings()).value_or("{}")).value;
  // A missing file begins as an empty object. One that holds something else is left alone, as
  // writing here would replace its contents.
  if (!kept.IsObject()) return "settings.json doesn't read";
  if (isSecret) {
    HideInLog(value);
    // The present secrets are copied first and put back with the new one, so that keeping one key
    // doesn't drop the rest.
    Json secrets = kept["secrets"].IsObject() ? kept["secrets"] : Json::Object();
    secrets.Set(name, value);
    kept.Set("secrets", secrets);
  } else {
    kept.Set(name, value);
  }
  return WriteFile(PlayersSettings(), kept.Dump(2)) ? "At the next start" : "It can't be written";
}

void BuildSettings() {
  Layout::Text("What is typed here holds from the next start on. Return keeps it.");
  // The shipped file decides only which names are listed. The value shown for each comes from
  // Setting.
  const Json shipped = Json::Parse(ReadFile(ResourceFile("config/settings")).value_or("{}")).value;
  const auto show = [](const std::string& name, bool isSecret) {
    const std::string value = Setting(name);
    // For a secret the label tells only whether there is one: "name: set" or "name: not set".
    // Other settings show the name alone, with the value in the field.
    const Ref<Label> label = Layout::Text(name + (isSecret ? value.empty() ? ": not set" : ": set" : ""));
    const auto keep = [=](const std::string& typed) {
      // The value in use isn't changed here; the label tells how the keeping went.
      if (label) label->SetPlainText(name + ": " + KeepSetting(name, typed, isSecret));
    };
    // A secret's field starts empty, so its present value never reaches the screen from here.
    InputField& field = Layout::Field("", isSecret ? "" : value, keep);
    field.password = isSecret;
  };
  for (const auto& [name, value] : shipped.members()) {
    // The group of secrets is an object and not a single value, so it is passed over here and its
    // members get fields of their own below.
    if (name != "secrets") show(name, false);
  }
  for (const auto& [name, value] : shipped["secrets"].members()) show(name, true);
}
[[maybe_unused]] const bool hasSettingsPage =
    AddToolPage({"Settings", "Addresses and keys of this installation", BuildSettings});

}  // namespace

void PanelWork::Toggle(const char* preference) {
  // Turns 0 into 1 and any other number into 0. A preference with a different meaning for its
  // numbers can't use this.
  preferences().SetInt(preference, preferences().GetInt(preference) == 0);
  preferences().Save();
}
void PanelWork::ToggleChina() {
  // The new value is worked out from the old one before WipePlayer starts, and handed to it as an
  // argument instead of being set beforehand.
  WipePlayer(Json::Object({{GeoLocationManager::kForced, IsInChina() ? "" : "cn"}}));
  Quit();
}

void BuildSwitchesTab() {
  Layout::Title("From the next start on");
  for (const SwitchLine& line : kNextStart) ShowSwitch(line);
  Layout::Row(
      "Settings", [] { return std::string("Addresses and keys"); }, [] { OpenToolPage("Settings"); });
  Layout::Title("What is off for everybody, from the next start on");
  for (const SwitchLine& line : kFeatures) ShowSwitch(line);
  ShowFiles();
  Layout::Title("These end the game");
  Layout::Row(
      "Test data",
      [] {
        return std::string(preferences().GetInt(kTestEnvironment) == 1 ? "Turn OFF test environment"
                                                                       : "Turn ON test environment");
      },
      [] {
        AskBeforeQuit("Switch the test data?", "Nothing is deleted. The game ends.", ToggleTestEnvironment);
      });
  {
    // The colour ends with this block, so it marks the one row that deletes and not the ones
    // below.
    const Layout::SetColor rose(*ParseColour("#FF4D7E"));
    Layout::Row(
        "China, deletes the player", [] { return std::string(IsInChina() ? "China: ON" : "China: OFF"); },
        AskForChina);
  }
  Layout::Title("Stored only: nobody reads them");
  for (const SwitchLine& line : kStoredOnly) ShowSwitch(line);
  // This one is free text and not a switch, so it is stored as typed instead of through Toggle.
  Layout::Field("Ranking server", preferences().GetText("gm_tool_rank_server"),
                [](const std::string& server) {
                  preferences().SetText("gm_tool_rank_server", server);
                  preferences().Save();
                });
}
