#pragma once

#include "engine/ui/graphic.h"
#include "home/menu/menu_anim_item.h"
#include "navigation/main_menu.h"
#include "shop/use_currency_with_config.h"

// The menu over all screens, with a bar that some of them show. When a song is left, it comes anew and opens the
// screen that was asked for.
class MenuSceneUGUI : public MainMenu {
 public:
  Ref<AnimMenuControll> menuAnimator;
  Ref<SceneObject> paneleffect;
  Ref<Label> lbDiamond, lbCoin;
  Ref<UseCurrencyWithConfig> useCurrencyWithConfig;
  MainMenuState currentState = MainMenuState::None;
  bool readyStart = false;  // has had its first frame since its data came
  Scenes sceneNext = Scenes::IntroScene;

  void SetMenuState(MainMenuState next) override;
  void OpenCoinPopup();
  void OpenDiamondPopup();

  void OnEnabled() override;
  void OnFirstFrame() override;
  void OnEnableFS() override;
  void OnSet(const Any& data) override;

 private:
  Routine OpenNext(Any data);
  void RefreshTopBar();
};
