/*
 * Runs a long tile from its setup through the hold to its end. Setup sizes it for its note, and a
 * hit on the head remembers where the finger pressed on the screen. From then on each
 * UpdatePosition works out how far the tile is filled and completes it once the fill reaches the
 * top; lifting the same finger ends the hold sooner. HoldPulse beats meanwhile, and
 * TileLongDefault adds its own pictures to the shared steps, calling the base version first.
 */
#include "gameplay/tiles/long/tile_long.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(TileLong) {
  base<TileBase>();
  field("spriteLong", &TileLong::spriteLong).Required();
  field("spriteHold", &TileLong::spriteHold);
  field("mark", &TileLong::mark);
  field("scoreBonus", &TileLong::scoreBonus);
  field("spriteEffect", &TileLong::spriteEffect);
  field("s1", &TileLong::s1);
  field("s2", &TileLong::s2);
  field("s3", &TileLong::s3);
  field("spriteGradient", &TileLong::spriteGradient);
  field("blinks", &TileLong::blinks);
  field("blinkColor", &TileLong::blinkColor);
  field("distanFillNoteWithTouch", &TileLong::distanFillNoteWithTouch);
  field("paddingTile", &TileLong::paddingTile);
  field("isUsePadding", &TileLong::isUsePadding);
}
DESCRIBE(TileLongDefault) {
  base<TileLong>();
  field("blinkEffect", &TileLongDefault::blinkEffect);
  field("spriteCircle", &TileLongDefault::spriteCircle);
  field("spriteLine", &TileLongDefault::spriteLine);
  field("effectTouch", &TileLongDefault::effectTouch);
  field("completeHeadEffect", &TileLongDefault::completeHeadEffect);
}

namespace {
constexpr float kCompletedAlpha = 0.4f;
constexpr float kRingSize = 3, kRingTime = 0.3f;
constexpr float kBonusAboveTop = 2;
constexpr float kThinnest = 0.01f;  // a picture without a height would be drawn in its own
constexpr float kShorter = 4.8f;    // what a faster content takes off each tile, for every unit above 1
constexpr float PERCENT_FEVER = 0.295f, SIZEY_FOR_FEVER = 15;
}  // namespace

// ---- What all long tiles share

void TileLong::SetHeight(SpriteRenderer& picture, float height) {
  picture.size = {picture.LocalBounds().width, std::max(height, kThinnest)};
}

void TileLong::OnCreated() {
  TileBase::OnCreated();
  if (spriteLong) _colliderLongSprite = spriteLong->object().Get<HitArea>();
  // Without a fever picture neither gradient is fetched, not even that of the hold picture.
  if (!feverSprite) return;
  gradientFever = feverSprite->object().Get<AlphaGradient>();
  if (spriteHold) gradientHold = spriteHold->object().Get<AlphaGradient>();
  for (const Ref<AlphaGradient>& gradient : {gradientFever, gradientHold}) {
    if (gradient) gradient->SetupMaterial();
  }
}

float TileLong::LengthOf(const Cantrel::NoteData& note, const TileSetup& setup) {
  // A note of 2 at camera speed 10 and scale 1 is 20 long. A content speed of 1.5 takes off 0.5 *
  // 4.8 = 2.4, which leaves 17.6. A short note stops at 0 instead of turning negative.
  return std::max(0.0f, note.durationScaleApplied * setup.cameraSpeed / setup.currentScale -
                            (setup.manualContentSpeed - 1) * kShorter);
}

void TileLong::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileBase::Setup(std::move(note), setup);
  PlaceAtStart();
  tileType = noteData->type == Cantrel::NoteDataType::Hold ? Type::HOLD : Type::NORMAL;
  // From here on, whatever an earlier use left behind is cleared: the fill, the finger, running
  // tweens and the alpha that CompleteTile lowers.
  fillTop = 0;
  finger.reset();
  if (sprite) sprite->SetEnabled(false);  // only its hit box is used
  if (spriteLong) {
    KillTweens(*spriteLong);
    spriteLong->SetAlpha(1);
  }
  if (gradientFever) gradientFever->SetPercentage(0);
  if (gradientHold) gradientHold->SetPercentage(0);
  ShowFever();
  UpdateColors();
  // The size goes before the length, because the length steps read the tile's width and row
  // height.
  SetSize(setup.sizeX, setup.sizeY);
  SetNewLength(LengthOf(*noteData, setup));
  if (scoreBonus) scoreBonus->ResetMe(true);
  // The top is known only once the length is set.
  if (endHitEffect) OrvHelpers::SetY(*endHitEffect, GetYTop());
}

void TileLong::ShowFever() {
  if (spriteLong) ShowUnlessFever(*spriteLong);
  for (const Ref<SpriteRenderer>& blink : blinks) {
    if (blink) blink->colour = IsFeverLookOn() ? blinkColor : Colour();
  }
}

void TileLong::OnFeverModeActivate(Message& message) {
  TileBase::OnFeverModeActivate(message);
  if (!HasFeverLook()) return;
  ShowFever();
  SetCorrectSpriteEffect();
}

void TileLong::SetCorrectSpriteEffect() {
  if (!spriteEffect) return;
  // With the fever look on but no picture for it, the tile falls back to the ordinary pair.
  if (IsFeverLookOn() && s3) {
    spriteEffect->sprite = s3;
    spriteEffect->colour = {};
  } else if (s1 && s2) {
    spriteEffect->sprite = IsSecondOfPair() ? s2 : s1;
  }
}

void TileLong::UpdateFeverGradients(bool isDone) {
  const float height = fillTop - Bottom(), ahead = distanFillNoteWithTouch;
  // Also keeps zero heights out of the divisions below.
  if (!IsFeverLookOn() || height <= 0 || SizeSpriteLong.y <= 0) return;
  // Grows only when the fill is higher than 15. With a fill of 30, 1 ahead and a tile of 40, late
  // is 1, the hold picture gets 29 / 30 * 0.295, about 0.285, and the fever picture gets 28 / 40 =
  // 0.7.
  const float late = std::max(0.0f, height / SIZEY_FOR_FEVER - 1) * ahead;
  if (gradientHold) gradientHold->SetPercentage(isDone ? 1 : (height - ahead) / height * PERCENT_FEVER);
  if (gradientFever) gradientFever->SetPercentage(isDone ? 1 : (height - ahead - late) / SizeSpriteLong.y);
}

void TileLong::SetSize(float sizeX, float sizeY) {
  TileBase::SetSize(sizeX, sizeY);
  // The padding is a factor on the width, not a margin: 0.9 on a width of 2 gives 1.8. The fever
  // picture keeps the full width.
  const float padding = isUsePadding ? paddingTile.x : 1;
  if (sprite) OrvHelpers::SetSize(sprite.Get(), {sizeX, sizeY});
  if (spriteLong) OrvHelpers::SetSizeX(spriteLong.Get(), sizeX * padding);
  if (spriteHold) OrvHelpers::SetSizeX(spriteHold.Get(), sizeX * padding);
  if (feverSprite) OrvHelpers::SetSizeX(feverSprite.Get(), sizeX);
  if (!mark) return;
  OrvHelpers::SetSizeX(mark.Get(), sizeX * padding);
  mark->object().SetLocalPosition({0, sizeY / 2});
  // Shown again for the next use, since DoHitEffect hides it.
  mark->SetEnabled(true);
}

void TileLong::SetNewLength(float length) {
  contentSize = {tileSizeX, length};
  SetLengthSpriteLong(length);
}

void TileLong::SetLengthSpriteLong(float length) {
  SizeSpriteLong = {tileSizeX, length};
  if (spriteLong) SetHeight(*spriteLong, length);
  if (feverSprite) SetHeight(*feverSprite, length);
  if (!_colliderLongSprite) return;
  // The hit area was fetched from spriteLong, so that picture exists here. Its size is subject to
  // the object's scale: for a tile 2 wide at scale 0.5 it must be 4. The offset of half the length
  // makes it reach from the lower edge up.
  const float scale = spriteLong->object().Scale().x;
  _colliderLongSprite->size = {scale != 0 ? tileSizeX / scale : 0, length};
  _colliderLongSprite->offset = {0, length / 2};
}

// ---- The hold

// A held tile may be the only thing in reach when the game comes back.
void TileLong::OnPointerDown(const Touch& touch) {
  if (isHit && Field() && Field()->IsPausedByInterupt()) Field()->UnPauseInterup();
  TileBase::OnPointerDown(touch);
}

// Only the head starts a hold; the body takes the press so that it is no mistake.
void TileLong::OnHit(const Touch& touch) {
  if (isHit) return;
  if (spriteLong && touch.hit == &spriteLong->object())
    return LogInfo("Hit spriteLong: " + touch.hit->name());
  TileBase::OnHit(touch);
  // The base decides whether the press counts. Only then is the finger remembered, as the one
  // whose lifting ends the hold.
  if (isHit) finger = touch.finger;
}

void TileLong::Hit(Vec3 worldPosition) {
  TileBase::Hit(worldPosition);
  // Asked after the base call, so that no pulse starts for a hit that wasn't taken.
  if (isHit && Pulse()) Pulse()->Begin(*this);
}

void TileLong::DoHitEffect(Vec3 worldPosition) {
  // Kept as a place on the screen, so that UpdatePosition can work out its height in the world
  // anew on every step.
  if (CurrentCamera()) posScreen = CurrentCamera()->ToScreen(worldPosition).XY();
  shouldUpdateEffect = true;
  if (mark) mark->SetEnabled(false);
}

void TileLong::UpdatePosition(float deltaTime, float currentCameraSpeed) {
  TileBase::UpdatePosition(deltaTime, currentCameraSpeed);
  if (!shouldUpdateEffect || !CurrentCamera()) return;
  const float touchY = CurrentCamera()->ToWorld(posScreen).y;
  // Set before the effect and the gradients are updated, because both read it.
  fillTop = FillTop(touchY);
  DoUpdateHitEffect(touchY);
  const bool isDone = GetYTop() <= fillTop;
  // Comes before CompleteTile, so that the gradients are filled to 1 on the last step.
  UpdateFeverGradients(isDone);
  if (isDone) CompleteTile();
}

// Other fingers that touch the tile meanwhile don't end the hold.
void TileLong::OnPointerUp(const Touch& touch) {
  if (!isHit || finger != touch.finger) return;
  TileBase::OnPointerUp(touch);
  EndHitEffect();
  if (Pulse()) Pulse()->End();
}

void TileLong::OnUnused() {
  EndHitEffect();
  // The pulse may be beating for another tile by now, and that one must go on.
  if (Pulse() && Pulse()->IsOf(*this)) Pulse()->End();
}

void TileLong::CompleteTile() {
  EndHitEffect();
  ResetContent(false);
  if (spriteLong) spriteLong->SetAlpha(kCompletedAlpha);
  // The points are stored before completion is told, so that whoever reacts to it can read them.
  bonus = scoreBonus ? scoreBonus->AddAndShowScore(*this) : 0;
  OnHitCompleted();
}

float TileLong::GetCompletePercent() const {
  // A fill of 3 on a length of 12 gives 0.25. A tile that wasn't hit or has no length gives 0
  // without dividing.
  return isHit && SizeSpriteLong.y > 0 ? FillHeight() / SizeSpriteLong.y : 0;
}

bool TileLong::IsYInsideTouchableRange(Vec3 point) const {
  return Bottom() <= point.y && point.y <= Bottom() + SizeSpriteLong.y;
}

void TileLong::LoseEffect() {
  if (spriteLong) Blink(*spriteLong);
}

// ---- Colours

void TileLong::UpdateColors() {
  if (!spriteGradient) return;
  // The defaults go on first and remain if the tile is no hold, the configuration is off, or it
  // has no colours.
  SetColorDefault();
  TileConfig& config = TileConfig::Current();
  if (tileType != Type::HOLD || !config.enable) return;
  if (TileConfigItem* const item = config.GetHolderConfig()) ApplyColorToRenderer(*item);
}

void TileLong::SetColorDefault() {
  spriteGradient->Refresh(SpriteGradient::DEFAULT);
  const auto* const info = spriteGradient->GeInfoColorByName(SpriteGradient::DEFAULT);
  if (info && spriteHold) spriteHold->colour = info->holdColor;
}

void TileLong::ApplyColorToRenderer(TileConfigItem& item) {
  const std::vector<Colour>& colours = item.Colors();
  if (colours.empty()) return;
  // The lower colour comes first in the list; a single one is used for both edges.
  spriteGradient->SetColor(colours.size() > 1 ? colours[1] : colours[0], colours[0]);
  if (spriteHold) spriteHold->colour = item.HoldColor();
}

// ---- The pulses of a hold

void HoldPulse::Begin(Component& tile) {
  // A running pulse is left alone, so a second held tile neither adds another beat nor becomes the
  // owner.
  if (pulse_.IsRunning() || !ConfigManager::Instance()->UseLongNoteHaptic()) return;
  tile_ = tile;
  pulse_ = tile.StartRoutine(C_TransientHaptic());
}

void HoldPulse::End() {
  if (!pulse_.IsRunning()) return;
  // The routine was started on the tile, so it is stopped there. The haptics are silenced even if
  // the tile is gone.
  if (tile_) tile_->StopRoutine(pulse_);
  haptics().StopAll();
}

Routine HoldPulse::C_TransientHaptic() {
  // Read once, so a pulse keeps its setting to the end. The first beat comes after one full
  // interval, and the loop runs until the routine is stopped from outside.
  const auto setting = ConfigManager::Instance()->configsFrb->GetLongNoteHapticSetting();
  while (true) {
    co_await Seconds(setting.interval);
    haptics().PlayTransient(setting.intensity, setting.sharpness);
  }
}

// ---- The usual one

void TileLongDefault::OnCreated() {
  TileLong::OnCreated();
  if (effectTouch) effectTouch->SetActive(false);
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
  // What lies on the tile is drawn for a lane of the usual width.
  const float factor = sizeX / GamePlayCore::DEFAULT_X_SIZE;
  if (spriteCircle) spriteCircle->object().SetLocalScale(factor);
  // Only the width is scaled here; the height follows from the length in SetLengthSpriteLong.
  if (spriteLine) spriteLine->object().SetLocalScale({factor, 1});
  if (blinkEffect) {
    blinkEffect->SetLocalScale(factor);
    blinkEffect->SetActive(false);
  }
  if (effectTouch) effectTouch->SetActive(false);
  if (scoreBonus) scoreBonus->SetDistantWithTop(kBonusAboveTop);
  // Brings back what CompleteTile has hidden. In Setup the length is set next, which hides
  // spriteEffect again.
  ResetContent(true);
}

void TileLongDefault::SetLengthSpriteLong(float length) {
  TileLong::SetLengthSpriteLong(length);
  const float circle = tileSizeY / 2;
  if (spriteCircle) spriteCircle->object().SetLocalPosition({0, circle});
  if (spriteLine) {
    // The line starts at the upper edge of the circle, whose middle is half a row up. With a row
    // of 2, a circle 1 high, a length of 10 and an offset of 1, it starts at 1.5 and is 7.5 high.
    const float from = circle + (spriteCircle ? spriteCircle->Bounds().height / 2 : 0);
    const float height = length - GetSpriteLineOffsetY() - from;
    spriteLine->object().SetLocalPosition({0, from});
    // With no room left the line is switched off, as SetHeight would still give it a sliver of
    // height.
    spriteLine->SetEnabled(height > 0);
    SetHeight(*spriteLine, height);
  }
  // Stays hidden until DoUpdateHitEffect has some fill to show.
  if (spriteEffect) spriteEffect->SetEnabled(false);
}

void TileLongDefault::DoHitEffect(Vec3 worldPosition) {
  TileLong::DoHitEffect(worldPosition);
  if (blinkEffect) blinkEffect->SetActive(true);
  if (effectTouch) {
    effectTouch->SetActive(true);
    OrvHelpers::SetY(*effectTouch, worldPosition.y);
    // A shrinking tween left from an earlier hold would work against the growing one.
    KillTweens(*effectTouch);
    TweenScale(*effectTouch, kRingSize, kRingTime);
  }
  SetCorrectSpriteEffect();
}

void TileLongDefault::DoUpdateHitEffect(float touchY) {
  if (effectTouch) OrvHelpers::SetY(*effectTouch, touchY);
  // The fill can pass the top on the last step, so the blink is held at the tile's end.
  if (blinkEffect) OrvHelpers::SetY(*blinkEffect, std::min(fillTop, GetYTop()));
  if (completeHeadEffect) OrvHelpers::SetY(completeHeadEffect->object(), fillTop);
  if (!spriteEffect || FillHeight() <= 0) return;
  spriteEffect->SetEnabled(true);
  SetHeight(*spriteEffect, FillHeight());
}

void TileLongDefault::EndHitEffect() {
  // CompleteTile and OnUnused come here without asking whether a hit is being followed. Without
  // this test a tile that was never pressed would play its closing effect.
  if (!shouldUpdateEffect) return;
  TileLong::EndHitEffect();
  if (blinkEffect) blinkEffect->SetActive(false);
  if (effectTouch) {
    KillTweens(*effectTouch);
    TweenScale(*effectTouch, 0, kRingTime);
  }
  if (completeHeadEffect) completeHeadEffect->Play();
}
