#pragma once

#include "navigation/main_menu.h"

// The menu over all screens. When a song is left, it comes anew and opens the screen that was asked for.
class MenuSceneUGUI : public MainMenu {
 public:
  bool readyStart = false;  // has had its first frame since its data came
  Scenes sceneNext = Scenes::IntroScene;

  void OnFirstFrame() override;
  void OnEnableFS() override;
  void OnSet(const Any& data) override;

 private:
  Routine OpenNext(Any data);
};
