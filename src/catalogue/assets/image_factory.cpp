/*
 * Keeps sprites under string keys in order of use and drops the least recently used ones that
 * nobody else holds. Getting a sprite moves its key to the end; making one appends it and then
 * trims to the limit. The same state holds callbacks for covers being loaded: a cover is announced
 * first, callbacks are added, and its removal calls them.
 */
#include "catalogue/assets/image_factory.h"

#include <cmath>
#include <list>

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

struct KeptSprite {
  Ref<Sprite> sprite;
  std::list<std::string>::iterator place;
};
// Each key of sprites stands exactly once in byUse, where its place points; splice keeps that
// iterator valid.
struct Images {
  std::unordered_map<std::string, KeptSprite> sprites;
  std::list<std::string> byUse;  // their keys, the one that was asked for last at the end
  std::unordered_map<std::string, std::vector<std::function<void()>>> loadingCovers;
};
Images& images() {
  return PerRun<Images>();
}

// Whoever shows a sprite holds it, beside the factory.
void LetGo(const Ref<Sprite>& sprite) {
  if (!sprite || sprite->RefCount() > 1) return;
  // This reference lets the texture outlive the sprite, so that a count of 1 afterwards means no
  // one else uses it.
  const Ref<Texture> texture = sprite->texture;
  DestroyAsset(*sprite);
  if (texture && texture->RefCount() == 1) DestroyAsset(*texture);
}

// Each sprite is looked at once at most: those in sight count as used now.
void KeepWithin(size_t limit) {
  Images& all = images();
  const Ref<Resources2> resources = Resources2::Api();
  // With limit 2 and the order a, b, c, where a is shown, a moves to the end, b goes, and c, a
  // remain. When all are shown the limit stays exceeded.
  for (size_t left = all.byUse.size(); left > 0 && all.sprites.size() > limit; --left) {
    const auto oldest = all.sprites.find(all.byUse.front());
    if (oldest->second.sprite && oldest->second.sprite->RefCount() > 1) {
      all.byUse.splice(all.byUse.end(), all.byUse, all.byUse.begin());
      continue;
    }
    // Resources2 keeps results under their key too; its reference has to go first, or the
    // texture's count stays above 1.
    if (resources) resources->Forget(oldest->first);
    LetGo(oldest->second.sprite);
    all.sprites.erase(oldest);
    all.byUse.pop_front();
  }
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
  // 2000 megabytes give 2000 * 0.15 * 1.5 = 450 sprites.
  limitFlush = Rounded(float(device().memoryMegabytes) * 0.15f * 1.5f);
}

bool ImageFactory::Contains(const std::string& key) {
  const auto found = images().sprites.find(key);
  return found != images().sprites.end() && found->second.sprite && found->second.sprite->texture;
}

Ref<Sprite> ImageFactory::GetWithoutCheck(const std::string& key) {
  Images& all = images();
  const KeptSprite& kept = all.sprites.at(key);
  all.byUse.splice(all.byUse.end(), all.byUse, kept.place);
  return kept.sprite;
}

Ref<Sprite> ImageFactory::TryGetSprite(const std::string& key, Texture& texture) {
  return Contains(key) ? GetWithoutCheck(key) : CreateWithoutCheck(key, texture);
}

Ref<Sprite> ImageFactory::CreateWithoutCheck(const std::string& key, Texture& texture) {
  if (Contains(key)) throw std::logic_error("there is a sprite already: " + key);
  texture.repeat = false;
  Images& all = images();
  const Ref<Sprite> made = CreateSprite(texture);
  // An entry that has lost its texture is reused with its place, so that the key isn't listed
  // twice.
  const auto [kept, isNew] = all.sprites.try_emplace(key);
  if (isNew) kept->second.place = all.byUse.insert(all.byUse.end(), key);
  kept->second.sprite = made;
  // The new sprite is still held by made, so it counts as shown and isn't dropped. The limit is at
  // least 1, since a negative one would become a huge size_t.
  if (const Ref<ImageFactory> factory = Instance()) KeepWithin(size_t(std::max(factory->limitFlush, 1)));
  return made;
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
  // Taken out before the calls, so that a callback may announce the same cover again without
  // disturbing this loop.
  const auto covers = images().loadingCovers.extract(qrdId);
  if (!covers) return;
  for (const std::function<void()>& callback : covers.mapped()) {
    if (callback) callback();
  }
}

// ---- Memory

void ImageFactory::FlushMemory() {
  // Callbacks still waiting are dropped uncalled.
  images().loadingCovers.clear();
  const Ref<ImageFactory> factory = Instance();
  // A limit of 450 clears from 316 sprites on, as 450 * 0.7 is 315.
  if (factory && int(images().sprites.size()) > Rounded(float(factory->limitFlush) * 0.7f))
    ClearTextureData();
}

void ImageFactory::ClearTextureData() {
  if (const Ref<Resources2> resources = Resources2::Api()) resources->ClearGlobalList();
  images().byUse.clear();
  for (const auto& [key, kept] : std::exchange(images().sprites, {})) LetGo(kept.sprite);
}

int ImageFactory::Count() {
  return int(images().sprites.size());
}
