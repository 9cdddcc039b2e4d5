#pragma once

#include <vector>

#include "game.h"

// Takes away what shows coins and diamonds for players who have none, and for a child.
class UseCurrencyWithConfig : public Component {
 public:
  static bool IsRemoveCurrency();  // nobody here has any
  std::vector<Ref<SceneObject>> objs;
  void Refresh();
};
