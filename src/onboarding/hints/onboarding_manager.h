#pragma once

#include <deque>
#include <functional>
#include <string>

#include "game.h"

// Points at a place of the screen and says a sentence about it.
struct OnboardingHint {
  Ref<SceneObject> target;
  std::string text;
  float delay = 0;  // seconds
  std::function<void()> onShow = [] {};
  std::function<void()> onEnd = [] {};  // however it ends, also when it was never shown
};

// Hints that wait for their turn. None is shown yet: whoever wants to give one asks first whether it may.
class OnboardingManager {
 public:
  bool CanShowOnboarding = false;

  void Append(OnboardingHint hint) { hints_.push_back(std::move(hint)); }
  size_t Count() const { return hints_.size(); }
  void ShowNext();  // the first one
  void EndHint();   // and the next may come
  void Clear();

 private:
  std::deque<OnboardingHint> hints_;
};
OnboardingManager& onboardingManager();
