#pragma once

#include <string>

#include "base/bus/question.h"
#include "config/holder/home_tab.h"
#include "navigation/project_constants.h"

// What the navigation asks of the music and of the home screen. They fill in their answers when the game
// starts; until then nothing is heard.
struct NavigationQuestions {
  Question<void()> stopMusic = [] {};                        // at once
  Question<void(float delay)> playMenuMusic = [](float) {};  // after that many seconds
  Question<void()> playGoToGame = [] {};                     // the sound on the way to the field
  Question<void()> resetSongPreview = [] {};
  Question<void()> closeSplash = [] {};  // the first screen after it has opened

  // What lies over all screens may take the back key.
  std::function<bool()> takesBack = [] { return false; };
  // So may what lies over the screens and under their popups.
  Question<bool()> viewsTakeBack = [] { return false; };

  // Switches the open older home screen to a tab.
  Question<void(MergeSceneType)> openHomeTab = [](MergeSceneType) {};
};

// Those of this run.
NavigationQuestions& AskedByNavigation();
