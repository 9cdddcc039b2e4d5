/*
 * Adds a tutorial entry, links and a way back to the switches inherited from SoundAndTouch; Show
 * opens the panel.
 */
#pragma once

#include "home/settings/sound_and_touch.h"

// The child's settings, over its profile.
class KidModeSettingPopup : public SoundAndTouch {
 public:
  Ref<SceneObject> tutorial;

  void Show();
  void ButtonBack_OnClick() { object().SetActive(false); }
  void OnTutorialClicked();
  void OnChooseLanuageClicked();
  void OnClickSpeicalThankPopup();

 private:
  void OnSoundSwitched(bool isOn) override;
};
