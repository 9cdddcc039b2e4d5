#pragma once

#include <string>

#include "base/bus/question.h"
#include "config/holder/home_tab.h"
#include "navigation/project_constants.h"

// What the navigation asks of the screens above it. They fill in their answers when the game starts.
struct NavigationQuestions {
  Question<void()> closeSplash = [] {};  // the first screen after it has opened

  // What lies over all screens may take the back key.
  std::function<bool()> takesBack = [] { return false; };
  // So may what lies over the screens and under their popups.
  Question<bool()> viewsTakeBack = [] { return false; };

  // The file of a scene in which the chosen song is played, and that of every other.
  Question<std::string(Scenes)> fileOfField = [](Scenes field) { return GetName(field); };
  Question<std::string(Scenes)> fileOfScreen = [](Scenes screen) { return GetName(screen); };

  // The screen that opens when one is asked for: another home may stand in. `data` becomes its own.
  Question<Scenes(Scenes asked, Any& data)> screenInPlaceOf = [](Scenes asked, Any&) { return asked; };

  // Whether what was played on the open field has a result over it.
  Question<bool()> isFieldCovered = [] { return false; };

  // Leads to a tab of the older home screen, which is the present one.
  Question<void(MergeSceneType)> openHomeTab = [](MergeSceneType) {};
};

// Those of this run.
NavigationQuestions& AskedByNavigation();
