#pragma once

#include "engine/ui/controls.h"
#include "ui/visual_state/visual_state.h"

// The switches for music and haptics, which a player and a child have alike.
class SoundAndTouch : public Component {
 public:
  std::vector<Ref<SceneObject>> groupSoundOn, groupSoundOff;  // one of the two is seen
  Ref<SceneObject> hapticBtn;                                 // not seen where the game has no haptics
  Ref<VisualState> hapticVS;                                  // 0 off, 1 on
  Ref<ScrollView> scrollContent;

  void OnSoundChange();
  void OnHapticChange();
  void ResetContentScrollView() { scrollContent->SetPosition({0, 1}); }

 protected:
  void ShowSwitches();
  virtual void OnSoundSwitched(bool isOn) = 0;
  virtual void OnHapticSwitched(bool /*isOn*/) {}

 private:
  void ShowSound(bool isOn);
  bool ShowHaptic();  // answers whether it is on
};
