/*
 * Runs the switch between normal and child's mode and shows the child's name and picture. A tap
 * goes to DoSwitchMode, directly or, when leaving a child's mode that uses the lock, after the
 * device has answered in OnEvaluatePolicyFinished. The same answer also serves the offer made by
 * HandleShowAuthentication, and KidMode::IsOfferPast tells the two apart. The switch stays
 * disabled from the start of a change until SwitchModePopup closes.
 */
#include "home/kids/kid_mode_controller.h"

#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "home/kids/kid_mode.h"
#include "home/kids/kid_mode_event_tracking.h"
#include "home/kids/kid_mode_profile_popup.h"
#include "home/kids/switch_mode_popup.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "services/device_passcode.h"
#include "ui/toast_message.h"

using State = KidModeProfilePopupState;
using Tracking = KidModeEventTracking;

DESCRIBE(KidModeController) {
  field("toggle", &KidModeController::toggle).Required();
  field("normalModeText", &KidModeController::normalModeText).Required();
  field("kidModeText", &KidModeController::kidModeText).Required();
  field("kidModeAvatar", &KidModeController::kidModeAvatar).Required();
  field("kidModeName", &KidModeController::kidModeName).Required();
  method("OnToggleValueChanged", &KidModeController::OnToggleValueChanged);
  method("ButtonKidModeAvatar_OnClick", &KidModeController::ButtonKidModeAvatar_OnClick);
}

namespace {

// The mode in force, as opposed to KidMode::IsChosen, which is the stored choice that DoSwitchMode
// turns over.
bool IsInKidMode() {
  return ABTestManager::Instance()->IsInKidMode();
}
void OpenKidProfile(State state) {
  SV_Root::Instance()->LoadScreen("KidModeProfilePopup", KidModeProfilePopupData{.state = state});
}

}  // namespace

// ---- The switch

void KidModeController::OnEnabled() {
  MessageBus::Hear(MessageBusType::OnSetKidModeAvatar, this, &KidModeController::OnSetKidModeAvatar);
  MessageBus::Hear(MessageBusType::OnSetKidModeName, this, &KidModeController::OnSetKidModeName);
  devicePasscode().onEvaluatePolicyFinished.Add(this, &KidModeController::OnEvaluatePolicyFinished);
}
void KidModeController::OnDisabled() {
  devicePasscode().onEvaluatePolicyFinished.Remove(this, &KidModeController::OnEvaluatePolicyFinished);
}

// Brings the switch back in line with the mode in force, so it also undoes a tap that led to
// nothing.
void KidModeController::Refresh() {
  toggle->object().SetActive(true);
  toggle->SetSilently(IsInKidMode());
  if (IsInKidMode()) SetKidModeAvatarName();
  HandleToggleUI();
}
void KidModeController::HandleToggleUI() {
  normalModeText->SetActive(!toggle->IsOn());
  kidModeText->SetActive(toggle->IsOn());
}

void KidModeController::OnToggleValueChanged() {
  if (!IsInKidMode() || !KidMode::IsPasscodeUsed()) return DoSwitchMode();
  // The tap has already moved the switch. It goes back to the child's side until the device
  // answers, and stays there if the answer is no.
  toggle->SetSilently(true);
  devicePasscode().EvaluatePolicy();
}

void KidModeController::DoSwitchMode() {
  if (!toggle->interactable) return;  // a switch is under way
  // Derived from the stored choice and not from the toggle, which OnToggleValueChanged may just
  // have put back.
  const bool isToKidMode = !KidMode::IsChosen();
  if (isToKidMode && SV_Root::Instance()->LoadingPopup()) return Refresh();  // what comes is the grown-up's
  // Together with the check at the top this lets one change run at a time: a second tap or a late
  // answer from the device would otherwise turn the choice over again.
  toggle->interactable = false;
  toggle->SetSilently(isToKidMode);
  HandleToggleUI();
  isToKidMode ? Tracking::LogKidModeActivate() : Tracking::LogKidModeDeactivate();
  KidMode::Choose(isToKidMode);
  // The popup may outlive this controller, so the callback holds a Ref and tests it before use.
  const auto onClosed = [self = Ref<KidModeController>(this)] {
    if (!self) return;
    self->toggle->interactable = true;
    self->Refresh();
  };
  SV_Root::Instance()->LoadScreen("SwitchModePopup", SwitchModePopupData{.onClosed = onClosed});
}

// ---- The lock

void KidModeController::HandleShowAuthentication() {
  // Nothing here ends the offer; that is left to KidMode::EndOffer.
  if (KidMode::IsOfferPast()) return;
  Tracking::LogPasswordPermissionShown(Tracking::Location::intro);
  const auto decline = [] {
    Tracking::LogPasswordPermissionReject(Tracking::Location::intro);
    Tracking::LogIntructPasswordPopupShown();
    ShowMessagePopup("1291");
  };
  // Yes leads to the device's lock, No to a message whose closing opens the name step. There is no
  // close button, so the question isn't left without an answer.
  SV_Root::Instance()->LoadPopup("MessagePopup",
                                 MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::YesNo,
                                                                .title = Localization::Get("325"),
                                                                .content = Localization::Get("1290"),
                                                                .OnYes = HandleUsePasscode,
                                                                .OnNo = decline,
                                                                .showClose = false});
}
void KidModeController::HandleUsePasscode() {
  // The result comes later, through OnEvaluatePolicyFinished. Without a lock on the device there
  // is nothing to ask, so a message follows and then the name step.
  if (devicePasscode().IsTouchIDSetup()) return devicePasscode().EvaluatePolicy();
  Tracking::LogNoPasswordPopupShown();
  ShowMessagePopup("1315");
}
void KidModeController::HandleNotUsePasscode() {
  OpenKidProfile(State::OnboardingName);
}
// It takes the question's place at once: nobody gets into a song between them.
void KidModeController::ShowMessagePopup(const char* text) {
  SV_Root::Instance()->LoadPopup("MessagePopup",
                                 MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                                .title = Localization::Get("325"),
                                                                .content = Localization::Get(text),
                                                                .OnClose = HandleNotUsePasscode});
}

void KidModeController::OnEvaluatePolicyFinished(const std::string& answer) {
  // Every enabled controller hears the device's answers, whoever asked. Outside the child's mode
  // they don't concern it.
  if (!IsInKidMode()) return;
  if (!KidMode::IsOfferPast()) return OnOfferAnswered(answer);
  // The child's profile takes the answer itself.
  if (SV_Root::Instance()->CurrentScreen() == "KidModeProfilePopup" || !KidMode::IsPasscodeUsed()) return;
  // If the device's lock has been removed since, the wish for it is dropped and the switch goes
  // ahead; otherwise there would be no way back out of the child's mode. The text is searched, not
  // compared, as the answer may hold more than this mark.
  const bool isNotSet = answer.find(DevicePasscode::PASSCODE_NOT_SET) != answer.npos;
  if (isNotSet) KidMode::UsePasscode(false);
  if (isNotSet || answer == DevicePasscode::SUCCESS) DoSwitchMode();
}
void KidModeController::OnOfferAnswered(const std::string& answer) {
  const bool isRight = answer == DevicePasscode::SUCCESS;
  Tracking::LogPasswordPermissionAccept(Tracking::Location::intro, isRight);
  if (isRight) {
    // The lock is put to use only after it has worked once, so a failed or cancelled try leaves
    // the setting as it was.
    KidMode::UsePasscode(true);
    Orvane::Playlist::UI::ToastMessage::ShowText(Localization::Get("1312"), 1);
    OpenKidProfile(State::OnboardingName);
  } else if (answer.find(DevicePasscode::CANCELED) != answer.npos) {
    ShowMessagePopup("1315");
  }
}

// ---- Who plays

void KidModeController::ButtonKidModeAvatar_OnClick() {
  OpenKidProfile(State::ProfileSettings);
}

// Without pictures both name and picture stay neutral and the profile isn't touched.
void KidModeController::SetKidModeAvatarName() {
  PlayerDataModel& player = Profile();
  const auto avatars = KidAvatars();
  kidModeName->SetPlainText(avatars.empty() ? "" : player.kidProfileName);
  if (avatars.empty()) return ShowAvatar("");
  // An id below 1 means that none was chosen, and the first by position is written into the
  // profile. With ids 7 and 3 in that order, 0 becomes 7. An unknown id such as 9 is kept, but the
  // default picture is shown.
  if (player.kidModeAvatarId < 1) player.kidModeAvatarId = avatars.front()->id;
  const auto chosen =
      std::ranges::find(avatars, player.kidModeAvatarId, [](const auto& row) { return row->id; });
  ShowAvatar(chosen == avatars.end() ? "" : (*chosen)->square_cover);
}
void KidModeController::ShowAvatar(const std::string& address) {
  address.empty() ? kidModeAvatar->LoadDefaultImg() : kidModeAvatar->ForceUpdateImgUrl(address);
}
// Changes only what is seen; the profile isn't written here. A message without a text gives an
// empty address and so the default picture.
void KidModeController::OnSetKidModeAvatar(Message& message) {
  ShowAvatar(message.data.Or(std::string()));
}
void KidModeController::OnSetKidModeName(Message& message) {
  kidModeName->SetPlainText(message.data.Or(std::string()));
}
