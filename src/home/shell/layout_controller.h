#pragma once

#include "home/menu/menu_anim_item.h"
#include "home/shell/content_scene_controller.h"
#include "navigation/main_menu.h"

// Slides home's own bars in and out, and gives the tabs the room that the bottom bar leaves.
class LayoutController : public Component {
 public:
  Ref<MenuAnimItem> animTop, animBot;
  Ref<ContentSceneController> content;
  MainMenuState currentState = MainMenuState::None;

  void InitState(MainMenuState state);  // at once, as home opens
  void RefreshPanelState();

  void OnEnabled() override;

 private:
  void OnSetMainMenuState(Message& message);
};
