#pragma once

#include <functional>
#include <string>

#include "config/holder/home_tab.h"
#include "navigation/project_constants.h"

// What the navigation asks of the music and of the home screen. They fill in their answers when the game
// starts; until then nothing is heard.
struct NavigationQuestions {
  std::function<void()> stopMusic = [] {};                        // at once
  std::function<void(float delay)> playMenuMusic = [](float) {};  // after that many seconds
  std::function<void()> playGoToGame = [] {};                     // the sound on the way to the field
  std::function<void()> resetSongPreview = [] {};
  std::function<void()> closeSplash = [] {};  // the first screen after it has opened

  // What lies over all screens may take the back key.
  std::function<bool()> takesBack = [] { return false; };

  // Switches the open older home screen to a tab.
  std::function<void(MergeSceneType)> openHomeTab = [](MergeSceneType) {};
};

// Those of this run.
NavigationQuestions& AskedByNavigation();
