#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/bus/singletons.h"
#include "devtools/panel/developer_panel.h"

// A switch for test data of one kind. "Test environment" turns all of them.
class TestConfig {
 public:
  virtual ~TestConfig() = default;
  virtual void Switch() = 0;
};

// The developers' panel: hidden, and not there at all until it is opened for the first time.
class GMTool : public MonoSingleton<GMTool> {
 public:
  static bool IsShown();  // whatever lies over it
  void ShowGM(bool show);
  void Back() { ShowGM(false); }
  void Open() { ShowGM(true); }

  // The command line; what it answers is in the log, too.
  static std::string Command(const std::string& line);

  static bool IsShowIronSourceTest();
  static void SetShowIronSourceTest(bool isOn);

  std::vector<std::shared_ptr<TestConfig>> testConfigs;

  DeveloperPanel& Panel();
  void OnCreated() override;

 private:
  Ref<DeveloperPanel> panel_;
};
