#pragma once

#include "actions/home_shell.h"
#include "home/feed/ugui_home.h"
#include "navigation/screen_stack/ss_controller.h"

// Home: every song of the game, one tap away.
class MergeSceneUI_3 : public SSController, public HomeShell {
 public:
  Ref<UGUI_Home> feed;

  void OnShow() override;
  void OnKeyBack() override;
  void Navigate(const NavigateData& data) override;
};
