/*
 * Lays out and animates the skins of long tiles by overriding the steps that TileLong defines. The
 * sizing methods arrange the parts, DoHitEffect brings out those that belong to a hold,
 * DoUpdateHitEffect places them in each frame of it, and EndHitEffect puts them away. The state
 * they share is TileLong's: fillTop says how high the hold has come, FillHeight() how much of the
 * body that is, and shouldUpdateEffect whether a hold is running. An override calls its parent's
 * step unless it replaces it, so which parent it names decides which effects run.
 */
#include "gameplay/tiles/long/tile_long_skins.h"

#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "gameplay/tiles/moods/lane_flash.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(TileLongSquidGame) {
  base<TileLongDefault>();
}
DESCRIBE(TileLongCustom) {
  base<TileLong>();
  field("spriteLine", &TileLongCustom::spriteLine);
  field("effectTouch", &TileLongCustom::effectTouch);
  field("effectEndTouch", &TileLongCustom::effectEndTouch);
  field("setSizeTouchEffect", &TileLongCustom::setSizeTouchEffect);
  field("moodIcons", &TileLongCustom::moodIcons);
}
DESCRIBE(TileLongIndependenceDay) {
  base<TileLongCustom>();
  field("effectTouch1", &TileLongIndependenceDay::effectTouch1);
}
DESCRIBE(TileLongCustomMeow) {
  base<TileLong>();
  field("FxHitTile", &TileLongCustomMeow::FxHitTile);
  field("FxHitTileLongEnd", &TileLongCustomMeow::FxHitTileLongEnd);
  field("CatGlow1", &TileLongCustomMeow::CatGlow1);
  field("CatGlow2", &TileLongCustomMeow::CatGlow2);
  field("headTile", &TileLongCustomMeow::headTile);
  field("spriteEffectOverLay", &TileLongCustomMeow::spriteEffectOverLay);
}
using Orvane::TileLongCircular;
DESCRIBE(TileLongCircular) {
  base<TileLongDefault>();
  // UpdateTile uses it without a null check, unlike the optional parts of other skins.
  field("middleLineSprite", &TileLongCircular::middleLineSprite).Required();
}
using Orvane::TileLongCapybara;
DESCRIBE(TileLongCapybara) {
  base<TileLongCustom>();
  field("_spriteTouchEffect", &TileLongCapybara::_spriteTouchEffect);
}
using Orvane::TileLongAnime;
DESCRIBE(TileLongAnime) {
  base<TileLongDefault>();
  field("_noteLongDot", &TileLongAnime::_noteLongDot).Required();
}

// ---- The one with a fill that grows

void TileLongCustom::SetSize(float sizeX, float sizeY) {
  TileLong::SetSize(sizeX, sizeY);
  if (spriteEffect) OrvHelpers::SetSizeX(spriteEffect.Get(), sizeX * (isUsePadding ? paddingTile.x : 1));
  ResetContent(true);
}

// Both particle effects are sized here, but only effectTouch is switched off. It stays off until
// DoHitEffect.
void TileLongCustom::ResetContent(bool show) {
  for (const Ref<SpriteRenderer>& part : {spriteEffect, spriteLine}) {
    if (part) part->SetEnabled(show);
  }
  if (effectTouch) effectTouch->object().SetActive(false);
  if (!setSizeTouchEffect || !spriteLong) return;
  for (const Ref<ParticleSystem>& effect : {effectTouch, effectEndTouch}) {
    if (effect) effect->object().SetLocalScale(spriteLong->object().LocalScale());
  }
}

void TileLongCustom::SetLengthSpriteLong(float length) {
  TileLong::SetLengthSpriteLong(length);
  // The line runs from its own place to a third of a head below the tile's top. With the top at
  // 10, tileSizeY 3 and the line at 2, it is 10 - 1 - 2 = 7 high.
  if (spriteLine) SetHeight(*spriteLine, GetYTop() - tileSizeY / 3 - spriteLine->object().Position().y);
  if (spriteEffect) spriteEffect->SetEnabled(false);
}

void TileLongCustom::DoHitEffect(Vec3 worldPosition) {
  TileLong::DoHitEffect(worldPosition);
  if (spriteEffect) {
    spriteEffect->SetEnabled(true);
    // The fill has to start from nothing, since DoUpdateHitEffect never shortens it: a height left
    // from an earlier hold would stay.
    SetHeight(*spriteEffect, 0);
    SetCorrectSpriteEffect();
  }
  if (effectTouch) {
    effectTouch->object().SetActive(true);
    OrvHelpers::SetY(effectTouch->object(), worldPosition.y);
    effectTouch->Play();
  }
  if (effectEndTouch) effectEndTouch->Stop();
}

// The finger's own height is ignored, as fillTop already comes from it.
void TileLongCustom::DoUpdateHitEffect(float) {
  for (const Ref<ParticleSystem>& effect : {effectTouch, effectEndTouch}) {
    if (effect) OrvHelpers::SetY(effect->object(), fillTop);
  }
  // Keeps the greatest height reached. A fill of 5 stays at 5 when FillHeight() drops to 4, and
  // grows when it gives 6.
  if (spriteEffect && FillHeight() > spriteEffect->size.y) SetHeight(*spriteEffect, FillHeight());
}

void TileLongCustom::EndHitEffect() {
  // The parent's step clears this flag, so a second call for the same hold ends here and the end
  // effect isn't played again.
  if (!shouldUpdateEffect) return;
  TileLong::EndHitEffect();
  if (effectTouch) {
    effectTouch->Stop();
    effectTouch->object().SetActive(false);
  }
  // Without mood icons a hold ends with no closing effect, even if one is set.
  if (!effectEndTouch || !moodIcons) return;
  effectEndTouch->object().SetActive(true);
  effectEndTouch->Play();
}

// ---- The one with a fill that follows

void TileLongIndependenceDay::ResetContent(bool show) {
  TileLongCustom::ResetContent(show);
  if (effectTouch1) effectTouch1->SetActive(false);
}

void TileLongIndependenceDay::DoHitEffect(Vec3 worldPosition) {
  // Goes past TileLongCustom to TileLong, so that class's particles aren't started and the fill
  // isn't set to zero. The next update gives the fill its height anyway.
  TileLong::DoHitEffect(worldPosition);
  if (spriteEffect) spriteEffect->SetEnabled(true);
  if (effectTouch1) effectTouch1->SetActive(true);
}

void TileLongIndependenceDay::DoUpdateHitEffect(float) {
  if (effectTouch1) OrvHelpers::SetY(*effectTouch1, fillTop);
  // Set without comparing it to the old height, so the fill can shrink as well as grow.
  if (spriteEffect) SetHeight(*spriteEffect, FillHeight());
}

// Needs no guard against a second call: clearing the flag and hiding the effect again change
// nothing.
void TileLongIndependenceDay::EndHitEffect() {
  TileLong::EndHitEffect();
  if (effectTouch1) effectTouch1->SetActive(false);
}

// ---- The one that is used up

void TileLongCustomMeow::SetSize(float sizeX, float sizeY) {
  TileLong::SetSize(sizeX, sizeY);
  // The glows are widened once in the tile's life, because the width is added to what is there. At
  // a scale of 1.5 they gain 0.5; without the flag each further SetSize would add another 0.5.
  if (spriteLong && !std::exchange(checkSetSizeTile, true)) {
    for (const Ref<ParticleSystem>& glow : {CatGlow1, CatGlow2}) {
      if (glow) glow->startSizeX += spriteLong->object().LocalScale().x - 1;
    }
  }
  // As a child of the camera it keeps its place on the screen while the tile moves on.
  if (FxHitTileLongEnd && CameraObject()) FxHitTileLongEnd->object().SetParent(CameraObject());
  if (headTile) {
    OrvHelpers::SetSizeX(headTile.Get(), sizeX);
    headTile->object().SetLocalPosition({0, 0, headTile->object().LocalPosition().z});
    headTile->SetAlpha(0);  // it shines where the tile melts
  }
  if (spriteEffectOverLay) LaneFlash::Prepare(*spriteEffectOverLay, sizeX);
}

void TileLongCustomMeow::OnDestroyed() {
  // It hangs from the camera, not the tile, so it wouldn't go away along with the tile.
  if (FxHitTileLongEnd) Destroy(FxHitTileLongEnd->object());
}

void TileLongCustomMeow::SetLengthSpriteLong(float length) {
  TileLong::SetLengthSpriteLong(length);
  if (feverSprite) OrvHelpers::SetLocalY(feverSprite->object(), 0);
  if (!spriteLong) return;
  // The body's origin is put at the tile's upper end, so a shorter body loses its lower part. The
  // hit area is shifted down by half the length to stay centred on a body that hangs.
  spriteLong->object().SetLocalPosition({0, length, spriteLong->object().LocalPosition().z});
  if (_colliderLongSprite) _colliderLongSprite->offset = {0, -length / 2};
}

void TileLongCustomMeow::DoHitEffect(Vec3 worldPosition) {
  TileLong::DoHitEffect(worldPosition);
  // Forgets the distance of the last hold, so that the next FillTop measures it anew.
  distanceStartEffectNote.reset();
  if (headTile) headTile->SetAlpha(1);
  if (spriteEffectOverLay) LaneFlash::Show(*spriteEffectOverLay);
  if (!FxHitTile) return;
  FxHitTile->object().SetActive(true);
  FxHitTile->Play();
}

// The first call of a hold gives the tile's lower edge itself. With the finger at 3 and the edge
// at 1 the distance is 2 and the result 1. When the edge has sunk to -4 under a still finger, the
// result is still 1, and FillHeight() has become 5.
float TileLongCustomMeow::FillTop(float touchY) {
  if (!distanceStartEffectNote) distanceStartEffectNote = touchY - Bottom();
  return touchY - *distanceStartEffectNote;
}

void TileLongCustomMeow::DoUpdateHitEffect(float) {
  const Vec3 place{object().Position().x, fillTop};
  for (const Ref<ParticleSystem>& effect : {FxHitTile, FxHitTileLongEnd}) {
    if (effect) effect->object().SetPosition(place);
  }
  if (headTile) OrvHelpers::SetY(headTile->object(), fillTop);
  // What was held is taken off the body: of a length of 12 with 5 held, 7 remain. The body hangs
  // from above and only needs the new height, while the fever picture must also have its origin
  // moved up to fillTop.
  if (spriteLong) SetHeight(*spriteLong, SizeSpriteLong.y - FillHeight());
  if (!feverSprite) return;
  SetHeight(*feverSprite, SizeSpriteLong.y - FillHeight());
  OrvHelpers::SetY(feverSprite->object(), fillTop);
}

void TileLongCustomMeow::EndHitEffect() {
  // Keeps a repeated call from starting the fade of the lane's light again.
  if (!shouldUpdateEffect) return;
  TileLong::EndHitEffect();
  if (spriteEffectOverLay) LaneFlash::Hide(*spriteEffectOverLay);
  if (!FxHitTile) return;
  FxHitTile->Stop();
  FxHitTile->object().SetActive(false);
}

// Replaces TileLong's version and doesn't call it. The hold is ended first, which stops the effect
// of holding before the closing one plays at the place where the last update left it. The pictures
// are made transparent, not disabled.
void TileLongCustomMeow::CompleteTile() {
  EndHitEffect();
  if (FxHitTileLongEnd) {
    FxHitTileLongEnd->object().SetActive(true);
    FxHitTileLongEnd->Play();
  }
  for (const Ref<SpriteRenderer>& part : {spriteLong, feverSprite, headTile}) {
    if (part) part->SetAlpha(0);
  }
  OnHitCompleted();
}

HoldPulse* TileLongCustomMeow::Pulse() {
  // A type of its own gives this skin a pulse apart from the PerRun<HoldPulse> that
  // TileLongDefault uses.
  struct OwnPulse : HoldPulse {};
  return &PerRun<OwnPulse>();
}

// ---- The one with a line through its middle

void TileLongCircular::SetBoxSize(float sizeX, float sizeY, float offsetY) {
  TileLongDefault::SetBoxSize(sizeX, sizeY, offsetY);
  FixHitBoxSize(sizeX, sizeY, offsetY);
  UpdateTile();
}

// The hit box lies under the picture's scale, so dividing by it keeps the wanted size in the
// world: a width of 3 at a scale of 1.5 is stored as 2. With no picture or a scale of zero, the
// box stays as the parent's step left it.
void TileLongCircular::FixHitBoxSize(float sizeX, float sizeY, float offsetY) {
  const Vec2 scale = sprite ? sprite->object().LocalScale() : Vec2();
  if (!hit_box || scale.x == 0 || scale.y == 0) return;
  hit_box->size = {sizeX / scale.x, sizeY / scale.y};
  hit_box->offset.y = offsetY / scale.y;
}

void TileLongCircular::UpdateTile() {
  if (!spriteLine) return;
  // The height is measured from where the guide line starts up to the tile's top, so without a
  // guide line nothing is changed.
  SetHeight(*middleLineSprite, GetYTop() - spriteLine->object().Position().y);
  OrvHelpers::SetLocalY(middleLineSprite->object(), 1);
}

// ---- The one with a marker

void TileLongCapybara::SetSize(float sizeX, float sizeY) {
  TileLongCustom::SetSize(sizeX, sizeY);
  if (!_spriteTouchEffect) return;
  OrvHelpers::SetLocalX(*_spriteTouchEffect, 0);
  _spriteTouchEffect->SetActive(false);
}

void TileLongCapybara::DoHitEffect(Vec3 worldPosition) {
  TileLongCustom::DoHitEffect(worldPosition);
  if (!_spriteTouchEffect) return;
  _spriteTouchEffect->SetActive(true);
  OrvHelpers::SetLocalX(*_spriteTouchEffect, 0);
  // Starts at the height of the press; from the first update on it follows fillTop.
  OrvHelpers::SetY(*_spriteTouchEffect, worldPosition.y);
}

void TileLongCapybara::DoUpdateHitEffect(float touchY) {
  TileLongCustom::DoUpdateHitEffect(touchY);
  if (_spriteTouchEffect) OrvHelpers::SetY(*_spriteTouchEffect, fillTop);
}

void TileLongCapybara::EndHitEffect() {
  TileLongCustom::EndHitEffect();
  // Outside the parent's guard, so the marker is hidden even when no hold was running.
  if (_spriteTouchEffect) _spriteTouchEffect->SetActive(false);
}

void TileLongCapybara::SetLengthSpriteLong(float length) {
  TileLongCustom::SetLengthSpriteLong(length);
  // Overrides the height the parent has just set. With tileSizeY 3 the line ends 1.2 below the
  // top, not 1.
  if (spriteLine) SetHeight(*spriteLine, GetYTop() - tileSizeY / 2.5f - spriteLine->object().Position().y);
}

// ---- The one with dots

void TileLongAnime::SetLengthSpriteLong(float length) {
  constexpr float kApart = 3;
  TileLongDefault::SetLengthSpriteLong(length);
  size_t dots = 0;
  // Dots begin one step above the circle and stop short of the length. With the circle at 1 and a
  // length of 10 they stand at 4 and 7; one at 10 would no longer fit.
  const float first = (spriteCircle ? spriteCircle->object().LocalPosition().y : 0) + kApart;
  for (float y = first; y < length; y += kApart) {
    SceneObject& dot = GetPoolDot(dots++);
    dot.SetLocalPosition({0, y});
    dot.SetActive(true);
  }
  // Dots left over from a longer note are hidden and kept for later use.
  for (; dots < _noteLongDotList.size(); ++dots) _noteLongDotList[dots]->SetActive(false);
}

SceneObject& TileLongAnime::GetPoolDot(size_t index) {
  // Adds one dot at most, so the index may not exceed the list's size. Counting up from zero, as
  // the caller does, keeps to that.
  if (index == _noteLongDotList.size()) _noteLongDotList.emplace_back(Instantiate(*_noteLongDot, &object()));
  return *_noteLongDotList[index];
}
