#pragma once

#include "game.h"

// A bar that slides between two places, in view and out of it.
class MenuAnimItem : public Component {
 public:
  Ref<SceneObject> animIn, animOut;

  void SetActive(bool active);
  void SetActiveLocal(bool isActive);  // the same beside its siblings, in and out at different speeds
  void Place(bool isActive);           // at once

 private:
  const SceneObject* Marker(bool isActive) const { return (isActive ? animIn : animOut).Get(); }
};

// Those of the menu layer.
class AnimMenuControll : public Component {
 public:
  Ref<MenuAnimItem> top, bot;  // none at the bottom: only older screens have one there
  void SetTop(bool active) { top->SetActive(active); }
  void SetBot(bool active) {
    if (bot) bot->SetActive(active);
  }
};
