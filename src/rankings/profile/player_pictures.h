#pragma once

#include "catalogue/assets/load_web_image.h"

// The frame around a player's face, which tells the level. Those of high levels come from afar; until then
// the last one of the game is shown.
class AvatarFrameLevelLoader : public Component {
 public:
  Ref<LoadWebImage> imageComponent;
  void LoadSprite(int level);
};

// The player's picture in battles: one that was won, or that of the account.
class Avatar : public Component {
 public:
  Ref<LoadWebImage> avatar;
  Ref<Sprite> defaultAvatar;

  void SetDefaultAvatar();
  static std::string GetUrlAvatar();  // "" for none
  void LoadAvatar(const std::string& url, std::function<void()> callback = {});
  void OnEnabled() override;
};

// That of the player's account.
class AvatarDowloader : public Component {
 public:
  Ref<LoadWebImage> avatar;
  void OnEnabled() override;
};

// Anybody's, in a shape: stands with a PictureMask.
class ShaderAvatar : public Component {
 public:
  Ref<LoadWebImage> picture;
  Ref<Sprite> defaultAvatar;

  void DownloadFacebookAvatar(const std::string& address, std::function<void()> callback = {});
  void SetDefaultAvatar();
  void OnClickAvatar() {}
};
