/*
 * Sets up a running game for tests of ads and records what the ads tell. Two streams are kept: the
 * ads' own events, through their hook, and the messages of the bus, through a component in the
 * scene. Reading either one empties it, so a test compares only what came since it last looked.
 * The network and the pauses between ads are settled before a test's body begins.
 */
#pragma once

#include <gmock/gmock.h>

#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "ads/house/house_plan.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/net/http.h"
#include "game_content.h"

// The game's ads, with the house behind them, and nothing that holds them up.
struct PlayedAds : testing::Test {
  struct Listener : Component {
    std::vector<MessageBusType> messages;
    void Hear(Message& message) { messages.push_back(message.messageType); }
  };
  PlayedAds() {
    SetReachability(Reachability::LocalNetwork);
    app.run(0.2);
    *ConfigManager::Instance()->spinoffConfig = {.ISAdsInterval = 0, .me_start15_ads = false};
    Listener& made = SceneObject::Make("Listener").Add<Listener>();
    listener = made;
    // Takes the bus's types from 2000 to 2199, whether or not each of them is in use.
    for (int type = 2000; type < 2200; ++type)
      MessageBus::Subscribe(MessageBusType(type), &made, &Listener::Hear);
    orv::AdsV2::eventHook().Add([this](const orv::AdsEvent& event) { events.push_back(event.type); });
  }
  // The content has to be made before the app starts, and so it happens while the app's options
  // are put together.
  static TestApp::Options Options() {
    MakeGameContent();
    return {.firstScene = "Ads"};
  }
  // The player is in that experiment.
  static void Join(const char* test, const char* data = "") {
    auto model = std::make_shared<AbTestModel>();
    model->abName = test;
    model->listData = {data};
    AbtestController::Instance()->listAllAbtestModel.push_back(std::move(model));
  }
  std::vector<orv::AdsEventType> Events() { return std::exchange(events, {}); }
  std::vector<MessageBusType> Messages() { return std::exchange(listener->messages, {}); }
  static int Count(const std::vector<orv::AdsEventType>& all, orv::AdsEventType type) {
    return int(std::ranges::count(all, type));
  }

  // Stands first among the members, so that the app runs before the others are made and is the
  // last of them to go.
  TestApp app{Options()};
  Ref<Listener> listener;
  std::vector<orv::AdsEventType> events;
};
