/*
 * Loads a picture by its address through a source that is held per run and can be replaced.
 * SetAddress numbers its requests, and the callback carries its number along, so that an answer
 * counts while its number is still the latest. The built-in source downloads the bytes first and
 * decodes them afterwards.
 */
#include "engine/ui/web_image.h"

#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/net/http.h"

DESCRIBE(engine::WebImage) {
  using engine::WebImage;
  base<engine::Image>();
  field("defaultSprite", &WebImage::defaultSprite);
  property("address", &WebImage::Address, &WebImage::SetAddress);
  event("load", &WebImage::loaded);
}

namespace engine {
namespace {

void Fetch(const std::string& address, std::function<void(Ref<Sprite>)> done) {
  SendHttp({.url = address}, [done = std::move(done)](HttpRequest& request) {
    if (request.error() != HttpError::None) return done({});
    Texture::DecodeLater(request.body(), [done](Ref<Texture> texture) {
      done(texture ? Ref<Sprite>(Sprite::Make(*texture)) : Ref<Sprite>());
    });
  });
}

struct Source {
  PictureSource fetch = Fetch;
};

}  // namespace

void SetPictureSource(PictureSource source) {
  PerRun<Source>().fetch = std::move(source);
}

void WebImage::SetAddress(std::string_view address) {
  // Setting the same address again after its fetch has ended, well or badly, fetches it once more.
  if (address == address_ && (loading_ || (address.empty() && !defaultSprite))) return;
  address_ = address;
  sprite = defaultSprite;
  ++request_;
  // Set before the fetch, since a source may answer inside the call and clear it there.
  loading_ = !address.empty();
  if (!loading_) return;
  PerRun<Source>().fetch(address_, [self = Ref<WebImage>(this), request = request_](Ref<Sprite> picture) {
    if (!self || self->request_ != request) return;
    self->loading_ = false;
    if (picture) self->sprite = picture;
    self->loaded(bool(picture));
  });
}

}  // namespace engine
