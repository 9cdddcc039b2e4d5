#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/animator.h"
#include "engine/ui/controls.h"
#include "home/menu/menu_anim_item.h"
#include "home/menu/menu_btn_controll.h"
#include "legacy/home/welcome/on_boarding.h"
#include "navigation/main_menu.h"

// The menu of the oldest homes: round counters above, the ways between the homes below.
class MainMenuController : public MainMenu {
 public:
  Ref<AnimMenuControll> menuAnimator;
  Ref<Label> lblcoinAnim;                // "+20", once a song has brought coins
  Ref<Label> lbLife2, lbLifeCountdown2;  // "∞" for who needs none
  Ref<SceneObject> goLifeCountdown2;
  Ref<SceneObject> Homes;
  Ref<Toggle> btnSongList, btnHome;  // the tabs of today's songs, and the page with all
  Ref<MenuBtnControll> btnSonglistConl, btnSocialConl;
  Ref<SceneObject> tfTop, tfBot, tfHand, goOnboardingOnline;  // points at the battles
  Ref<OnboadingAnimation> onboardingAnm;
  MainMenuState currentState = MainMenuState::None;

  void SetMenuState(MainMenuState next) override;
  void SetMenuBtn(MergeSceneType type) override;
  void SwitchTab(bool isSonglist) override { (isSonglist ? btnSonglistConl : btnSocialConl)->OnClick(); }
  void SwitchTab(MergeSceneType type) override { SwitchTab(type != MergeSceneType::SOCIAL); }
  void OpenSongs(bool isOn);  // the older home
  void OpenPage(bool isOn);   // the oldest one
  void OpenShop();

  // Between places in the world.
  void ActiveOnboardingOnline(Vec3 top, Vec3 bot, Vec3 end);
  void OffOnboardingOnline() { goOnboardingOnline->SetActive(false); }

  void OnEnabled() override;
  void OnDisabled() override;
  void ShowSample();

 private:
  void OnLifeCountDown(Message& message);
  void OnCoinChanged(Message& message);
};
