/*
 * Sends a new name or picture to UserProfileServices and turns the answer into a closed popup or a
 * message inside it. Send shows the loading sign and the answer takes it away; a count of openings
 * tells whether the answer still concerns what is on the screen.
 */
#include "rankings/profile/profile_editor.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "rankings/profile/user_profile_services.h"

DESCRIBE(ProfileEditor) {
  base<SVView>();
  field("txtError", &ProfileEditor::txtError).Required();
}

void ProfileEditor::OnEnabled() {
  SVView::OnEnabled();
  ShowFault("");
}
void ProfileEditor::OnDisabled() {
  // An answer asked for at count 0 finds 1 after the popup was closed and is dropped, even if the
  // popup is open again by then.
  ++opening_;
}

void ProfileEditor::ShowFault(const std::string& text) {
  txtError->object().parent()->SetActive(!text.empty());
  txtError->SetPlainText(text);
}

void ProfileEditor::Send(const std::string& name, const std::string& avatarId) {
  ShowFault("");
  Cantrels::SceneManager::Instance()->SetLoadingVisible("profile", true);
  UserProfileServices::Instance()->UpdateUser(
      name, avatarId, [self = Ref(this), opening = opening_](const std::optional<std::string>& fault) {
        // The loading sign goes before the popup is checked, otherwise it would stay on when the
        // player left before the answer.
        if (const auto screens = Cantrels::SceneManager::Instance())
          screens->SetLoadingVisible("profile", false);
        if (!self || self->opening_ != opening) return;
        if (!fault) return self->OnClose();
        const bool isTaken = fault->find("duplicate key") != fault->npos;
        self->ShowFault(isTaken ? Localization::Get("NameTaken") : *fault);
      });
}
