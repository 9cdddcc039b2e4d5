#pragma once

#include "base/bus/message_bus.h"
#include "engine/time/scheduler.h"
#include "engine/ui/controls.h"
#include "ui/text/text_orv.h"

// Who the player is and how far they have come: the profile tab of home, and the small picture in its top bar.
// What a place doesn't have is left out.
class UserProfileUGUI : public Component {
 public:
  Ref<TextOrv> txtName, txtLevel, txtStar, txtCrown, txtLanguage;
  Ref<TextOrv> txtExperience;  // "120 / 150"
  Ref<Image> ImgAvatar, imgFlag, imageFrameAvatar;
  Ref<Slider> expSlider;
  Ref<Button> closeButton;
  bool IsIncludeLocalizationLevel = false;  // "Level 4" instead of "4"
  Ref<SceneObject> settings;                // the way there, while there are any

  void OnRefreshUI(Message& message);
  void UpdateLanguage(Message& message);
  void OnCloseUserProfile();
  void OnSettingsClicked();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();
  void ShowLanguage();
  DelayedCall engagement_;
};
