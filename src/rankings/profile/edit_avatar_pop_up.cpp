/*
 * Ties the choice of faces to a large picture and to the buttons for saving and unlocking.
 * Unlocking only asks AdHelper, with the face's id as target; the lock opens when an UnlockAvatar
 * message brings an id. Saving hands the id to Send of ProfileEditor and doesn't touch the profile
 * here.
 */
#include "ads/ad_helper.h"
#include "base/bus/message_bus.h"
#include "catalogue/assets/resources_manager.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "playerdata/player_data_service.h"
#include "rankings/profile/avatar_select.h"
#include "rankings/profile/player_pictures.h"
#include "rankings/profile/profile_editor.h"

using Orvane::AvatarSelectGroup, Orvane::AvatarSelectItem;

// Lets the player choose a face. Some open for a video; they can be looked at before.
class EditAvatarPopUp : public ProfileEditor {
 public:
  Ref<AvatarSelectGroup> avatarSelectGroup;
  Ref<SceneObject> btnUnlock, btnSave;  // one of them stands there
  Ref<Image> chosen;                    // large
  Ref<AvatarFrameLevelLoader> frame;

  void OnUnlockClick();
  void OnSaveClicked();

  void OnEnabled() override;
  void OnFirstFrame() override;

  void ShowSample();
  void ShowSampleLocked();

 private:
  void OnAvatarItemSelected(AvatarSelectItem* item);
  void OnAvatarUnlocked(Message& message);
};

DESCRIBE(EditAvatarPopUp) {
  base<ProfileEditor>();
  field("avatarSelectGroup", &EditAvatarPopUp::avatarSelectGroup).Required();
  field("btnUnlock", &EditAvatarPopUp::btnUnlock).Required();
  field("btnSave", &EditAvatarPopUp::btnSave).Required();
  field("chosen", &EditAvatarPopUp::chosen).Required();
  field("frame", &EditAvatarPopUp::frame).Required();
  method("OnUnlockClick", &EditAvatarPopUp::OnUnlockClick);
  method("OnSaveClicked", &EditAvatarPopUp::OnSaveClicked);
  method("ShowSample", &EditAvatarPopUp::ShowSample);
  method("ShowSampleLocked", &EditAvatarPopUp::ShowSampleLocked);
}

void EditAvatarPopUp::OnEnabled() {
  ProfileEditor::OnEnabled();
  MessageBus::Hear(MessageBusType::UnlockAvatar, this, &EditAvatarPopUp::OnAvatarUnlocked);
  const PlayerDataModel& player = Profile();
  frame->LoadSprite(player.levelNew);
  // Until the faces are there.
  chosen->sprite = Orvane::ResourcesManager::Instance()->GetAvatar(player.avatarId);
  // Drops a choice that was left unsaved when the popup was last open. While the faces are still
  // being built it does nothing, and the group selects the face itself later.
  avatarSelectGroup->SelectCurrent();
}
void EditAvatarPopUp::OnFirstFrame() {
  ProfileEditor::OnFirstFrame();
  // Added here, so that OnEnabled can run again without adding it twice.
  avatarSelectGroup->OnItemSelected.Add(this, &EditAvatarPopUp::OnAvatarItemSelected);
}

void EditAvatarPopUp::OnAvatarItemSelected(AvatarSelectItem* item) {
  // A locked face can't be saved: exactly one of the two buttons is there after this.
  btnUnlock->SetActive(item->IsLocked());
  btnSave->SetActive(!item->IsLocked());
  chosen->sprite = Orvane::ResourcesManager::Instance()->GetAvatar(item->AvatarId());
}

void EditAvatarPopUp::OnUnlockClick() {
  AdHelper::Instance()->Ask({.type = TypeReward::avatar_unlock,
                             .placementId = "edit_avatar_popup",
                             .target = avatarSelectGroup->SelectedItem()->AvatarId()});
}

// It is the one for which the video was asked; another may be selected by now.
void EditAvatarPopUp::OnAvatarUnlocked(Message& message) {
  AvatarSelectItem* const item = avatarSelectGroup->Find(message.data.Or(std::string()));
  // A second message for the same face ends here, and the lock doesn't fall again.
  if (!item || !item->IsLocked()) return;
  // This must come before ShowOpening: its RefreshUI hides the lock, which would otherwise vanish
  // at the start of its fall.
  item->SetUnlockType(Orvane::UnlockType::Free);
  item->ShowOpening();
  // The buttons belong to the selected face, even if a different one has just opened.
  OnAvatarItemSelected(avatarSelectGroup->SelectedItem());
}

void EditAvatarPopUp::OnSaveClicked() {
  const AvatarSelectItem* const item = avatarSelectGroup->SelectedItem();
  // Nothing is selected until the faces are built.
  if (!item) return;
  if (item->AvatarId() == Profile().avatarId) return OnClose();
  // Send takes the name first, then the face; the one not edited here is left empty, as the popup
  // for the name does the other way round.
  Send("", item->AvatarId());
}

void EditAvatarPopUp::ShowSample() {
  PlayerDataModel& player = Profile();
  player.levelNew = 12;
  // OnEnabled reads both from the profile, so the sample has to write them there.
  player.avatarId = "avatar_2";
  OnEnabled();
}
void EditAvatarPopUp::ShowSampleLocked() {
  // OnFirstFrame adds this handler again, so an earlier one is taken away.
  avatarSelectGroup->OnItemSelected.Remove(this, &EditAvatarPopUp::OnAvatarItemSelected);
  OnFirstFrame();
  // The grids need several frames, and Find has no "avatar_18" before they are done.
  CallLater(0.5, [this] { avatarSelectGroup->SelectAvatar(avatarSelectGroup->Find("avatar_18")); },
            {.owner = this});
}
