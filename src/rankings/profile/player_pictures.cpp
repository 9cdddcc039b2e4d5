/*
 * Four components that hand pictures to a LoadWebImage, as an address or as a sprite of the game
 * with an empty address. Avatar and AvatarDowloader do so by themselves when enabled, while
 * AvatarFrameLevelLoader and ShaderAvatar wait for a caller to name the level or the address.
 */
#include "rankings/profile/player_pictures.h"

#include "catalogue/assets/resources_manager.h"
#include "engine/data/describe.h"
#include "engine/files/resources.h"
#include "playerdata/player_data_service.h"
#include "rankings/pictures/picture_addresses.h"
#include "rankings/pictures/player_portrait.h"
#include "rankings/seasons/api_ranking_controller.h"

DESCRIBE(AvatarFrameLevelLoader) {
  field("imageComponent", &AvatarFrameLevelLoader::imageComponent).Required();
}
DESCRIBE(Avatar) {
  field("avatar", &Avatar::avatar).Required();
  field("defaultAvatar", &Avatar::defaultAvatar).Required();
}
DESCRIBE(AvatarDowloader) {
  field("avatar", &AvatarDowloader::avatar).Required();
}
DESCRIBE(ShaderAvatar) {
  field("picture", &ShaderAvatar::picture).Required();
  field("defaultAvatar", &ShaderAvatar::defaultAvatar).Required();
  method("OnClickAvatar", &ShaderAvatar::OnClickAvatar);
}

namespace {

void ShowDefault(LoadWebImage& picture, const Ref<Sprite>& sprite) {
  picture.defaultSprite = sprite;
  picture.SetAddress("");
}

}  // namespace

void AvatarFrameLevelLoader::LoadSprite(int level) {
  // A level below 1 needs no resource to count as the game's own. So level 0 gets "" as its
  // address, and level 12 gets "" only if Sprites/avatar_frame/lv12 is there, else
  // LevelFrameAddress(12).
  const bool isOwn = level < 1 || HasResource("Sprites/avatar_frame/lv" + std::to_string(level));
  imageComponent->defaultSprite = Orvane::ResourcesManager::Instance()->GetAvatarFrame(level);
  imageComponent->SetAddress(isOwn ? "" : LevelFrameAddress(level));
}

void Avatar::OnEnabled() {
  // The default goes in first, because GetUrlAvatar may give "" and LoadAvatar then leaves the
  // picture as it is.
  SetDefaultAvatar();
  LoadAvatar(GetUrlAvatar());
}
void Avatar::SetDefaultAvatar() {
  ShowDefault(*avatar, defaultAvatar);
}

std::string Avatar::GetUrlAvatar() {
  return BattleAvatarAddress(APIRankingController::Instance()->Avatar(), Profile().facebook_id);
}

void Avatar::LoadAvatar(const std::string& url, std::function<void()> callback) {
  // With an empty url the callback isn't called either, so a caller can't wait for it in that
  // case.
  if (!url.empty()) avatar->UpdateImageURL(url, std::move(callback));
}

void AvatarDowloader::OnEnabled() {
  avatar->SetAddress(PlayerPictureAddress(Profile().facebook_id));
}

void ShaderAvatar::DownloadFacebookAvatar(const std::string& address, std::function<void()> callback) {
  picture->UpdateImageURL(address, std::move(callback));
}
void ShaderAvatar::SetDefaultAvatar() {
  ShowDefault(*picture, defaultAvatar);
}
