#pragma once

#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"

// Whether the perfect line follows the player's touches, or stays at a height of their own.
class PerfectAreaSettingPopup : public SVView {
  DESCRIBED;

 public:
  void OnSet(const Any& data) override;
  void OnKeyBack() override;

  void ButtonSetPosition_OnClick();
  void ButtonDone_OnClick();
  void ButtonClose_OnClick();

  void ShowSample() { ShowChoice(false); }
  void ShowSampleFixed() { ShowChoice(true); }
  void ShowSampleHeight();

 private:
  void ShowChoice(bool isFixed);
  void OnFixedPerfectAreaToggle(bool isFixed);
  void OnAdaptableToggle(bool isAdaptable) { fixToggle->SetOn(!isAdaptable); }
  void OnScrollbarValueChanged(float share);
  void ShowHeight(float share);

  Ref<SceneObject> perfectAreaArrangerRect;  // where the height is set
  Ref<Slider> scrollbar;                     // a share of the screen's height
  Ref<SceneObject> perfectArea;
  Ref<SceneObject> setPerfectAreaPositionBtn;
  Ref<Toggle> adaptableToggle, fixToggle;  // one of them is on
  Ref<SceneObject> onboarding;             // says how
};

// Tells once that there is a choice.
class PerfectAreaOnboardingPopup : public SVView {
 public:
  void ButtonGoToSetting_OnClick();
  void ButtonNoThanks_OnClick();
  void ShowSample() {}
};

// Before a first tap, to players of its experiment who know the game a little.
void OfferPerfectAreaSetting();
