#pragma once

#include <gtest/gtest.h>

#include "analytics/sent_events.h"
#include "engine/files/files.h"
#include "game_content.h"
#include "online/battle_server.h"

// The game at the battles' doors, with a server that knows the player as "me".
class BattleScreensTest : public testing::Test {
 protected:
  TestApp app{{.firstScene = (MakeGameContent(), "Battles")}};
  BattleServer server;

  void SetUp() override {
    WriteFile(app.dataFolder() + "/settings.json",
              Json::Object({{"newBattleUrl", server.server.Url()}}).Dump());
    app.restart();
    app.step();
    server.replies[1] = Json::Object({{"result_code", 1}, {"sid", "me"}});
  }
  // Of battles alone.
  static std::string Events() {
    std::string all;
    for (const std::string& name : SentEvents()) {
      if (name.starts_with("MP") || name.starts_with("onlinemode")) all += name + "\n";
    }
    return all;
  }
};
