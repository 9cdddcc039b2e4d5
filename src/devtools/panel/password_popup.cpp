/*
 * Fills a popup with a title and an empty input field, then hands the typed text or the refusal to
 * the callbacks that came with the data.
 */
#include "devtools/panel/password_popup.h"

#include "engine/data/describe.h"

DESCRIBE(PasswordPopup) {
  base<SVView>();
  field("title", &PasswordPopup::title).Required();
  field("inputField", &PasswordPopup::inputField).Required();
  method("OnYesBtnClicked", &PasswordPopup::OnYesBtnClicked);
  method("OnNoBtnClicked", &PasswordPopup::OnNoBtnClicked);
  method("ShowSample", &PasswordPopup::ShowSample);
}

void PasswordPopup::OnSet(const Any& data) {
  const auto* const given = data.As<PasswordPopupData>();
  if (!given) return;
  messageData_ = *given;
  title->SetText(messageData_.title);
  inputField->SetText("");
}

void PasswordPopup::OnAfterShow() {
  SVView::OnAfterShow();
  inputField->Focus();
}

void PasswordPopup::OnYesBtnClicked() {
  const std::string entered = inputField->Text();
  inputField->SetText("");
  // The callback is copied before the call, so it stays whole even if it sets new data on this
  // popup while it runs.
  if (const auto submit = messageData_.OnSubmit) submit(entered);
}

void PasswordPopup::OnNoBtnClicked() {
  if (const auto cancel = messageData_.OnCancel) cancel();
  OnClose();
}
