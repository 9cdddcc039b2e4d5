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

// The menu over all screens. When a song is left, it comes anew and opens the screen that was asked for.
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

  Ref<SceneObject> smoothScene;  // covers the way into a song
  bool readyStart = false;       // has had its first frame since its data came
  Scenes sceneNext = Scenes::IntroScene;

  void ChangeToMainGame() { StartRoutine(EnterSong({})); }
  void ChangeToMainGameReplay() { StartRoutine(EnterSong(std::string("replay"))); }

  void OnFirstFrame() override;
  void OnEnableFS() override;
  void OnSet(const Any& data) override;

 private:
  Routine OpenNext(Any data);
  Routine EnterSong(Any data);
};
