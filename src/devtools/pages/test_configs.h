#pragma once

#include "devtools/panel/gm_tool.h"

// Each turns one part of the game to its test data and back.
struct TestConfigIngamePopup : TestConfig {
  void Switch() override;
};
struct TestConfigLocalNotification : TestConfig {
  void Switch() override;
};
struct TestConfigParty : TestConfig {
  void Switch() override;
};

std::vector<std::shared_ptr<TestConfig>> MakeTestConfigs();
