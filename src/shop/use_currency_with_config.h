#pragma once

#include <vector>

#include "game.h"

// Takes away what shows coins and diamonds for players who have none, and for a child.
class UseCurrencyWithConfig : public Component {
 public:
  std::vector<Ref<SceneObject>> objs;
  void Refresh();
};
