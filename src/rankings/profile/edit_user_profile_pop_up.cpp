/*
 * Lets the player edit the name: the field is filled from the profile, its text is checked on
 * saving and then handed to Send of ProfileEditor. The face is changed in another popup; a
 * SetUserAvatar message refreshes its picture here. A fault found on saving is shown until the
 * player types.
 */
#include "catalogue/assets/resources_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/ui/controls.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "rankings/profile/profile_editor.h"

// Asks for the player's name.
class EditUserProfilePopUp : public ProfileEditor {
 public:
  Ref<InputField> _usernameTextInput;
  Ref<Image> _avatar;

  static bool IsValidUsername(std::string_view name);
  void OnSaveClicked();
  void OnEditAvatarClicked() { Cantrels::SceneManager::Instance()->OpenPopup(Scenes::EditAvatarPopUp); }
  void OnTyped() { ShowFault(""); }

  void OnEnabled() override;
  void OnAfterShow() override;

  void ShowSample();
  void ShowSampleLong();

 private:
  void OnAvatarSet(Message&) { ShowAvatar(); }
  void ShowAvatar();
};

DESCRIBE(EditUserProfilePopUp) {
  base<ProfileEditor>();
  field("_usernameTextInput", &EditUserProfilePopUp::_usernameTextInput).Required();
  field("_avatar", &EditUserProfilePopUp::_avatar).Required();
  method("OnSaveClicked", &EditUserProfilePopUp::OnSaveClicked);
  method("OnEditAvatarClicked", &EditUserProfilePopUp::OnEditAvatarClicked);
  method("OnTyped", &EditUserProfilePopUp::OnTyped);
  method("ShowSample", &EditUserProfilePopUp::ShowSample);
  method("ShowSampleLong", &EditUserProfilePopUp::ShowSampleLong);
}

void EditUserProfilePopUp::OnEnabled() {
  ProfileEditor::OnEnabled();
  MessageBus::Hear(MessageBusType::SetUserAvatar, this, &EditUserProfilePopUp::OnAvatarSet);
  _usernameTextInput->SetSilently(Profile().username);
  ShowAvatar();
}
void EditUserProfilePopUp::OnAfterShow() {
  ProfileEditor::OnAfterShow();
  // With the old name selected, the first key typed replaces it.
  _usernameTextInput->SelectAll();
}
void EditUserProfilePopUp::ShowAvatar() {
  _avatar->sprite = Orvane::ResourcesManager::Instance()->GetAvatar(Profile().avatarId);
}

// 16 characters pass and 17 don't. An empty name passes too, as all_of holds where there is
// nothing to test, so OnSaveClicked looks for that case itself.
bool EditUserProfilePopUp::IsValidUsername(std::string_view name) {
  constexpr size_t kLongest = 16;
  // Works on single bytes: a letter such as "é" takes two in UTF-8, neither of them in these
  // ranges, and is refused. In a name that passes, bytes and characters are therefore the same
  // number.
  const auto isAllowed = [](char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '.' ||
           c == '_' || c == '-';
  };
  return name.size() <= kLongest && std::ranges::all_of(name, isAllowed);
}

void EditUserProfilePopUp::OnSaveClicked() {
  const std::string& name = _usernameTextInput->Text();
  // Also the one that the game has given, which no player could type.
  if (name == Profile().username) return OnClose();
  // Each fault ends the attempt, so only the first one found is shown and nothing is sent.
  if (name.empty()) return ShowFault(Localization::Get("NameMissing"));
  if (!IsValidUsername(name)) return ShowFault(Localization::Get("NameNotAllowed"));
  Send(name, "");
}

void EditUserProfilePopUp::ShowSample() {
  _usernameTextInput->SetSilently("Clara");
}
void EditUserProfilePopUp::ShowSampleLong() {
  // With 29 characters and spaces among them it breaks both rules, so saving shows NameNotAllowed.
  _usernameTextInput->SetSilently("Clara and her patient friends");
  OnSaveClicked();
}
