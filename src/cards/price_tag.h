#pragma once

#include "game.h"
#include "ui/text/text_orv.h"

// What something costs, in the colour of diamonds or of coins.
class PriceTag : public Component {
 public:
  Ref<TextOrv> label;
  Ref<SceneObject> diamond, coin;
  Ref<Image> frame;
  Colour diamondColour, coinColour;
  void Show(int amount, bool isCoins = false);
};
