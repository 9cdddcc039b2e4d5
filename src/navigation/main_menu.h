#pragma once

#include "config/holder/home_tab.h"
#include "navigation/project_constants.h"
#include "navigation/screen_stack/ss_controller.h"

// Which bars of the menu are seen.
enum class MainMenuState : int32_t {
  HideAll = 0,
  ShowTopBar = 1,
  ShowBottomBar = 2,
  ShowAll = 3,
  None = 4,
  HideTopBar = 5,
};

// The menu's bars, as the navigation sees them.
class MainMenu : public SSController {
 public:
  // What the menu is loaded with out of a song: the screen that it opens, and that screen's data.
  struct Data {
    Scenes nextScene = Scenes::IntroScene;
    Any data;
  };

  virtual void SetMenuState(MainMenuState) {}
  virtual void SetMenuBtn(MergeSceneType) {}
  virtual void SwitchTab(bool /*isSonglist*/) {}
  virtual void SwitchTab(MergeSceneType) {}
};
