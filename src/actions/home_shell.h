#pragma once

#include <functional>
#include <string>
#include <vector>

#include "config/holder/home_tab.h"

// A way into the home screen.
struct NavigateData {
  MergeSceneType mergeScene = MergeSceneType::NONE;
  std::vector<std::string> paths;           // what follows the tab: "ALBUM", "46"
  std::function<void()> onSuccess, onFail;  // one of them is called, once
};

// What a component of the home screen is, so that actions find their way in.
class HomeShell {
 public:
  virtual ~HomeShell() = default;
  virtual void Navigate(const NavigateData& data) = 0;
};
