#pragma once

#include <vector>

#include "engine/input/touch.h"
#include "game.h"

namespace Orvane {

// Answers each touch of a menu with a light under the finger and a click.
class MenuTapController : public Component {
 public:
  Ref<SceneObject> _tapEffectPref;  // inactive
  Ref<Camera> _touchCamera;         // none: that of the interface
  Vec2 _effectScale{1, 1};

  void OnCreated() override;

 private:
  void OnFinger(const Finger& finger);

  Vec2 _tapPosition;
  std::vector<Ref<SceneObject>> _tapEffectPool;
};

// The light itself: a ring that opens, and sparks that fly from it.
class MenuTapLight : public Component {
 public:
  Ref<SceneObject> ring;
  std::vector<Ref<SceneObject>> sparks;
  void OnEnabled() override;
};

}  // namespace Orvane
