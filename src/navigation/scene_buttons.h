#pragma once

#include "game.h"
#include "navigation/project_constants.h"

// For a button in a scene file that opens a screen or popup.
class GotoScene : public Component {
 public:
  Scenes sceneName = Scenes::IntroScene;
  void GoScene();
  void GoPopUp();
};

namespace Cantrels {

// The same for a popup that doesn't fit into a room of players.
class PopupButton : public Component {
 public:
  Scenes popupScene = Scenes::IntroScene;
  std::string popup;  // in its place, a template's name
  void OpenSpecifiedPopup();
};

}  // namespace Cantrels
