#pragma once

#include "engine/ui/graphic.h"
#include "home/menu/menu_anim_item.h"
#include "home/menu/menu_notch_bars.h"
#include "navigation/main_menu.h"
#include "ui/use_currency_with_config.h"

// The menu over all screens, with a bar that some of them show. When a song is left, it comes anew and opens the
// screen that was asked for.
class MenuSceneUGUI : public MainMenu {
 public:
  Ref<AnimMenuControll> menuAnimator;
  Ref<SceneObject> paneleffect;
  Ref<SceneObject> smoothScene;  // covers the way into a song
  Ref<Label> lbDiamond, lbCoin;
  Ref<MenuBtnControll> btnSonglistConl, btnSocialConl, btnOnlineConl;
  Ref<MenuButtonBarX> MenuBarX;  // stands for them on a screen with a notch
  Ref<UseCurrencyWithConfig> useCurrencyWithConfig;
  MainMenuState currentState = MainMenuState::None;
  bool readyStart = false;  // has had its first frame since its data came
  Scenes sceneNext = Scenes::IntroScene;

  void SetMenuState(MainMenuState next) override;
  void SetMenuBtn(MergeSceneType type) override;  // lights it, and does no more
  void SwitchTab(bool isSonglist) override;
  void SwitchTab(MergeSceneType type) override;  // as if it was tapped
  void ChangeToMainGame() { StartRoutine(EnterSong({})); }
  void ChangeToMainGameReplay() { StartRoutine(EnterSong(std::string("replay"))); }
  void OpenLivePopup();
  void OpenCoinPopup();
  void OpenDiamondPopup();

  void OnEnabled() override;
  void OnFirstFrame() override;
  void OnEnableFS() override;
  void OnSet(const Any& data) override;

 private:
  Routine OpenNext(Any data);
  Routine EnterSong(Any data);
  void RefreshTopBar();
};
