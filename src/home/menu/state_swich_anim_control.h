#pragma once

#include "config/holder/home_tab.h"
#include "game.h"

// Tells the older home screens whether a slide is running, and remembers the tab they show.
class StateSwichAnimControl : public Component {
 public:
  bool docRunning = false;    // up or down
  bool ngangRunning = false;  // sideways
  bool activeInScene = true;  // what is shown takes input

  static Ref<StateSwichAnimControl>& Instance();  // the latest to wake, or none
  static MergeSceneType currentSceneSwitchActive();
  static void SetCurrentSceneSwitchActive(MergeSceneType tab);
  static MergeSceneType beforeSceneSwichAvtive();

  void OnCreated() override { Instance() = *this; }
};
