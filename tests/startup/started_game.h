/*
 * Starts the game from its intro scene in a test app and offers the questions that start tests ask
 * of it. The static checks look up the current scene manager or splash on every call, so they stay
 * usable across restarts and can be passed to runUntil as conditions. The conditions answer false
 * while the screen they ask about doesn't exist.
 */
#pragma once

#include <gmock/gmock.h>

#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/files/preferences.h"
#include "engine/input/touch.h"
#include "game_content.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "services/local_sink.h"
#include "startup/game_initializer.h"
#include "startup/splash_scene_ugui.h"

// The game from its splash on, as a player starts it.
struct StartedGame {
  explicit StartedGame(TestApp::Options options = {}) : app(Begin(std::move(options))) {}
  // Runs before app exists, as it supplies the constructor's argument. That puts the content in
  // place before the app begins and overrides any first scene the caller gave.
  static TestApp::Options Begin(TestApp::Options options) {
    MakeGameContent();
    options.firstScene = "IntroScene";
    return options;
  }

  static bool IsShown(const char* scene) {
    return SSSceneManager::Instance() && SSSceneManager::Instance()->IsSceneActive(scene);
  }
  bool Shows(const char* scene, double seconds = 10) {
    return app.runUntil([scene] { return IsShown(scene); }, seconds);
  }
  // The screen of the play, while it is open.
  static GamePlaySceneController* Play() {
    const auto stack = SSSceneManager::Instance();
    return stack ? dynamic_cast<GamePlaySceneController*>(stack->GetController("GamePlay")) : nullptr;
  }
  static bool CanBegin() {
    return Play() && Play()->StartTile() && Play()->StartTile()->CheckConditionToStart();
  }
  static bool OffersRetry() {
    return SplashSceneUGUI::me() && SplashSceneUGUI::me()->retryButton->IsActiveInHierarchy();
  }
  // Only to be called while the splash is there, since nothing here checks for null.
  static GameInitializer& Initializer() { return *SplashSceneUGUI::me()->object().Get<GameInitializer>(); }

  // The steps that the statistics heard of.
  static std::vector<std::string> Funnel() {
    std::vector<std::string> names;
    for (const SinkRecord& record : localSink().records({.kind = "event", .sink = "analytics"})) {
      const std::string& name = record.name;
      const bool isStep = name.find("loading_step") != name.npos || name.ends_with("After Splash Screen") ||
                          name.ends_with("Loading Start");
      if (isStep) names.push_back(name);
    }
    return names;
  }

  TestApp app;
};
