#pragma once

#include "engine/ui/graphic.h"
#include "home/menu/menu_anim_item.h"
#include "home/menu/menu_notch_bars.h"
#include "navigation/main_menu.h"
#include "ui/use_currency_with_config.h"

// Today's menu, with bars that some screens show.
class MenuSceneUGUI : public MainMenu {
 public:
  Ref<AnimMenuControll> menuAnimator;
  Ref<SceneObject> paneleffect;
  Ref<Label> lbDiamond, lbCoin;
  Ref<MenuBtnControll> btnSonglistConl, btnSocialConl, btnOnlineConl, btnSearchConl;
  Ref<MenuButtonBarX> MenuBarX;  // stands for them on a screen with a notch
  Ref<UseCurrencyWithConfig> useCurrencyWithConfig;
  MainMenuState currentState = MainMenuState::None;

  void SetMenuState(MainMenuState next) override;
  void SetMenuBtn(MergeSceneType type) override;  // lights it, and does no more
  void SwitchTab(bool isSonglist) override;
  void SwitchTab(MergeSceneType type) override;  // as if it was tapped
  void OpenLivePopup();
  void OpenCoinPopup();
  void OpenDiamondPopup();

  void OnEnabled() override;
  void OnFirstFrame() override;

 private:
  void RefreshTopBar();
};
