/*
 * Offers three choices, each of which opens a popup of its own. The handlers differ only in the
 * scene they name and share Open, which leaves the rest to the SceneManager; the list doesn't
 * close itself when one is chosen.
 */
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_view.h"

// What a player can change about themselves, as a short list.
class UserProfilePopUp : public SVView {
 public:
  void OnEditProfileClicked() { Open(Scenes::EditUserProfilePopUp); }
  void OnEditAvatarClicked() { Open(Scenes::EditAvatarPopUp); }
  void OnChooseLanguageClicked() { Open(Scenes::ChooseLanguagePopUp); }

 private:
  static void Open(Scenes popup) { Cantrels::SceneManager::Instance()->OpenPopup(popup); }
};

DESCRIBE(UserProfilePopUp) {
  base<SVView>();
  method("OnEditProfileClicked", &UserProfilePopUp::OnEditProfileClicked);
  method("OnEditAvatarClicked", &UserProfilePopUp::OnEditAvatarClicked);
  method("OnChooseLanguageClicked", &UserProfilePopUp::OnChooseLanguageClicked);
}
