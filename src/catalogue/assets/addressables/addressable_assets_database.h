#pragma once

#include "catalogue/assets/addressables/addressables_loader.h"
#include "engine/draw/sprite.h"

// Sets of sprites that are loaded whole when the first of them is asked for, and searched by name in any
// letter case. An answer is awaited with Until.
struct AddressableAssetsDatabase {
  struct Answer {
    bool isDone = false;
    Ref<Sprite> sprite;  // none where nothing has that name
    std::string error;
    bool IsDone() const { return isDone; }
  };
  static std::shared_ptr<Answer> GetAvatar(std::string_view avatarId);
  static std::shared_ptr<Answer> GetCountryFlag(std::string_view countryId);
  static std::shared_ptr<Answer> GetDiscoveryGenreBanner(std::string_view bannerId);
  static std::shared_ptr<Answer> GetThemeIcon(std::string_view themeId);

  // Done when the sprites of that label are there, or can't be had.
  static AddressablesLoader::Handle WaitForSpriteAssetsDownloading(AddressablesLabel label);
};
