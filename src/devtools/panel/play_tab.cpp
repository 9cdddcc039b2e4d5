/*
 * Builds the panel's tab for the play of songs, and a tool page that overrides single parts of it.
 * The rows of the tab hold no state: one callback reads the present value and another flips it.
 * The page works on a shared copy of the remote config instead, so touches change only the copy
 * until Save writes it to the preferences and resets the config. The page is registered under a
 * title, and the tab opens it by that same title.
 */
#include "base/game_const.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/remote/new_gameplay_config.h"
#include "devtools/console/layout.h"
#include "devtools/panel/displays.h"
#include "devtools/panel/gm_gameplay.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/tool_pages.h"
#include "engine/files/preferences.h"
#include "session/developer_values.h"

using Framework::Layout;

namespace {

std::string OnOff(bool isOn) {
  return isOn ? "ON" : "OFF";
}

// The parts of the play that players meet one by one, and what a developer says in their place.
struct MusicalPart {
  const char *name, *preference;
  // A pointer to the getter, not its result, so that one loop can ask whichever config is current.
  const NewGameplayCriteria& (NewGameplayConfig::*criteria)();
};
constexpr MusicalPart kMusicalParts[] = {
    {"Companion tiles", "GM_CompanionTile", &NewGameplayConfig::CompanionTile},
    {"Slides", "GM_SliderTile", &NewGameplayConfig::SliderTile},
    {"Pitch", "GM_Pitch", &NewGameplayConfig::Pitch},
    {"Intensity", "GM_Intensity", &NewGameplayConfig::Intensity},
    {"Big tiles", "GM_BigTile", &NewGameplayConfig::BigTile},
    {"Long dotted tiles", "GM_LongDotTile", &NewGameplayConfig::LongDotTile},
    {"Following the tempo", "GM_TempoFollow", &NewGameplayConfig::TempoFollow},
    {"Changes of mood", "GM_MoodChange", &NewGameplayConfig::MoodChange}};

// What the page has chosen so far. The parts stand in the order of kMusicalParts, and the same
// index joins the two lists and the input fields.
struct MusicalChoice {
  bool isGeneral = false;
  struct Part {
    bool isOn;
    std::string songs;
  };
  std::vector<Part> parts;
};

void BuildMusicalPage() {
  NewGameplayConfig& config = ConfigManager::Instance()->configsFrb->MusicalizationConfig();
  // Shared, because the callbacks of the rows and of Save still use it when this function has
  // returned.
  const auto choice = std::make_shared<MusicalChoice>();
  choice->isGeneral = config.generalEnabled;
  for (const MusicalPart& part : kMusicalParts) {
    const NewGameplayCriteria& criteria = (config.*part.criteria)();
    choice->parts.push_back({criteria.enabled, std::to_string(criteria.userUniqueSong)});
  }
  // The values are copied out above, before this reset, and the references to the criteria aren't
  // used after it.
  config.Reset();
  Layout::Row(
      "All of it", [choice] { return OnOff(choice->isGeneral); }, [choice] { choice->isGeneral ^= true; });
  std::vector<Ref<InputField>> fields;
  for (size_t i = 0; i < choice->parts.size(); ++i) {
    // Lives for one turn of the loop, so each part gets a line of its own with its switch and its
    // field.
    const Layout::Horizontal row;
    Layout::Row(
        kMusicalParts[i].name, [choice, i] { return OnOff(choice->parts[i].isOn); },
        [choice, i] { choice->parts[i].isOn ^= true; });
    fields.emplace_back(Layout::Field("From song", choice->parts[i].songs));
  }
  const Layout::Horizontal row;
  Layout::Button("Save", [choice, fields] {
    // Fetched again when the button is pressed, not captured from the page's building.
    NewGameplayConfig& config = ConfigManager::Instance()->configsFrb->MusicalizationConfig();
    config.generalEnabled = choice->isGeneral;
    for (size_t i = 0; i < fields.size(); ++i) {
      // A part that is on, with 5 typed beside it, is stored as "enable,5"; one that is off as
      // "disable,5". Where there is no field, the number is 0.
      preferences().SetText(kMusicalParts[i].preference, (choice->parts[i].isOn ? "enable," : "disable,") +
                                                             (fields[i] ? fields[i]->Text() : "0"));
    }
    preferences().Save();
    config.Reset();
    return std::string("Saved");
  });
  Layout::Button("Reset", [] {
    // Empty text takes the place of each stored choice. The config isn't reset here, which is why
    // the answer speaks of the next start.
    for (const MusicalPart& part : kMusicalParts) preferences().SetText(part.preference, "");
    preferences().Save();
    return std::string("As set from afar, at the next start");
  });
}
// The variable is there only so that the page is added while the program's statics are set up,
// before a touch can ask for it.
[[maybe_unused]] const bool hasMusicalPage =
    AddToolPage({"Parts of the play", "Slides, moods and the like", BuildMusicalPage});

}  // namespace

void BuildPlayTab() {
  Layout::Title("The next song, or the present one");
  Layout::Row(
      "Plays itself", [] { return OnOff(GameConst::Now().isPlayAuto); },
      [] { GMTool::Command(GameConst::Now().isPlayAuto ? "NotAuto" : "Auto"); });
  Layout::Row(
      "Tuning while one plays: speed, hit areas", [] { return OnOff(GMGameplay::IsShown()); },
      [] {
        GMGameplay::Show(!GMGameplay::IsShown());
        GMTool::Instance()->Back();
      });
  Layout::Row(
      "Kept copies of songs", [] { return "Cached Songs: " + OnOff(developerValues().bCachedSongs); },
      [] { developerValues().bCachedSongs ^= true; });
  // The number is written by hand and has to follow kMusicalParts, which has eight entries. The
  // title given to OpenToolPage must be the one the page was added with.
  Layout::Row(
      "Parts of the play", [] { return std::string("8 of them"); },
      [] { OpenToolPage("Parts of the play"); });

  Layout::Title("Small displays, over everything");
  // This row names what a touch will do, so "Hide FPS" means that the display is visible now. The
  // two rows below show the present state instead.
  Layout::Row(
      "Frames a second", [] { return std::string(FPS::IsVisible() ? "Hide FPS" : "Show FPS"); },
      [] { FPS::SetVisible(!FPS::IsVisible()); });
  Layout::Row(
      "Fingers", [] { return OnOff(GMTouchCount::IsVisible()); },
      [] { GMTouchCount::SetVisible(!GMTouchCount::IsVisible()); });
  Layout::Row(
      "Memory", [] { return OnOff(MemoryControll::IsVisible()); },
      [] { MemoryControll::SetVisible(!MemoryControll::IsVisible()); });
}
