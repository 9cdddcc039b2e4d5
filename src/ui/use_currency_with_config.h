#pragma once

#include <vector>

#include "game.h"

// Takes away what shows coins and diamonds for players who have none.
class UseCurrencyWithConfig : public Component {
 public:
  static bool IsRemoveCurrency();  // nobody here has any
  bool refreshOnStart = true;
  std::vector<Ref<SceneObject>> targets;

  void Refresh();  // hides them for good, if so
  void SetActiveAllTargets(bool isShown);

  void OnFirstFrame() override {
    if (refreshOnStart) Refresh();
  }
};
