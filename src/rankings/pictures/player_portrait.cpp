/*
 * Turns a PlayerLook into the parts of a portrait. Show gives each LoadWebImage an address, and
 * the picture a sprite of the game's own to begin with; shown_ and shownFace_ remember what was
 * shown last, so that an unchanged look costs only a comparison.
 */
#include "rankings/pictures/player_portrait.h"

#include "catalogue/assets/resources_manager.h"
#include "engine/data/describe.h"
#include "engine/files/resources.h"
#include "playerdata/player_data_service.h"
#include "rankings/seasons/api_ranking_controller.h"

DESCRIBE(PlayerPortrait) {
  field("picture", &PlayerPortrait::picture).Required();
  field("frame", &PlayerPortrait::frame).Required();
  field("medal", &PlayerPortrait::medal).Required();
  field("flag", &PlayerPortrait::flag);
  field("defaultOther", &PlayerPortrait::defaultOther).Required();
  field("rimOfMine", &PlayerPortrait::rimOfMine);
  field("rimOfOthers", &PlayerPortrait::rimOfOthers);
  method("ShowSample", &PlayerPortrait::ShowSample);
}

namespace {

std::string FrameAddress(const std::string& id) {
  return id.empty() ? "" : RankFrameAddress(id);
}

}  // namespace

std::string BattleAvatarAddress(std::string avatarType, std::string_view accountId) {
  constexpr std::string_view kAccount = "Facebook";
  if (avatarType.empty()) return PlayerPictureAddress(accountId);
  if (APIRankingController::GetStorageAvatar(avatarType) != kAccount)
    return APIRankingController::GetUrlAvatar(avatarType);
  // What remains without the word is the account's id: "Facebook123" gives "123".
  return PlayerPictureAddress(avatarType.erase(avatarType.find(kAccount), kAccount.size()));
}

void PlayerPortrait::OnCreated() {
  // The rim's colour is meant for the default frame; a loaded one must not be tinted by it.
  frame->loaded.Add(this, [this](bool isThere) {
    if (isThere) frame->colour = Colour();
  });
}

void PlayerPortrait::Show(const PlayerLook& look) {
  const std::string& ownFace = Profile().AvatarId();
  // The look doesn't hold the player's own face, so for isMe a new face alone must also get past
  // this line.
  if (shown_ == look && (!look.isMe || shownFace_ == ownFace)) return;
  shown_ = look;
  shownFace_ = ownFace;
  const Orvane::ResourcesManager& pictures = *Orvane::ResourcesManager::Instance();
  // Such a name, like "avatar_3", is one of the game's own faces and needs no address.
  const bool hasOwnAvatar = look.IsGuest() && look.avatarType.starts_with("avatar_");
  picture->defaultSprite = look.isMe      ? pictures.GetAvatar(ownFace)
                           : hasOwnAvatar ? pictures.GetAvatar(look.avatarType)
                                          : defaultOther;
  picture->SetAddress(look.isMe || look.IsGuest() ? "" : BattleAvatarAddress(look.avatarType, look.userId));
  // Set before the address, as the handler in OnCreated must have the last word on the colour.
  frame->colour = look.isMe ? rimOfMine : rimOfOthers;
  frame->SetAddress(FrameAddress(look.frameType));
  medal->object().SetActive(!look.medalType.empty());
  medal->SetAddress(FrameAddress(look.medalType));
  if (!flag) return;
  const Ref<Sprite> cloth =
      look.country.empty() ? nullptr : LoadResource<Sprite>("flag-pelko/" + look.country);
  // A country without a flag picture hides the flag, as does an empty one.
  flag->object().SetActive(bool(cloth));
  flag->sprite = cloth;
}

void PlayerPortrait::ShowSample() {
  if (!shown_) Show({.isMe = true, .country = "fr"});
}
