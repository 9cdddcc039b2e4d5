/*
 * Loads what a component's link names and puts it in place: a sprite into an image or renderer, a
 * template as a child, or a bundle just fetched. The simple components ask once, through AskFor,
 * and use the answer when it comes. LoadABImage2 asks again whenever it is enabled or gets a new
 * link, so it also has to drop late answers and to cut short a fade that is still running.
 */
#include "catalogue/assets/bundles/load_ab.h"

#include "base/util/extended_game_object.h"
#include "catalogue/assets/bundles/r2_asset_bundle.h"
#include "catalogue/assets/resources2.h"
#include "engine/data/describe.h"
#include "engine/net/http.h"
#include "engine/scene/scenes.h"
#include "engine/time/tween.h"

DESCRIBE(LoadABImage) {
  field("link", &LoadABImage::link);
  field("cacheInMemory", &LoadABImage::cacheInMemory);
  field("img", &LoadABImage::img);
}
DESCRIBE(LoadABSprite) {
  field("link", &LoadABSprite::link);
  field("cacheInMemory", &LoadABSprite::cacheInMemory);
  field("sprite", &LoadABSprite::sprite);
}
DESCRIBE(LoadABGameobject) {
  field("link", &LoadABGameobject::link);
  field("cacheInMemory", &LoadABGameobject::cacheInMemory);
}
DESCRIBE(LoadABScene) {
  field("link", &LoadABScene::link);
  field("cacheInMemory", &LoadABScene::cacheInMemory);
  method("StaLoadrt", &LoadABScene::StaLoadrt);
}
DESCRIBE(LoadABImage2) {
  field("link", &LoadABImage2::link);
  field("cacheInMemory", &LoadABImage2::cacheInMemory);
  field("img", &LoadABImage2::img);
  field("defaultSprite", &LoadABImage2::defaultSprite);
  field("isForcePreventAspect", &LoadABImage2::isForcePreventAspect);
  method("UpdateABLink", &LoadABImage2::UpdateABLink);
}
DESCRIBE(EmbedAssetBundle) {}

namespace {

constexpr float kFade = 0.25f;  // seconds

// With cacheInMemory the request gets its own asset id as its global id; otherwise it goes out as
// it is.
template <class T, class Loader>
R2_AssetT<T> AskFor(const Loader& loader) {
  const auto request = Resources2::Load_AssetBundle<T>(loader.link);
  return loader.cacheInMemory ? request.Set_GlobalId(request->assetId) : request;
}

}  // namespace

void LoadABImage::OnFirstFrame() {
  if (!img) img = object().Get<Image>();
  AskFor<Sprite>(*this).Set_OnComplete(this, [this](const Ref<Sprite>& loaded) {
    // The image may have been destroyed while the sprite was loading.
    if (img) img->sprite = loaded;
  });
}

void LoadABSprite::OnFirstFrame() {
  if (!sprite) sprite = object().Get<SpriteRenderer>();
  AskFor<Sprite>(*this).Set_OnComplete(this, [this](const Ref<Sprite>& loaded) {
    if (sprite) sprite->sprite = loaded;
  });
}

void LoadABGameobject::OnFirstFrame() {
  AskFor<Template>(*this).Set_OnComplete(this, [this](const Ref<Template>& loaded) {
    // The copy sits exactly on this object, whatever position the template's root had.
    dovik::ExtendedGameObject::Instantiate(loaded->root(), &object()).SetLocalPosition({});
  });
}

void LoadABScene::StaLoadrt() {
  // No callback: the result isn't used here, only fetched.
  AskFor<AssetBundle>(*this);
}

// ---- A picture that changes

void LoadABImage2::Load() {
  if (!img) img = object().Get<Image>();
  if (link.empty() || !img) return;
  // With a network the old picture gives way to the default at once. Without one it stays until a
  // stored picture comes, which may be never.
  if (NetworkReachability() != Reachability::None) {
    isLoadSuccess = false;
    ShowDefault();
  }
  // Remembers the link that it asked for. If the link went from a to b meanwhile, the answer for a
  // is dropped, even when it comes after that for b.
  AskFor<Sprite>(*this).Set_OnComplete(this, [this, asked = link](const Ref<Sprite>& loaded) {
    if (link == asked) Show(loaded);
  });
}

void LoadABImage2::ShowDefault() {
  if (!img) return;
  // A fade that is cut short leaves the image half transparent. If it should end at 0.8 and was
  // stopped at 0.3, it gets 0.8 back. Below 0 means that nothing has faded in yet, so there is
  // nothing to restore.
  if (alpha_ >= 0 && KillTweens(*img)) img->colour.a = alpha_;
  img->sprite = defaultSprite;
}

void LoadABImage2::Show(const Ref<Sprite>& sprite) {
  if (!img) return;
  // Ends a running fade first, so that the line below reads the full alpha. Read in the middle of
  // a fade, it would become the new goal, and the picture would stay dimmer.
  ShowDefault();
  alpha_ = img->colour.a;
  img->sprite = sprite;
  if (isForcePreventAspect) img->keepsShape = true;
  img->colour.a = 0;
  TweenAlpha(*img, alpha_, kFade);
  isLoadSuccess = true;
}

void LoadABImage2::UpdateABLink(std::string_view newLink) {
  if (newLink.empty()) {
    if (defaultSprite) ShowDefault();
  } else if (newLink != link) {
    // Stored first, because Load reads the link from the member.
    link = newLink;
    Load();
  }
}

void LoadABImage2::ClearLink(bool setDefault) {
  // An answer on its way no longer matches and is dropped. The same link also counts as new when
  // UpdateABLink gets it again.
  link.clear();
  if (setDefault) ShowDefault();
}
