#include "catalogue/assets/image_factory.h"

#include <cmath>

#include "catalogue/assets/resources2.h"
#include "engine/data/describe.h"
#include "services/device.h"

DESCRIBE(ImageFactory) {
  field("rewardSprites", &ImageFactory::rewardSprites);
}

namespace {

// By the kind of reward, from 1; there is no eighth.
constexpr const char* kRewards[] = {"reward/shard",
                                    "reward/multiplier",
                                    "reward/checkpoint",
                                    "reward/shield",
                                    "reward/multiplier_endless",
                                    "reward/checkpoint_endless",
                                    "reward/shield_endless",
                                    "",
                                    "reward/songs"};

struct Images {
  std::unordered_map<std::string, Ref<Sprite>> sprites;
  std::unordered_map<std::string, std::vector<std::function<void()>>> loadingCovers;
};
Images& images() {
  return PerRun<Images>();
}

// Halves to even.
int Rounded(float number) {
  return int(std::nearbyint(number));
}

}  // namespace

void ImageFactory::OnCreated() {
  if (rewardSprites.empty()) {
    for (const char* name : kRewards) rewardSprites.push_back(*name ? LoadResource<Sprite>(name) : nullptr);
  }
  limitFlush = Rounded(float(device().memoryMegabytes) * 0.15f * 1.5f);
}

bool ImageFactory::Contains(const std::string& key) {
  const auto found = images().sprites.find(key);
  return found != images().sprites.end() && found->second && found->second->texture;
}

Ref<Sprite> ImageFactory::GetWithoutCheck(const std::string& key) {
  return images().sprites.at(key);
}

Ref<Sprite> ImageFactory::TryGetSprite(const std::string& key, Texture& texture) {
  return Contains(key) ? GetWithoutCheck(key) : CreateWithoutCheck(key, texture);
}

Ref<Sprite> ImageFactory::CreateWithoutCheck(const std::string& key, Texture& texture) {
  if (Contains(key)) throw std::logic_error("there is a sprite already: " + key);
  texture.repeat = false;
  return images().sprites[key] = CreateSprite(texture);
}

Ref<Sprite> ImageFactory::CreateSprite(Texture& texture) {
  return Sprite::Make(texture);
}

// ---- Covers on their way

bool ImageFactory::IsLoadingQrdCover(const std::string& qrdId) {
  return images().loadingCovers.contains(qrdId);
}

void ImageFactory::AddToLoadingQrd(const std::string& qrdId) {
  images().loadingCovers.try_emplace(qrdId);
}

void ImageFactory::AddLoadingCallback(const std::string& qrdId, std::function<void()> callback) {
  images().loadingCovers.at(qrdId).push_back(std::move(callback));
}

void ImageFactory::RemoveLoadingQrd(const std::string& qrdId) {
  const auto covers = images().loadingCovers.extract(qrdId);
  if (!covers) return;
  for (const std::function<void()>& callback : covers.mapped()) {
    if (callback) callback();
  }
}

// ---- Memory

void ImageFactory::FlushMemory() {
  images().loadingCovers.clear();
  const Ref<ImageFactory> factory = Instance();
  if (factory && int(images().sprites.size()) > Rounded(float(factory->limitFlush) * 0.7f))
    ClearTextureData();
}

void ImageFactory::ClearTextureData() {
  if (const Ref<Resources2> resources = Resources2::Api()) resources->ClearGlobalList();
  for (auto& [key, sprite] : std::exchange(images().sprites, {})) {
    if (!sprite || sprite->RefCount() > 1) continue;
    const Ref<Texture> texture = sprite->texture;
    DestroyAsset(*sprite);
    if (texture && texture->RefCount() == 1) DestroyAsset(*texture);
  }
}
