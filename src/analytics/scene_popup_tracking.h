#pragma once

#include <string>

// Where the player is, for the events of songs: the last popup that opened, else the screen.
struct ScenePopupTracking {
  static void StoreCurrentScene(const std::string& name);
  static void StoreCurrentPopup(const std::string& name);
  static void RemoveCurrentPopup(const std::string& name);
  static std::string Current();
};
