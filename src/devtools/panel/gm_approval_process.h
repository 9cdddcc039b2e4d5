#pragma once

#include "engine/ui/controls.h"
#include "game.h"
#include "ui/text/text_orv.h"

// The small panel of those who approve content: songs then come as they see them.
class GMApprovalProcess : public Component {
 public:
  void Show(bool) {}  // its object is switched on instead
  void OnEnabled() override;
};

// What it shows.
class ApprovalPanel : public Component {
 public:
  Ref<TextOrv> label;

  void OnApprovalProcessBtnClicked();
  void OnCloseBtnClicked();
  void OnEnabled() override { Refresh(); }

 private:
  void Refresh();
};
