#pragma once

#include "engine/time/tween.h"
#include "engine/ui/graphic.h"
#include "game.h"

// A balance at the top of a screen. When it changes, the counter bumps, sounds, and counts on to the new one.
class CurrencyCounter : public Component {
 public:
  int CurrentValue = -1;  // -1: none was shown yet

 protected:
  void Show(int balance, Label& label, SceneObject& bump, float delay);

 private:
  int shown_ = 0;  // while it counts
  Tween count_;
};

class CoinTopbar : public CurrencyCounter {
 public:
  Ref<Label> lbCoin;
  Ref<SceneObject> coinAnm;  // bumps
  void OnEnabled() override;
};

class DiamondTopbar : public CurrencyCounter {
 public:
  Ref<Label> lbDiamond;
  Ref<SceneObject> diamondAnm;  // bumps
  void OnEnabled() override;
};
