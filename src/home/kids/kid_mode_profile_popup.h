#pragma once

#include "base/bus/message_bus.h"
#include "catalogue/assets/load_web_image.h"
#include "engine/ui/controls.h"
#include "home/kids/config_kid_mode_avatar.h"
#include "home/kids/kid_mode_setting_popup.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/visual_state/visual_state.h"

enum class KidModeProfilePopupState : int32_t {
  ProfileSettings = 0,
  OnboardingAvatar = 1,
  OnboardingName = 2
};

struct KidModeProfilePopupData {
  KidModeProfilePopupState state = KidModeProfilePopupState::ProfileSettings;
  bool showSetting = false;
};

// Who the child is: in its first visit a name, then a picture; later both at once, with the settings behind a
// gear.
class KidModeProfilePopup : public SVView {
 public:
  using State = KidModeProfilePopupState;

  Ref<SceneObject> avatarItem;  // a pattern: a toggle with a LoadWebImage below it
  Ref<VisualState> vs;          // a state for each of the popup's
  Ref<LoadWebImage> avatarImage;
  Ref<InputField> kidName;
  Ref<SceneObject> buttonSetupPassword;
  Ref<KidModeSettingPopup> settingPopup;

  void ButtonClose_OnClick();
  void ButtonDone_OnClick();
  void ButtonEdit_OnClick();
  void ButtonSetupPassword_OnClick();
  void ButtonSettings_OnClick() { settingPopup->Show(); }

  void OnSet(const Any& data) override;
  Routine OnBeforeShow() override;
  void OnAfterShow() override;
  void OnAfterHide() override;
  void OnKeyBack() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void ShowSample();
  void ShowSampleName();
  void ShowSampleAvatar();

 private:
  void SetPopupState(State state);
  void GenerateAvatarToggles();
  void Avatar_OnToggle(size_t index, bool isOn);
  void SetCurrentAvatar(size_t index);
  void SetKidName();
  void LetNameBeTouched(bool isOpen);
  void InputField_EndEdit();
  const char* NameError() const;  // the key of a text, or none
  void ShowMessagePopup(const char* message, bool isEditing);
  bool IsPasswordNotSet() const;
  void OnEvaluatePolicyFinished(const std::string& answer);
  void OnForceClose(Message&) { OnClose(); }

  State state_ = State::ProfileSettings;
  bool showSetting_ = false;
  std::vector<ConfigKidModeAvatar::Row> avatarModels;
  std::vector<Ref<Toggle>> avatarToggles;
  bool isTyping_ = false;
  bool isPopupClosed = true;  // no message of this view is open
};
