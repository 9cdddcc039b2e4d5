#pragma once

#include <string>

#include "game.h"

// Reports through which shortcut the game was opened, and thanks the player with an ad.
class AppShortcutsReceiver : public Component {
 public:
  void OnFirstFrame() override;
  void OnFocused(bool focused) override;

 private:
  Routine FollowStart();
  bool Fetch();  // whether there is a new one
  void Report() const;
  void Handle() const;

  std::string currentShortcutID, shortcutAnalyticValue;
};
