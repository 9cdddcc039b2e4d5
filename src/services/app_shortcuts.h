#pragma once

#include <string>

// The entries that a phone shows when the game's icon is held. Here the program's option "--shortcut" stands
// for one that was chosen.
class AppShortcuts {
 public:
  AppShortcuts();
  void AddDynamicShortcut();         // shows them
  std::string GetPendingShortcut();  // the one that opened the game last; given out once
  void Choose(const std::string& id) { pending_ = id; }

 private:
  std::string pending_;
};

// Those of this run.
AppShortcuts& appShortcuts();
