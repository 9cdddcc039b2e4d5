/*
 * Sets up and animates what the shop's preview camera films. A theme's room is fitted to the
 * camera, gets its lane lines and publishes its scale through UGUI_Shop::backgroundScale. A tile
 * set reads that scale when it is enabled and then plays a loop of hits on a short and a long
 * tile. A scale published later reaches it only through another Resize.
 */
#include "shop/cosmetics/cosmetic_previews.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "shop/cosmetics/ugui_shop.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(PreviewThemeShop) {
  field("_scaleToFill", &PreviewThemeShop::_scaleToFill).Required();
  field("line", &PreviewThemeShop::line).Required();
  field("leftObj", &PreviewThemeShop::leftObj).Required();
  field("rightObj", &PreviewThemeShop::rightObj).Required();
}
DESCRIBE(PreviewTileShop) {
  field("shortEffects", &PreviewTileShop::shortEffects);
  field("longEffects", &PreviewTileShop::longEffects);
  field("spriteEffect", &PreviewTileShop::spriteEffect);
  field("followEffects", &PreviewTileShop::followEffects);
  field("needCorrectScale", &PreviewTileShop::needCorrectScale);
  field("beforeHit1", &PreviewTileShop::beforeHit1);
  field("afterHit1", &PreviewTileShop::afterHit1);
  field("afterHit2", &PreviewTileShop::afterHit2);
  field("tweening", &PreviewTileShop::tweening);
  field("height", &PreviewTileShop::height);
  field("isLoop", &PreviewTileShop::isLoop);
}

// ---- A theme

void PreviewThemeShop::InitWithCamera(Camera& camera) {
  _scaleToFill->mainCam = camera;
  _scaleToFill->SetupDefaultSize();
  _scaleToFill->Scale();
  UGUI_Shop::backgroundScale() = _scaleToFill->GetCurrentScale().x;
  // Three lines part the field into four lanes: edges at -2 and 2 give a lane of 1 and lines at
  // -1, 0 and 1.
  const float left = leftObj->Position().x, lane = (rightObj->Position().x - left) / 4;
  for (int i = 1; i <= 3; ++i) {
    SceneObject& between = Instantiate(*line, line->parent());
    OrvHelpers::SetX(between, left + lane * float(i));
    between.SetActive(true);
  }
}

// ---- A tile set

void PreviewTileShop::OnCreated() {
  // Taken once, before the first Resize. Scaling from the current values instead would shrink the
  // parts again at each enabling.
  for (const Ref<SceneObject>& part : needCorrectScale) madeWith_.push_back(part->LocalScale());
}

void PreviewTileShop::OnEnabled() {
  Resize();
  Play();
}

void PreviewTileShop::Play() {
  // Stopping first keeps two loops from running on the same tiles.
  StopAllRoutines();
  if (object().IsActiveInHierarchy()) StartRoutine(IEPlay());
}

void PreviewTileShop::Resize() {
  constexpr float kLeast = 5, kChildren = 1.05f;
  // A background scale of 1 gives 6, and the parts to correct then get 6/100 of the scale they
  // were made with.
  const float scale = std::nearbyint(UGUI_Shop::backgroundScale()) + kLeast;
  object().SetLocalScale(scale);
  // Comes before the correction, so a direct child that is also in needCorrectScale ends with its
  // corrected scale.
  for (SceneObject* const child : object().children()) child->SetLocalScale(kChildren);
  for (size_t i = 0; i < madeWith_.size(); ++i)
    needCorrectScale[i]->SetLocalScale(madeWith_[i] * (scale / 100));
}

Routine PreviewTileShop::IEPlay() {
  SetupShort();
  SetupLong();
  // With the default times a round takes about 2.75 seconds: 0.5 to the short hit, 0.75 to its
  // reset, 0.5 of filling and 1 of rest, plus a few frames.
  do {
    co_await Seconds(beforeHit1);
    Hit(shortEffects);
    co_await Seconds(afterHit1);
    SetupShort();
    co_await NextFrame();
    Hit(longEffects);
    co_await NextFrame();
    co_await IEUpdate();
    co_await Seconds(afterHit2);
    SetupLong();
  } while (isLoop);
}

Routine PreviewTileShop::IEUpdate() {
  // A tweening of 0 skips the loop and with it the division.
  for (float time = 0; time < tweening;) {
    time += Time().DeltaTime();
    // The last step may overshoot the time; the clamp makes the filling end at exactly `height`.
    UpdateLongTile(height * Clamp01(time / tweening));
    co_await NextFrame();
  }
}

void PreviewTileShop::Hit(std::vector<ObjectEffectTile>& effects) {
  for (ObjectEffectTile& effect : effects) effect.Hit(object().Position());
}

void PreviewTileShop::SetupShort() {
  for (ObjectEffectTile& effect : shortEffects) effect.Setup(nullptr);
}

void PreviewTileShop::SetupLong() {
  for (ObjectEffectTile& effect : longEffects) effect.Setup(nullptr);
  UpdateLongTile(0);
}

void PreviewTileShop::UpdateLongTile(float newHeight) {
  constexpr float kLeast = 0.01f;  // 0 stands for the picture's own height
  if (spriteEffect) spriteEffect->size.y = std::max(newHeight, kLeast);
  for (const Ref<SceneObject>& rider : followEffects) rider->SetLocalPosition({0, newHeight});
}
