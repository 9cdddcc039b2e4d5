/*
 * Finds pictures by name among the game's resources, with a default where there is none, and loads
 * others from an address. The shipped ones are returned at once; LoadSpriteUrl answers through
 * callbacks, from ImageFactory if it has the picture, otherwise through Resources2.
 */
#include "catalogue/assets/resources_manager.h"

#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/resources2.h"
#include "engine/files/resources.h"

namespace Orvane {
namespace {

constexpr const char* kNoFlag = "flag-pelko/unknown";

Ref<Sprite> Find(const char* folder, std::string_view name, const char* otherwise) {
  // A slash could lead to another folder, so such a name gets the default picture, as an empty one
  // does.
  const bool isName = !name.empty() && name.find('/') == name.npos;  // it may come from another player
  const Ref<Sprite> sprite =
      !isName ? nullptr : LoadResource<Sprite>(std::string(folder).append("/").append(name));
  return sprite ? sprite : LoadResource<Sprite>(otherwise);
}

constexpr int kMostFrames = 99;  // who is beyond that keeps the last one

}  // namespace

Ref<Sprite> ResourcesManager::GetAvatar(std::string_view avatarId) const {
  return Find("avatar", avatarId, "avatar/avatar_1");
}
Ref<Sprite> ResourcesManager::GetCountryFlag(std::string_view country) const {
  return Find("flag-pelko", country, kNoFlag);
}
Ref<Sprite> ResourcesManager::GetLanguageFlag(std::string_view language) const {
  return Find("languages", language, kNoFlag);
}
Ref<Sprite> ResourcesManager::GetDefaultAvatarFrame() const {
  return LoadResource<Sprite>("Sprites/avatar_frame/lv1");
}

Ref<Sprite> ResourcesManager::GetAvatarFrame(int level) const {
  // Compares the level asked for, not the one whose frame was found, so the search below isn't
  // repeated for levels without a frame of their own.
  if (level == frameLevel_ && frame_) return frame_;
  frameLevel_ = level;
  // Goes down to the nearest frame that exists: if 20 is the last before 23, level 23 tries 23,
  // 22, 21 and 20. Level 250 starts at 99, and 1 or less takes the default.
  for (level = std::min(level, kMostFrames); level > 1; --level) {
    const std::string frame = "Sprites/avatar_frame/lv" + std::to_string(level);
    if (HasResource(frame)) return frame_ = LoadResource<Sprite>(frame);
  }
  return frame_ = GetDefaultAvatarFrame();
}

void ResourcesManager::LoadSpriteUrl(const std::string& url, SpriteCallback onComplete,
                                     ErrorCallback onError) {
  // Here onComplete runs before this method returns, otherwise in a later frame. It must be set;
  // onError may be empty.
  if (ImageFactory::Contains(url)) return onComplete(ImageFactory::GetWithoutCheck(url));
  Resources2::Load_WebCache<Texture>(url)
      .Set_GlobalId(url)
      .Set_OnComplete([=](Ref<Texture> texture) { onComplete(ImageFactory::TryGetSprite(url, *texture)); })
      .Set_OnError([=](const std::string& error) {
        if (onError) onError(error);
        LogError("[ResourcesManager] Load sprite error: " + error + "\n url:" + url);
      });
}

}  // namespace Orvane
