/*
 * Draws and runs tiles that are held: a head that takes the press and a body as long as the note.
 * Setup fixes the width first and the length after it, because the parts along the body are placed
 * by the tile's size. In the usual tile a hit stores the finger's place on the screen, and each
 * update turns it into a world height up to which the body is filled. Reaching the top completes
 * the tile and gives the bonus; letting go earlier just ends the effects. Both ways share one
 * flag, which also stops further updates.
 */
#include "gameplay/tiles/tile_long.h"

#include "core/ui/fitting/orv_helpers.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"

DESCRIBE(TileLong) {
  base<TileBase>();
  field("spriteLong", &TileLong::spriteLong).Required();
  field("spriteHold", &TileLong::spriteHold);
  field("scoreBonus", &TileLong::scoreBonus).Required();
  field("blinks", &TileLong::blinks);
  field("blinkColor", &TileLong::blinkColor);
  field("paddingTile", &TileLong::paddingTile);
  field("isUsePadding", &TileLong::isUsePadding);
}
DESCRIBE(TileLongDefault) {
  base<TileLong>();
  field("spriteEffect", &TileLongDefault::spriteEffect).Required();
  field("s1", &TileLongDefault::s1);
  field("s2", &TileLongDefault::s2);
  field("s3", &TileLongDefault::s3);
  field("blinkEffect", &TileLongDefault::blinkEffect);
  field("spriteCircle", &TileLongDefault::spriteCircle);
  field("spriteLine", &TileLongDefault::spriteLine);
  field("effectTouch", &TileLongDefault::effectTouch);
  field("completeHeadEffect", &TileLongDefault::completeHeadEffect);
  field("distanFillNoteWithTouch", &TileLongDefault::distanFillNoteWithTouch);
}

namespace {
constexpr float kHeldAlpha = 0.2f, kCompletedAlpha = 0.4f;
constexpr float kRingSize = 3, kRingTime = 0.3f;
constexpr float kBonusAboveTop = 2;
// What a faster content takes off each tile, for every unit above 1.
constexpr float kShorter = 4.8f;

void SetY(SceneObject& object, float y) {
  const Vec3 place = object.Position();
  object.SetPosition({place.x, y, place.z});
}
}  // namespace

// ---- What all long tiles share

void TileLong::OnCreated() {
  TileBase::OnCreated();
  if (spriteLong) _colliderLongSprite = spriteLong->object().Get<HitArea>();
}

float TileLong::LengthOf(const Cantrel::NoteData& note, const TileSetup& setup) {
  // A note of 0.5 at speed 10 and scale 1 is 5 long; a content speed of 1.5 takes off 2.4 and
  // leaves 2.6. Short notes could fall below zero, hence the limit.
  return std::max(0.0f, note.durationScaleApplied * setup.cameraSpeed / setup.currentScale -
                            (setup.manualContentSpeed - 1) * kShorter);
}

void TileLong::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileBase::Setup(std::move(note), setup);
  // Setup of the base leaves x and y alone, and the top edge used at the end depends on them.
  PlaceAtStart();
  tileType = noteData->type == Cantrel::NoteDataType::Hold ? Type::HOLD : Type::NORMAL;
  if (sprite) sprite->SetEnabled(false);  // only its hit box is used
  if (spriteLong) {
    // A blink from the last use may still be running and would go on changing the alpha set next.
    KillTweens(*spriteLong);
    spriteLong->SetAlpha(1);
    ShowUnlessFever(*spriteLong);
  }
  TintBlinks();
  // The width must come before the length, which is laid out with the new tile sizes. In the usual
  // tile this call also shows all parts again, and the length then hides those that shouldn't be
  // seen yet.
  SetSize(setup.sizeX, setup.sizeY);
  SetNewLength(LengthOf(*noteData, setup));
  if (scoreBonus) scoreBonus->ResetMe(true);
  if (endHitEffect) endHitEffect->SetPosition({endHitEffect->Position().x, GetYTop()});
}

void TileLong::TintBlinks() {
  for (const Ref<SpriteRenderer>& blink : blinks) {
    if (blink) blink->colour = IsFeverLookOn() ? blinkColor : Colour();
  }
}

void TileLong::SetSize(float sizeX, float sizeY) {
  TileBase::SetSize(sizeX, sizeY);
  const Vec2 padding = isUsePadding ? paddingTile : Vec2{1, 1};
  if (sprite) OrvHelpers::SetSize(sprite.Get(), {sizeX, sizeY});
  // The padding changes only what is drawn. The area that takes touches keeps the full width.
  if (spriteLong) OrvHelpers::SetSizeX(spriteLong.Get(), sizeX * padding.x);
  if (spriteHold) OrvHelpers::SetSizeX(spriteHold.Get(), sizeX * padding.x);
}

void TileLong::SetNewLength(float length) {
  contentSize = {tileSizeX, length};
  SetLengthSpriteLong(length);
}

void TileLong::SetLengthSpriteLong(float length) {
  SizeSpriteLong = {tileSizeX, length};
  // The width is read back from the picture, so only the length changes.
  if (spriteLong) spriteLong->size = {spriteLong->LocalBounds().width, length};
  if (!_colliderLongSprite) return;
  const float scale = spriteLong->object().Scale().x;
  // Dividing by the scale makes the area as wide as the tile in the world. A scale of 0 gives no
  // width instead of a division by zero.
  _colliderLongSprite->size = {scale != 0 ? tileSizeX / scale : 0, length};
  // The body begins at the tile's lower edge, so the area's centre lies half its length up: a
  // length of 6 is covered from 0 to 6.
  _colliderLongSprite->offset = {0, length / 2};
}

// Only the head starts a hold; the body takes the press so that it is no mistake.
void TileLong::OnHit(const Touch& touch) {
  if (spriteLong && touch.hit == &spriteLong->object()) {
    LogInfo("Hit spriteLong: " + touch.hit->name());
    return;
  }
  TileBase::OnHit(touch);
}

// Replaces the base's effects instead of adding to them; the body just fades while it is held.
void TileLong::DoHitEffect(Vec3) {
  if (spriteLong) spriteLong->SetAlpha(kHeldAlpha);
}

bool TileLong::IsYInsideTouchableRange(Vec3 point) const {
  return Bottom() <= point.y && point.y <= GetYTop();
}

void TileLong::LoseEffect() {
  if (spriteLong) Blink(*spriteLong);
}

void TileLong::OnFeverModeActivate(Message& message) {
  // The base switches the fever picture first, and the body and the blinks are then set by its new
  // state.
  TileBase::OnFeverModeActivate(message);
  if (!HasFeverLook()) return;
  if (spriteLong) ShowUnlessFever(*spriteLong);
  TintBlinks();
}

// ---- The usual one

void TileLongDefault::OnCreated() {
  TileLong::OnCreated();
  if (effectTouch) effectTouch->SetActive(false);
  // A sliced picture keeps its borders undistorted while the fill grows.
  if (spriteEffect) spriteEffect->mode = SpriteMode::Sliced;
}

void TileLongDefault::ResetContent(bool show) {
  for (const Ref<SpriteRenderer>& part : {spriteEffect, spriteCircle, spriteLine}) {
    if (part) part->SetEnabled(show);
  }
}

void TileLongDefault::SetSize(float sizeX, float sizeY) {
  TileLong::SetSize(sizeX, sizeY);
  if (spriteEffect) OrvHelpers::SetSizeX(spriteEffect.Get(), sizeX * (isUsePadding ? paddingTile.x : 1));
  if (blinkEffect) blinkEffect->SetActive(false);
  if (feverSprite) OrvHelpers::SetSizeX(feverSprite.Get(), sizeX);
  if (scoreBonus) scoreBonus->SetDistantWithTop(kBonusAboveTop);
  ResetContent(true);
}

void TileLongDefault::SetLengthSpriteLong(float length) {
  TileLong::SetLengthSpriteLong(length);
  const float circle = tileSizeY / 2;
  if (spriteCircle) spriteCircle->object().SetLocalPosition({0, circle});
  if (spriteLine) {
    // The line runs from the circle's upper edge to a little below the top. With a tile size of 4,
    // a circle 1 high, an offset of 1 and a length of 10, it starts at 2.5 and is 6.5 high. At a
    // length of 3 the height would be -0.5, and the line is hidden.
    const float from = circle + (spriteCircle ? spriteCircle->LocalBounds().height / 2 : 0);
    const float height = length - GetSpriteLineOffsetY() - from;
    spriteLine->SetEnabled(height > 0);
    spriteLine->object().SetLocalPosition({0, from});
    spriteLine->size = {spriteLine->LocalBounds().width, std::max(height, 0.01f)};
  }
  if (spriteEffect) {
    // The fill stays hidden until an update after the hit gives it a height.
    spriteEffect->SetEnabled(false);
    spriteEffect->object().SetLocalPosition({});
  }
  if (feverSprite) feverSprite->size = {feverSprite->LocalBounds().width, length};
}

void TileLongDefault::SetCorrectSpriteEffect() {
  if (!spriteEffect) return;
  if (IsFeverLookOn() && s3) {
    spriteEffect->sprite = s3;
    spriteEffect->colour = {};
  } else if (s1 && s2) {
    // Of two tiles played together, the later one gets the second picture: with indexes 7 and 8,
    // tile 8 takes s2. A tile without a partner takes s1. The choice is made at the hit, when the
    // partner has been linked.
    spriteEffect->sprite = dual_tile && dual_tile->globalIndex < globalIndex ? s2 : s1;
  }
}

void TileLongDefault::DoHitEffect(Vec3 worldPosition) {
  // The place is kept in screen units, because the same world point would drop down the screen as
  // the camera climbs.
  if (CurrentCamera()) posScreen = CurrentCamera()->ToScreen(worldPosition).XY();
  fillTop = worldPosition.y + distanFillNoteWithTouch;
  if (blinkEffect) blinkEffect->SetActive(true);
  if (effectTouch) {
    effectTouch->SetActive(true);
    SetY(*effectTouch, worldPosition.y);
    // The ring may still be shrinking from an earlier hold, and the end of that tween would switch
    // it off.
    KillTweens(*effectTouch);
    TweenScale(*effectTouch, kRingSize, kRingTime);
  }
  SetCorrectSpriteEffect();
  shouldUpdateEffect = true;
}

// The finger stays where it is on the screen while the tile passes beneath it.
void TileLongDefault::UpdatePosition(float deltaTime, float currentCameraSpeed) {
  TileLong::UpdatePosition(deltaTime, currentCameraSpeed);
  // Before a hit and after the hold has ended, only the common part of the update runs.
  if (!shouldUpdateEffect || !CurrentCamera()) return;
  const float touchY = CurrentCamera()->ToWorld(posScreen).y;
  fillTop = touchY + distanFillNoteWithTouch;
  if (effectTouch) SetY(*effectTouch, touchY);
  if (blinkEffect) SetY(*blinkEffect, std::min(fillTop, GetYTop()));
  if (completeHeadEffect) SetY(completeHeadEffect->object(), fillTop);
  if (const float height = fillTop - Bottom(); spriteEffect && height > 0) {
    spriteEffect->SetEnabled(true);
    // The fill stops at the body's length although the finger's mark may be beyond it. With the
    // bottom at 0, a touch at 3 and a distance of 1, it is 4 high.
    spriteEffect->size = {spriteEffect->LocalBounds().width, std::min(height, SizeSpriteLong.y)};
  }
  // The distance counts here too: a tile 6 long with a distance of 1 is complete when the finger
  // has reached 5.
  if (GetYTop() <= fillTop) CompleteTile();
}

void TileLongDefault::CompleteTile() {
  // Ending the hold first clears the flag, so the next update can't complete the tile and pay the
  // bonus again.
  EndHitEffect();
  ResetContent(false);
  if (spriteLong) spriteLong->SetAlpha(kCompletedAlpha);
  // The bonus is stored before the completion is reported, so that the receiver can read it from
  // the tile.
  bonus = scoreBonus ? scoreBonus->AddAndShowScore(*this) : 0;
  OnHitCompleted();
}

void TileLongDefault::EndHitEffect() {
  // Only the first call after a hit does anything. A release after completion, or the return to
  // the pool, finds the flag cleared and doesn't play the end effect twice.
  if (!std::exchange(shouldUpdateEffect, false)) return;
  if (blinkEffect) blinkEffect->SetActive(false);
  if (effectTouch) {
    // The tween holds the ring and not the tile, and tests it at the end, since it may be gone by
    // then.
    const Ref<SceneObject> ring = effectTouch;
    KillTweens(*ring);
    TweenScale(*ring, 0, kRingTime).OnComplete([ring] {
      if (ring) ring->SetActive(false);
    });
  }
  if (completeHeadEffect) completeHeadEffect->Play();
}

void TileLongDefault::OnPointerUp(const Touch& touch) {
  TileLong::OnPointerUp(touch);
  // A release on a tile that wasn't hit has no hold to end.
  if (isHit) EndHitEffect();
}

void TileLongDefault::OnUnused() {
  // A tile can be taken back while it is still held; its effects must not run on into the next
  // use.
  EndHitEffect();
}

float TileLongDefault::GetCompletePercent() const {
  // Before a hit, fillTop may still be that of the last use, so it isn't read. A body without
  // length would divide by zero.
  if (!isHit || SizeSpriteLong.y <= 0) return 0;
  // fillTop stays where the release left it, so the share holds afterwards: 4 filled of 8 gives
  // 0.5. A fill past the top counts as 1.
  return Clamp01((fillTop - Bottom()) / SizeSpriteLong.y);
}
