#pragma once

#include "base/bus/message_bus.h"
#include "catalogue/assets/load_web_image.h"
#include "engine/ui/controls.h"
#include "home/kids/config_kid_mode_avatar.h"
#include "ui/text/text_orv.h"

// The switch in home's top bar that gives the game to a child and back, with the child's picture and name.
// The way back may ask for the device's lock.
class KidModeController : public Component {
 public:
  Ref<Toggle> toggle;
  Ref<SceneObject> normalModeText, kidModeText;  // one of them is seen
  Ref<LoadWebImage> kidModeAvatar;
  Ref<TextOrv> kidModeName;

  void Refresh();
  void OnToggleValueChanged();
  void DoSwitchMode();
  void ButtonKidModeAvatar_OnClick();

  // The offer that comes with the first entry: shall the way back ask for the lock?
  static void HandleShowAuthentication();

  void OnCreated() override { Refresh(); }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static void HandleUsePasscode();
  static void HandleNotUsePasscode();
  static void ShowMessagePopup(const char* text);

  void OnEvaluatePolicyFinished(const std::string& answer);
  void OnOfferAnswered(const std::string& answer);
  void HandleToggleUI();
  void SetKidModeAvatarName();
  void ShowAvatar(const std::string& address);
  void OnSetKidModeAvatar(Message& message);
  void OnSetKidModeName(Message& message);
};
