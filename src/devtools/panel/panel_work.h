#pragma once

#include <string>

// What some buttons of the panel do, for whoever presses them another way. Those that end the game ask
// nothing.
struct PanelWork {
  static std::string CheatBoost();
  static std::string CheatQuest();
  static void CheatFirstDate();  // quits
  static void ClearTourdata();   // quits once the server has stored it
  static std::string UseContentTestServer();
  static void ToggleChina();  // quits
  static void Toggle(const char* preference);
};
