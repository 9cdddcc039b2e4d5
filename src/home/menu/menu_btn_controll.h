#pragma once

#include "base/bus/message_bus.h"
#include "config/holder/home_tab.h"
#include "engine/ui/controls.h"
#include "ui/effects/scale_anim_bar.h"

// Lets one press through, and none for a moment after it.
class TimerSwichBtnMenu : public Component {
 public:
  float timelc = 0;  // seconds since then
  bool timerState = false;
  float deltaTime = 0.25f;

  bool StartTimer();  // whether the press counts
  void OnFrame() override;
};

// A tab of the menu layer's bottom bar, which leads to the older home screen.
class MenuBtnControll : public Component {
 public:
  Ref<ScaleAnimBar> objActiveBar;  // the light that runs to the chosen one
  Ref<SceneObject> objIcon;        // which then bumps
  MergeSceneType type = MergeSceneType::NONE;
  Ref<TimerSwichBtnMenu> myTimer;
  Ref<Button> myBtnMenu;  // none: its own
  Ref<Label> myTxt;
  Colour disableColor, enableColor;
  bool lockSwap = false;

  void OnClick();
  void SetActive();  // lights it, and does no more
  void ToggleBtn(bool isOn);
  void OnQuickMatch();

  void OnCreated() override;

 private:
  void OnLock(Message& message);
  void OpenOlderHome(const char* placement);
};
