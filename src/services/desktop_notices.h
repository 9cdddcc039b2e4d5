#pragma once

#include <functional>
#include <memory>
#include <string>

// What the desktop shows beside its windows. Nothing here waits: who calls Step sees what has come of it.
class DesktopNotices {
 public:
  static constexpr size_t kLongestTitle = 100, kLongestText = 300;  // letters

  virtual ~DesktopNotices() = default;
  // Plain texts. `done` says whether it is seen, `clicked` that the player wants it; each at most once,
  // within a Step.
  virtual void Show(const std::string& title, const std::string& text, std::function<void(bool isShown)> done,
                    std::function<void()> clicked) = 0;
  virtual void CloseAll() = 0;
  virtual void Step() = 0;
};

// Those of this run: of the session's D-Bus, where there is one.
std::unique_ptr<DesktopNotices>& desktopNotices();
