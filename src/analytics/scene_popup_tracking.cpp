/*
 * Remembers the scene and the popups that are open, so that the player's place can be named. Names
 * are normalised both when a popup is stored and when it is removed, which lets the two calls
 * match. Current gives the popup that was added last, or the scene when none is open; a new scene
 * doesn't empty the list of popups.
 */
#include "analytics/scene_popup_tracking.h"

#include "engine/data/text.h"
#include "game.h"

namespace {

struct Open {
  std::string scene;
  std::vector<std::string> popups;
};
Open& open() {
  return PerRun<Open>();
}

// All songs of one row of the discovery screen.
bool IsAllOfRow(std::string_view name) {
  // Recognises the names that Normalised builds for whole rows, so the two have to change
  // together.
  return name.find("discover.") != name.npos && name.find("_all") != name.npos;
}

// The name that the events use.
std::string Normalised(std::string_view name) {
  constexpr std::string_view kCopy = "(Clone)", kAll = "see_all ";
  constexpr std::pair<std::string_view, const char*> kTabs[] = {{"HOME", "home"},
                                                                {"DISCOVERY", "discover"},
                                                                {"ONLINE", "battle"},
                                                                {"QUEST", "mission"},
                                                                {"COSMETIC_SHOP", "shop"}};
  // Cut off before the tabs are compared, so "HOME(Clone)" becomes "home" too.
  if (name.ends_with(kCopy)) name.remove_suffix(kCopy.size());
  for (const auto& [tab, place] : kTabs) {
    if (name == tab) return place;
  }
  if (!name.starts_with(kAll)) return std::string(name);
  // "see_all New Songs" becomes "discover.new_songs_all".
  std::string row = ToLower(name.substr(kAll.size()));
  std::replace(row.begin(), row.end(), ' ', '_');
  return "discover." + row + "_all";
}

}  // namespace

void ScenePopupTracking::StoreCurrentScene(const std::string& name) {
  open().scene = Normalised(name);
}

void ScenePopupTracking::StoreCurrentPopup(const std::string& name) {
  const std::string popup = Normalised(name);
  std::vector<std::string>& popups = open().popups;
  // A popup that is already listed keeps its place and doesn't move to the end.
  if (popup != "QuestNoti" && std::find(popups.begin(), popups.end(), popup) == popups.end())
    popups.push_back(popup);
}

// Whatever closes, the player has left the songs of a row.
void ScenePopupTracking::RemoveCurrentPopup(const std::string& name) {
  const std::string popup = Normalised(name);
  // When a row itself closes, other rows stay and only the exact name is erased.
  if (!IsAllOfRow(popup)) std::erase_if(open().popups, IsAllOfRow);
  std::erase(open().popups, popup);
}

std::string ScenePopupTracking::Current() {
  return open().popups.empty() ? open().scene : open().popups.back();
}
