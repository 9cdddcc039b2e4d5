#pragma once

#include <functional>
#include <string>
#include <vector>

#include "config/holder/home_tab.h"

// A way into the home screen.
struct NavigateData {
  MergeSceneType mergeScene = MergeSceneType::NONE;
  std::vector<std::string> paths;  // what follows the tab: "ALBUM", "46"
  // One of them is called, once.
  std::function<void()> onSuccess = [] {}, onFail = [] {};
};

// What a component of the home screen is, so that actions find their way in.
class HomeShell {
 public:
  virtual ~HomeShell() = default;
  virtual void Navigate(const NavigateData& data) = 0;
};

// What a component inside a tab's content is that answers for the whole tab.
class HomeTabView {
 public:
  virtual ~HomeTabView() = default;
  // The tab is open; the rest of the way is in `paths`.
  virtual void Navigate(const NavigateData& data) { data.onFail(); }
  virtual void OnTabOpened() {}               // each time the player comes to it
  virtual bool OnKeyBack() { return false; }  // whether it had a use for the key
  virtual bool HasOpenList() const { return false; }
};
