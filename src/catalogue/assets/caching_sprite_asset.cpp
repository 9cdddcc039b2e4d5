/*
 * Finds sprites in one table by guid or by sprite name and puts them on images. BuildMap, which
 * Api hands to SettingsAsset, fills the map from the list; GetSprite, and through it RevertSprite,
 * reads it.
 */
#include "catalogue/assets/caching_sprite_asset.h"

#include "catalogue/assets/settings_asset.h"

using SpriteCaching = CachingSpriteAsset::SpriteCaching;

DESCRIBE(SpriteCaching) {
  field("guid", &SpriteCaching::guid);
  field("sprite", &SpriteCaching::sprite);
}
DESCRIBE(CachingSpriteAsset) {
  field("listSprite", &CachingSpriteAsset::listSprite);
}
DESCRIBE(LoadCachingAssetImage) {
  field("guid", &LoadCachingAssetImage::guid);
  field("img", &LoadCachingAssetImage::img);
}

const CachingSpriteAsset* CachingSpriteAsset::Api() {
  return SettingsAsset<CachingSpriteAsset>("CachingSpriteAsset",
                                           [](CachingSpriteAsset& asset) { asset.BuildMap(); });
}

void CachingSpriteAsset::BuildMap() {
  for (const auto& [guid, sprite] : listSprite) {
    // The first entry with a guid wins; a repeated one is skipped before its sprite's name is
    // registered.
    if (guid.empty() || !sprite || !map_.emplace(guid, sprite).second) continue;
    if (!map_.emplace(sprite->name, sprite).second)
      LogWarning("Duplicated sprite with name: " + sprite->name + "\n" + guid);
  }
}

Ref<Sprite> CachingSpriteAsset::GetSprite(const std::string& guid) {
  const CachingSpriteAsset* asset = Api();
  const auto found =
      asset ? asset->map_.find(guid) : std::unordered_map<std::string, Ref<Sprite>>::const_iterator();
  return asset && found != asset->map_.end() ? found->second : nullptr;
}

void LoadCachingAssetImage::RevertSprite() {
  if (!img) img = object().Get<Image>();
  // Without a table the image keeps its sprite; with one, an unknown guid gives null and clears
  // it.
  if (img && CachingSpriteAsset::Api()) img->sprite = CachingSpriteAsset::GetSprite(guid);
}
