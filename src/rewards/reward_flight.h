#pragma once

#include "engine/ui/graphic.h"
#include "game.h"

// Takes what was in a gift to where it is kept: coins and diamonds fly to their counters, in an arc.
class RewardFlight : public Component {
 public:
  Ref<SceneObject> coins, diamonds;  // the counters' pictures
  float time = 0.5f;                 // seconds

  // Lets the counters stand where the screen below has its own.
  void StandAsBelow();
  // From that object, as it lights up. Answers after how many seconds all have landed.
  float Fly(const SceneObject& from, int coin, int diamond);

 private:
  float Launch(const SceneObject& from, const SceneObject& to, int amount);
};
