#pragma once

#include "engine/draw/particles.h"
#include "engine/ui/graphic.h"
#include "game.h"

// A chest that waits, shakes, and opens in a light of its own.
class GiftChest : public Component {
 public:
  std::vector<Ref<Sprite>> closed, open;  // richer with each step
  Ref<Image> picture;
  Ref<SceneObject> light;  // behind it, once it is open
  Ref<ParticleSystem> burst;
  float shakeTime = 0.5f;  // seconds

  void Close(int step);
  int Step(int claims) const { return std::clamp(claims, 0, int(closed.size()) - 1); }
  Routine Open(int step, std::function<void()> sound);
};
