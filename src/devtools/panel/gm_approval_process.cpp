/*
 * Lets the approval setting be switched from a small panel. GMApprovalProcess fills its object
 * from a template when it is enabled, and ApprovalPanel shows and flips the stored preference.
 */
#include "devtools/panel/gm_approval_process.h"

#include "base/preference_keys.h"
#include "bridge/qrd_helper.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"

DESCRIBE(GMApprovalProcess) {
  method("Show", &GMApprovalProcess::Show);
}
DESCRIBE(ApprovalPanel) {
  field("label", &ApprovalPanel::label).Required();
  method("OnApprovalProcessBtnClicked", &ApprovalPanel::OnApprovalProcessBtnClicked);
  method("OnCloseBtnClicked", &ApprovalPanel::OnCloseBtnClicked);
}

void GMApprovalProcess::OnEnabled() {
  // Enabled again, the object still has its panel, and a second one must not be added.
  if (object().children().empty())
    Instantiate(*LoadResource<Template>("templates/devtools/Approval"), &object());
}

void ApprovalPanel::Refresh() {
  const bool isOn = preferences().GetInt(PreferenceKey::kApproves) == 1;
  label->SetText(isOn ? "Approval Process ON" : "Approval Process OFF");
}

void ApprovalPanel::OnApprovalProcessBtnClicked() {
  // Stores 1 or 0. Anything but 1 counts as off, so the first press on a missing value turns it
  // on.
  preferences().SetInt(PreferenceKey::kApproves, preferences().GetInt(PreferenceKey::kApproves) != 1);
  preferences().Save();
  Refresh();
  if (QRDHelper::IsSetUp()) QRDHelper::Instance()->ClearQrdState();
}

void ApprovalPanel::OnCloseBtnClicked() {
  // The parent is switched off, as that is the object which gets switched on to show the panel.
  object().parent()->SetActive(false);
}
