#pragma once

#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// Asks for a password. Whoever opened it decides what becomes of it, and closes the popup.
class PasswordPopup : public SVView {
 public:
  struct PasswordPopupData {
    std::string title;
    std::function<void(const std::string&)> OnSubmit;
    std::function<void()> OnCancel;
  };

  Ref<TextOrv> title;
  Ref<InputField> inputField;

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnYesBtnClicked();
  void OnNoBtnClicked();
  void OnKeyBack() override { OnNoBtnClicked(); }
  void ShowSample() { OnSet(PasswordPopupData{.title = "PASSWORD REQUIRED!"}); }

 private:
  PasswordPopupData messageData_;
};
