#pragma once

#include "game.h"

// Stands at a border of the field, however wide that is: -1 is the left one, 1 the right one.
class AtFieldSide : public Component {
 public:
  float side = 1;

  void OnFirstFrame() override;

 private:
  void Place();
};
