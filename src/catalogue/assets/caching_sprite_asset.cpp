#include "catalogue/assets/caching_sprite_asset.h"

#include "engine/data/describe.h"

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

namespace {

struct Shared {
  bool isTried = false;
  std::unique_ptr<CachingSpriteAsset> asset;
};

}  // namespace

const CachingSpriteAsset* CachingSpriteAsset::Api() {
  Shared& shared = PerRun<Shared>();
  if (std::exchange(shared.isTried, true)) return shared.asset.get();
  const Ref<TextAsset> text = LoadResource<TextAsset>("so/CachingSpriteAsset");
  auto asset = std::make_unique<CachingSpriteAsset>();
  if (text && ReadJsonText(text->text, *asset)) {
    asset->BuildMap();
    shared.asset = std::move(asset);
  } else {
    LogWarning("Resources not found: CachingSpriteAsset");
  }
  return shared.asset.get();
}

void CachingSpriteAsset::BuildMap() {
  for (const auto& [guid, sprite] : listSprite) {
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
  if (img && CachingSpriteAsset::Api()) img->sprite = CachingSpriteAsset::GetSprite(guid);
}
