/*
 * Shows the child's name and picture and lets them be changed, either in two onboarding steps or
 * together in the profile. OnSet fills the view and chooses the state, then OnAfterShow selects
 * the stored avatar. The state decides whether the name can be touched at once, whether the
 * password button may show and when events are logged. A name passes NameError before SetKidName
 * writes it to the profile and announces it; SetCurrentAvatar writes and announces the picture.
 * Saving is asked for on a change of state and after hiding.
 */
#include "home/kids/kid_mode_profile_popup.h"

#include "base/util/bad_word_filter_service.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/scheduler.h"
#include "home/kids/kid_mode.h"
#include "home/kids/kid_mode_event_tracking.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "services/device_passcode.h"
#include "ui/toast_message.h"

DESCRIBE(KidModeProfilePopup) {
  using Popup = KidModeProfilePopup;
  base<SVView>();
  field("avatarItem", &Popup::avatarItem).Required();
  field("vs", &Popup::vs).Required();
  field("avatarImage", &Popup::avatarImage).Required();
  field("kidName", &Popup::kidName).Required();
  field("buttonSetupPassword", &Popup::buttonSetupPassword).Required();
  field("settingPopup", &Popup::settingPopup).Required();
  method("ButtonClose_OnClick", &Popup::ButtonClose_OnClick);
  method("ButtonDone_OnClick", &Popup::ButtonDone_OnClick);
  method("ButtonEdit_OnClick", &Popup::ButtonEdit_OnClick);
  method("ButtonSetupPassword_OnClick", &Popup::ButtonSetupPassword_OnClick);
  method("ButtonSettings_OnClick", &Popup::ButtonSettings_OnClick);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleName", &Popup::ShowSampleName);
  method("ShowSampleAvatar", &Popup::ShowSampleAvatar);
}

namespace {

constexpr size_t kShortestName = 2, kLongestName = 12;  // without the blanks around it
constexpr float kBetweenMessages = 0.5f;                // seconds

// One that nobody has named yet.
std::string ChildsName() {
  const std::string& name = Profile().kidProfileName;
  return name.empty() ? Localization::Get("LittleStar") : name;
}

}  // namespace

// ---- Its life

void KidModeProfilePopup::OnEnabled() {
  SVView::OnEnabled();
  MessageBus::Hear(MessageBusType::UserProfileClose, this, &KidModeProfilePopup::OnForceClose);
  devicePasscode().onEvaluatePolicyFinished.Add(this, &KidModeProfilePopup::OnEvaluatePolicyFinished);
}
void KidModeProfilePopup::OnDisabled() {
  devicePasscode().onEvaluatePolicyFinished.Remove(this, &KidModeProfilePopup::OnEvaluatePolicyFinished);
}

// The name must be in its field before SetPopupState, which selects all of it in OnboardingName.
// Without data, as from ShowSample, the profile state is shown and the settings stay shut.
void KidModeProfilePopup::OnSet(const Any& data) {
  const auto given = data.Or(KidModeProfilePopupData());
  showSetting_ = given.showSetting;
  KidMode::EndOffer();
  GenerateAvatarToggles();
  kidName->SetSilently(ChildsName());
  settingPopup->object().SetActive(false);
  SetPopupState(given.state);
}

Routine KidModeProfilePopup::OnBeforeShow() {
  co_await SVView::OnBeforeShow();
  if (showSetting_) settingPopup->Show();
}
void KidModeProfilePopup::OnAfterShow() {
  SVView::OnAfterShow();
  if (avatarModels.empty()) return;
  // With ids 1 to 6 in order, a stored id of 3 gives index 2; an id that no row has gives index 0.
  const auto chosen =
      std::ranges::find(avatarModels, Profile().kidModeAvatarId, [](const auto& row) { return row->id; });
  const size_t index = chosen == avatarModels.end() ? 0 : size_t(chosen - avatarModels.begin());
  // A toggle that is on already is applied directly; the other is turned on and gets to
  // SetCurrentAvatar through Avatar_OnToggle.
  avatarToggles[index]->IsOn() ? SetCurrentAvatar(index) : avatarToggles[index]->SetOn(true);
}
void KidModeProfilePopup::OnAfterHide() {
  SVView::OnAfterHide();
  PlayerDataService::Instance()->ForceSave(true);
}

void KidModeProfilePopup::SetPopupState(State state) {
  // Comes first, since IsPasswordNotSet reads it below.
  state_ = state;
  vs->SetState(int(state), true);
  buttonSetupPassword->SetActive(IsPasswordNotSet());
  LetNameBeTouched(state == State::OnboardingName);
  if (state == State::OnboardingName) kidName->SelectAll();
  PlayerDataService::Instance()->ForceSave(true);
}

// ---- The picture

void KidModeProfilePopup::GenerateAvatarToggles() {
  // The view can be set more than once, and the toggles made the first time are kept. With no
  // avatars the list stays empty and the next OnSet looks again.
  if (!avatarToggles.empty()) return;
  avatarModels = KidAvatars();
  for (size_t i = 0; i < avatarModels.size(); ++i) {
    SceneObject& item = Instantiate(*avatarItem, avatarItem->parent());
    item.SetActive(true);
    item.GetInChildren<LoadWebImage>()->ForceUpdateImgUrl(avatarModels[i]->square_cover);
    Toggle& toggle = *item.Get<Toggle>();
    toggle.group = avatarItem->parent()->Get<ToggleGroup>();
    // The index is enough, because avatarModels and avatarToggles run in step: toggle i stands for
    // row i.
    toggle.changed.Add(this, [this, i](bool isOn) { Avatar_OnToggle(i, isOn); });
    avatarToggles.emplace_back(toggle);
  }
}

// Only the toggle that comes on counts. During onboarding the choice is logged by
// ButtonDone_OnClick instead, once it is final.
void KidModeProfilePopup::Avatar_OnToggle(size_t index, bool isOn) {
  if (!isOn) return;
  SetCurrentAvatar(index);
  if (state_ == State::ProfileSettings)
    KidModeEventTracking::LogAvatarChosen(avatarModels[index]->id, avatarModels[index]->position);
}
void KidModeProfilePopup::SetCurrentAvatar(size_t index) {
  const ConfigKidModeAvatarModel& avatar = *avatarModels[index];
  avatarImage->UpdateImageURL(avatar.square_cover);
  Profile().kidModeAvatarId = avatar.id;
  MessageBus::Announce(Message(MessageBusType::OnSetKidModeAvatar, avatar.square_cover));
}

// ---- The name

const char* KidModeProfilePopup::NameError() const {
  // The first error found wins: bad words, then an empty name, then the length. " A " is cut to
  // one character and gives 1284, blanks alone give 1283, and "Maximilian X" with its 12 just
  // passes.
  const std::string name(Trim(kidName->Text()));
  if (BadWordFilterService::IsContainsBadWords(kidName->Text())) return "1282";
  if (name.empty()) return "1283";
  const size_t length = LengthUtf16(name);
  return length < kShortestName || length > kLongestName ? "1284" : nullptr;
}

// Checks nothing itself: each caller has passed NameError first.
void KidModeProfilePopup::SetKidName() {
  Profile().kidProfileName = kidName->Text();
  MessageBus::Announce(Message(MessageBusType::OnSetKidModeName, kidName->Text()));
}

// In the profile the pencil alone leads into it.
void KidModeProfilePopup::LetNameBeTouched(bool isOpen) {
  kidName->object().Get<Image>()->takesTouches = isOpen;
}

void KidModeProfilePopup::ButtonEdit_OnClick() {
  LetNameBeTouched(true);
  kidName->Focus();
}

// Compares the focus with that of the frame before: true then and false now is the end of typing.
// In onboarding the name waits for ButtonDone_OnClick instead.
void KidModeProfilePopup::OnFrame() {
  const bool hasTyped = std::exchange(isTyping_, kidName->IsFocused());
  if (hasTyped && !isTyping_ && state_ == State::ProfileSettings) InputField_EndEdit();
}
void KidModeProfilePopup::InputField_EndEdit() {
  // Shut before the check; after an error the closing message opens it again through
  // ButtonEdit_OnClick.
  LetNameBeTouched(false);
  if (const char* const error = NameError()) {
    KidModeEventTracking::LogCreateNameInvalid(kidName->Text(), KidModeEventTracking::Location::profile);
    return ShowMessagePopup(error, true);
  }
  KidModeEventTracking::LogCreateNameSuccess(kidName->Text(), KidModeEventTracking::Location::profile);
  SetKidName();
}

// ---- Ways on

void KidModeProfilePopup::ButtonDone_OnClick() {
  using Tracking = KidModeEventTracking;
  if (state_ == State::OnboardingName) {
    if (const char* const error = NameError()) {
      Tracking::LogCreateNameInvalid(kidName->Text(), Tracking::Location::intro);
      return ShowMessagePopup(error, true);
    }
    Tracking::LogCreateNameSuccess(kidName->Text(), Tracking::Location::intro);
    SetKidName();
    // Without avatars there is nothing to choose, so the second step is left out.
    avatarModels.empty() ? OnClose() : SetPopupState(State::OnboardingAvatar);
  } else if (state_ == State::OnboardingAvatar) {
    for (size_t i = 0; i < avatarToggles.size(); ++i) {
      if (avatarToggles[i]->IsOn()) Tracking::LogAvatarChosen(avatarModels[i]->id, avatarModels[i]->position);
    }
    OnClose();
  }
}

// A wrong name keeps the popup open. The back key comes here too, unless the settings are open;
// then it closes those first.
void KidModeProfilePopup::ButtonClose_OnClick() {
  if (const char* const error = NameError()) return ShowMessagePopup(error, true);
  SetKidName();
  OnClose();
}
void KidModeProfilePopup::OnKeyBack() {
  settingPopup->object().IsActive() ? settingPopup->ButtonBack_OnClick() : ButtonClose_OnClick();
}

void KidModeProfilePopup::ShowMessagePopup(const char* message, bool isEditing) {
  // The flag goes down here and comes up again half a second after the message has closed, and
  // calls in between are dropped. A lost focus and a pressed button can thus report the same wrong
  // name with one message.
  if (!std::exchange(isPopupClosed, false)) return;
  // Holds a Ref rather than a bare this, as the popup may be gone when the message closes.
  const auto onClose = [self = Ref<KidModeProfilePopup>(this), isEditing] {
    if (!self) return;
    if (isEditing) {
      self->kidName->SetSilently(ChildsName());
      self->ButtonEdit_OnClick();
    }
    CallLater(kBetweenMessages, [self] { self->isPopupClosed = true; }, {.owner = self});
  };
  SV_Root::Instance()->LoadPopup("MessagePopup",
                                 MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                                .title = Localization::Get("325"),
                                                                .content = Localization::Get(message),
                                                                .OnClose = onClose});
}

// ---- The lock

bool KidModeProfilePopup::IsPasswordNotSet() const {
  return state_ == State::ProfileSettings && devicePasscode().IsTouchIDSetup() && !KidMode::IsPasscodeUsed();
}
void KidModeProfilePopup::ButtonSetupPassword_OnClick() {
  devicePasscode().EvaluatePolicy();
}
// The answer to EvaluatePolicy arrives here. It is logged whether right or not, but only success
// and a cancel have a text to show.
void KidModeProfilePopup::OnEvaluatePolicyFinished(const std::string& answer) {
  const bool isRight = answer == DevicePasscode::SUCCESS;
  KidModeEventTracking::LogPasswordPermissionAccept(KidModeEventTracking::Location::profile, isRight);
  if (isRight) {
    KidMode::UsePasscode(true);
    Orvane::Playlist::UI::ToastMessage::ShowText(Localization::Get("1312"), 1);
  } else if (answer.find(DevicePasscode::CANCELED) != answer.npos) {
    ShowMessagePopup("1292", false);
  }
  // After UsePasscode, so that the button goes once the passcode is in use.
  buttonSetupPassword->SetActive(IsPasswordNotSet());
}

// ---- Samples

void KidModeProfilePopup::ShowSample() {
  auto table = std::make_shared<ConfigKidModeAvatar>();
  std::string rows = "id\tname\tposition\tsquare_cover\n";
  // Row 1 comes out as 1, an empty name, 1 and jar:avatar/avatar_1.png, parted by tabs in the
  // order of the heading.
  for (int i = 1; i <= 6; ++i)
    rows += std::to_string(i) + "\t\t" + std::to_string(i) + "\tjar:avatar/avatar_" + std::to_string(i) +
            ".png\n";
  table->AppendConfigFromData(rows);
  ConfigManager::Instance()->configKidModeAvatar = table;
  Profile().kidProfileName = "Maximilian X";
  OnSet({});
  OnAfterShow();
}
void KidModeProfilePopup::ShowSampleName() {
  Profile().kidProfileName = "";
  OnSet(KidModeProfilePopupData{.state = State::OnboardingName});
}
void KidModeProfilePopup::ShowSampleAvatar() {
  OnSet(KidModeProfilePopupData{.state = State::OnboardingAvatar});
}
