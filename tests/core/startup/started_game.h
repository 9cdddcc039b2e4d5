#pragma once

#include <gmock/gmock.h>

#include "config/config_manager.h"
#include "core/navigation/screen_stack/ss_scene_manager.h"
#include "core/startup/game_initializer.h"
#include "core/startup/splash_scene_ugui.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "game_content.h"

// The game from its splash on, as a player starts it.
struct StartedGame {
  explicit StartedGame(TestApp::Options options = {}) : app(Begin(std::move(options))) {}
  static TestApp::Options Begin(TestApp::Options options) {
    MakeGameContent();
    options.firstScene = "IntroScene";
    return options;
  }

  static bool IsShown(const char* scene) {
    return SSSceneManager::Instance() && SSSceneManager::Instance()->IsSceneActive(scene);
  }
  // False when that takes longer than so many seconds.
  bool RunUntil(const std::function<bool()>& holds, double seconds = 10) {
    for (int frames = int(seconds * 60); frames > 0 && !holds(); --frames) app.step();
    return holds();
  }
  bool Shows(const char* scene, double seconds = 10) {
    return RunUntil([scene] { return IsShown(scene); }, seconds);
  }
  static bool OffersRetry() {
    return SplashSceneUGUI::me() && SplashSceneUGUI::me()->retryButton->IsActiveInHierarchy();
  }
  static GameInitializer& Initializer() { return *SplashSceneUGUI::me()->object().Get<GameInitializer>(); }

  std::vector<std::string> Events() const {
    std::vector<std::string> names;
    for (const LogLine& line : app.log()) {
      if (line.text.starts_with("event ")) names.push_back(line.text.substr(6));
    }
    return names;
  }

  TestApp app;
};
