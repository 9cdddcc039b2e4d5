#pragma once

#include "engine/ui/ui_rect.h"

// Tells when the player has looked at a card for two seconds. Ask it in each fixed frame.
class CardLookedAt {
 public:
  bool Step(const UiRect& card);  // true once, when that time is over
  void Begin() { seconds_ = 0; }

 private:
  float seconds_ = 0;
};
