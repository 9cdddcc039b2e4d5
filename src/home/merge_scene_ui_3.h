#pragma once

#include "actions/home_shell.h"
#include "engine/ui/recycling_list.h"
#include "navigation/screen_stack/ss_controller.h"

// Home: every song of the game, one tap away.
class MergeSceneUI_3 : public SSController, public HomeShell {
 public:
  Ref<RecyclingList> songs;

  void OnEnableFS() override;
  void OnShow() override;
  void OnKeyBack() override;
  void Navigate(const NavigateData& data) override;

 private:
  void ShowSongs();
};
