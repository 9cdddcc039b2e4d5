#pragma once

#include <functional>
#include <string>

#include "base/bus/singletons.h"
#include "engine/draw/sprite.h"

namespace Orvane {

// Pictures of players, countries and languages that ship with the game.
class ResourcesManager : public Cantrel::SingletonMono<ResourcesManager> {
 public:
  using SpriteCallback = std::function<void(Ref<Sprite>)>;
  using ErrorCallback = std::function<void(const std::string&)>;

  Ref<Sprite> GetAvatar(std::string_view avatarId) const;
  Ref<Sprite> GetCountryFlag(std::string_view country) const;
  Ref<Sprite> GetLanguageFlag(std::string_view language) const;
  Ref<Sprite> GetDefaultAvatarFrame() const;

  Ref<Sprite> GetAvatarFrame(int level) const;  // above the last one that holds
  void LoadSpriteUrl(const std::string& url, SpriteCallback onComplete, ErrorCallback onError = {});

 private:
  mutable int frameLevel_ = 0;  // the level asked for last, whose frame stands in several places
  mutable Ref<Sprite> frame_;
};

}  // namespace Orvane
