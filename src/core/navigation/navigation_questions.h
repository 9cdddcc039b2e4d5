#pragma once

#include <functional>
#include <string>

#include "config/holder/home_tab.h"
#include "core/navigation/project_constants.h"

// What the navigation asks of the music, of the home screen and of whoever counts what is opened. They fill
// in their answers when the game starts; until then nothing is heard or counted.
struct NavigationQuestions {
  std::function<void()> stopMusic = [] {};                        // at once
  std::function<void(float delay)> playMenuMusic = [](float) {};  // after that many seconds
  std::function<void()> playGoToGame = [] {};                     // the sound on the way to the field
  std::function<void()> resetSongPreview = [] {};
  std::function<void()> closeSplash = [] {};  // the first screen after it has opened

  // Switches the open older home screen to a tab.
  std::function<void(MergeSceneType)> openHomeTab = [](MergeSceneType) {};

  std::function<void(const std::string& name)> logOpenScene = [](const std::string&) {};
  std::function<void(const std::string& name)> storeCurrentScene = [](const std::string&) {};
  std::function<void(const std::string& name)> storeCurrentPopup = [](const std::string&) {};
  std::function<void(const std::string& name)> removeCurrentPopup = [](const std::string&) {};
};

// Those of this run.
NavigationQuestions& AskedByNavigation();
