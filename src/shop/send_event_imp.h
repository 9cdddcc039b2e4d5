#pragma once

#include <set>

#include "engine/ui/ui_rect.h"
#include "game.h"

// Stands on a page, at the window through which its things are seen, and knows which were since it was
// opened.
class TargetReActiveAction : public Component {
 public:
  std::set<std::string> seen;
  void OnDisabled() override { seen.clear(); }
};

// Counts that a player has seen a thing for sale: once for each time that its page is opened.
class SendEventImp : public Component {
 public:
  std::string evt = "shop_item_show", param = "item", val;  // nothing is counted without a name or a value
  bool isInorgFirstFrame = false;                           // it may only be passing by

  void OnFrame() override;

 private:
  bool IsSeen() const;

  Ref<TargetReActiveAction> targetReactive;
  bool isDoneInorg = false;
};
