#pragma once

#include "engine/ui/controls.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "onboarding/pointers/tooltip.h"
#include "ui/visual_state/visual_state.h"

// The light part of the screen. A click on it can press the button that is seen there.
class HighlightButton : public Button {
 public:
  void LookAt(const SceneObject& element);
  void PressBeneath() const;

 private:
  Ref<Control> beneath_;
};

// Dims the screen but for one element, and says a word about it. It follows the element, and goes with it.
class HighlightPanel : public Component {
 public:
  void Open(OnboardingManager::Highlight highlight);
  void Close();
  bool IsShown() const { return object().IsActive(); }
  bool TakeBack();  // the back key; answers whether it was for this
  void SetTakesTouches(bool takesTouches);

  void Highlight_OnClick();
  void Panel_OnClick();
  void ButtonExit_OnClick();

  void OnLateFrame() override;

  Ref<CanvasGroup> all;
  Ref<Image> panel, unmask, line;  // what takes touches, the light part, and the line around it
  Ref<SceneObject> exitBtn;
  Ref<Tooltip> tooltip;
  Ref<VisualState> tooltipVS;  // by the title

 private:
  void Place();
  static std::string WhatIsOpen();

  OnboardingManager::Highlight shown_;
  std::string openedOver_;
  double begun_ = 0;
};
