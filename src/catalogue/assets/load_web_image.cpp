/*
 * Connects images that have web links to the sprite store and answers their callbacks once loading
 * ends. Fetch is registered at start as the picture source; ForceUpdateImgUrl queues a callback
 * and sets the address, and the loaded event empties the queue whether the picture came or not.
 */
#include "catalogue/assets/load_web_image.h"

#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/resources2.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"

DESCRIBE(LoadWebImage) {
  base<WebImage>();
  property("link", &LoadWebImage::link, &LoadWebImage::SetAddress);
  method("Refresh", &LoadWebImage::Refresh);
}

namespace {

// Where all pictures from links come from.
void Fetch(const std::string& link, std::function<void(Ref<Sprite>)> done) {
  if (ImageFactory::Contains(link)) return done(ImageFactory::GetWithoutCheck(link));
  // The link is both Resources2's key and the factory's, so the factory's Forget reaches this
  // download when it drops the sprite.
  Resources2::Load_WebCache<Texture>(link)
      .Set_GlobalId(link)
      .Set_OnComplete([=](Ref<Texture> texture) { done(ImageFactory::TryGetSprite(link, *texture)); })
      .Set_OnError([=](const std::string&) { done(nullptr); });
}

[[maybe_unused]] const bool loadWebImageRegistered =
    AddStartStep(StartStage::TypesDescribed, [] { SetPictureSource(Fetch); });

}  // namespace

void LoadWebImage::OnCreated() {
  WebImage::OnCreated();
  loaded.Add(this, [this](bool isThere) {
    hasFailed_ = !isThere;
    // The queue is taken first, since a callback may add new ones.
    for (const std::function<void()>& callback : std::exchange(waiting_, {})) callback();
  });
}

void LoadWebImage::OnEnabled() {
  WebImage::OnEnabled();
  if (std::exchange(hasFailed_, false) && !link().empty()) Load();
}

void LoadWebImage::Load(std::function<void()> callback) {
  // A copy, as SetAddress may overwrite the string that a view of Address() would point into.
  const std::string link = Address();
  ForceUpdateImgUrl(link, std::move(callback));
}

void LoadWebImage::UpdateImageURL(std::string_view link, std::function<void()> callback) {
  if (!link.empty() && link == Address()) {
    if (callback) callback();
  } else {
    ForceUpdateImgUrl(link, std::move(callback));
  }
}

void LoadWebImage::ForceUpdateImgUrl(std::string_view link, std::function<void()> callback) {
  // Queued before SetAddress, since Fetch answers at once for a picture the factory has.
  if (callback) waiting_.push_back(std::move(callback));
  const Ref<Sprite> before = sprite;
  SetAddress(link);
  if (!link.empty()) return;
  // Without a default, an empty link leaves the earlier picture in place.
  if (!defaultSprite) sprite = before;
  loaded(false);
}

void LoadWebImage::LoadDefaultImg() {
  if (defaultSprite) sprite = defaultSprite;
}

void LoadWebImage::PreloadImage(std::string_view link, std::function<void(bool)> callback) {
  const auto tell = [callback = std::move(callback)](bool isThere) {
    if (callback) callback(isThere);
  };
  if (Trim(link).empty()) return tell(false);
  Resources2::Load_WebCache<Texture>(std::string(link))
      .Set_OnComplete([tell](Ref<Texture>) { tell(true); })
      .Set_OnError([tell](const std::string&) { tell(false); });
}
