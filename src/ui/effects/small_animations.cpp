/*
 * Runs small decorations that start when their object is shown. Some work out their turn or scale
 * in each frame from the time that passed, so their speed doesn't depend on the frame rate; others
 * leave the timing to tweens, a routine or a delayed call. What waits checks its objects again
 * afterwards, as they may be gone by then.
 */
#include "ui/effects/small_animations.h"

#include <numbers>

#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/time/tween.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(RotateEffect) {
  field("rotateSpeed", &RotateEffect::rotateSpeed);
  field("scaleTo", &RotateEffect::scaleTo);
  field("scaleSpeed", &RotateEffect::scaleSpeed);
}
DESCRIBE(Breathe) {
  field("target", &Breathe::target);
  field("scaleTo", &Breathe::scaleTo);
  field("period", &Breathe::period);
  field("times", &Breathe::times);
}
DESCRIBE(Rotate) {}
DESCRIBE(bl_Rotator) {
  field("Direction", &bl_Rotator::Direction);
  field("Speed", &bl_Rotator::Speed);
}
DESCRIBE(FlashAnimationButton) {
  field("mainAnm", &FlashAnimationButton::mainAnm);
  field("itemScale", &FlashAnimationButton::itemScale);
  field("listImage", &FlashAnimationButton::listImage);
  field("changeImgValue", &FlashAnimationButton::changeImgValue);
  field("timeLoopFlash", &FlashAnimationButton::timeLoopFlash);
  field("timeDelayFlash", &FlashAnimationButton::timeDelayFlash);
  field("scaleValue", &FlashAnimationButton::scaleValue);
  field("timeScaling", &FlashAnimationButton::timeScaling);
}
DESCRIBE(DelayShowObject) {
  field("time_delay", &DelayShowObject::time_delay);
  field("focusAnm", &DelayShowObject::focusAnm);
}
DESCRIBE(downloadAnim) {
  field("lengh", &downloadAnim::lengh);
  field("pointStart", &downloadAnim::pointStart);
  method("SetCurrentPercent", &downloadAnim::SetCurrentPercent);
}
DESCRIBE(ChangeMainBG) {
  field("bg", &ChangeMainBG::bg);
  field("lazyBgLoading", &ChangeMainBG::lazyBgLoading);
}

void Breathe::OnEnabled() {
  // Each loop is one direction, so it takes half a period and a breath needs two. A period of 2
  // means one second out and one back, and 3 times makes 6 loops, which end at the starting size.
  TweenScale(Target(), scaleTo, period / 2)
      .SetEase(Ease::InOutSine)
      .SetLoops(times < 0 ? -1 : 2 * times, Loop::BackAndForth);
}
void Breathe::OnDisabled() {
  KillTweens(Target());
  // Being hidden can stop the tween halfway; without the reset the next one would start from that
  // size.
  Target().SetLocalScale(1);
}

void RotateEffect::OnEnabled() {
  // The random wait, up to 1.5 seconds, comes before the first growth and again after each
  // shrinking, so several sparkles don't keep the same beat.
  timer_ = delay_ = Dice().Range(0.0f, 1.5f);
  isGrowing_ = true;
  object().SetLocalScale(0);
}

void RotateEffect::OnFrame() {
  const float step = Time().DeltaTime();
  // While it waits the object neither turns nor grows.
  if (timer_ > 0) {
    timer_ -= step;
    return;
  }
  object().SetLocalRotation(object().LocalRotation() + rotateSpeed * step);
  const float scale = object().LocalScale().x;
  const float next = scale + scaleSpeed * step * (isGrowing_ ? 1.0f : -1.0f);
  // The turn is decided by the scale before this frame's step.
  if (isGrowing_ && scale >= scaleTo) {
    isGrowing_ = false;
  } else if (!isGrowing_ && scale <= 0) {
    isGrowing_ = true;
    timer_ = delay_;
    // Puts a last step that went below zero back to exactly zero, where the scale stays during the
    // wait.
    return object().SetLocalScale(0);
  }
  object().SetLocalScale(next);
}

void Rotate::OnFrame() {
  // A turn takes 3.6 seconds. Wrapping at 360 keeps the angle small, so it doesn't lose precision
  // over a long run.
  angle_ = std::fmod(angle_ + 100 * Time().DeltaTime(), 360.0f);
  // At 60 degrees the width is half, at 90 nothing; from there to 270 it is negative, which shows
  // the mirrored back.
  OrvHelpers::SetLocalScaleX(object(), width_ * std::cos(angle_ * std::numbers::pi_v<float> / 180));
}

void bl_Rotator::OnFrame() {
  // Only z of the direction counts. With the defaults this makes 1 * 50 * 4 = 200 degrees a
  // second.
  object().SetLocalRotation(object().LocalRotation() + Direction.z * Time().DeltaTime() * Speed * 4);
}

void FlashAnimationButton::OnEnabled() {
  if (!mainAnm) mainAnm = object().Get<Image>();
  if (!mainAnm || listImage.empty()) return;
  // The first picture stands during the waits before the first flash.
  mainAnm->sprite = listImage.front();
  StartRoutine(Flash());
}

Routine FlashAnimationButton::Flash() {
  co_await EndOfFrame();
  if (timeDelayFlash > 0) co_await Seconds(timeDelayFlash);
  while (mainAnm) {
    co_await Seconds(timeLoopFlash);
    // The image is checked again for each picture, because every wait gives it time to disappear.
    for (size_t i = 0; i < listImage.size() && mainAnm; ++i) {
      mainAnm->sprite = listImage[i];
      // The pulse starts with the second picture, so a list of one never pulses. The way back is
      // delayed by the length of the way out: with 0.3 it grows until 0.3 seconds and shrinks
      // until 0.6.
      if (i == 1 && itemScale) {
        TweenScale(*itemScale, scaleValue, timeScaling);
        TweenScale(*itemScale, 1, timeScaling).SetDelay(timeScaling);
      }
      co_await Seconds(changeImgValue);
    }
  }
}

void DelayShowObject::OnEnabled() {
  if (!focusAnm) focusAnm = object().Get<Animator>();
  if (!focusAnm) return;
  // Keeps the animation from running before the delay is over.
  focusAnm->Stop();
  CallLater(time_delay,
            [this] {
              if (focusAnm && IsActing()) focusAnm->Play();
            },
            {.owner = this, .id = {}, .gameTime = true});
}

void downloadAnim::SetCurrentPercent(float value) {
  // Both fields are positions, not a length: from 100 to 300, a value of 0.5 gives 200. The value
  // is thus a fraction, not a number up to 100.
  object().SetLocalPosition({Lerp(pointStart, lengh, value), object().LocalPosition().y});
}

void ChangeMainBG::Init() {
  // Set even when there is no background, so that an Init called early isn't repeated in the first
  // frame. Calling Init directly again does run it again.
  inited_ = true;
  if (!bg) return;
  // Called by name, so the background can be of any type that has made these methods known.
  CallMethod(*bg, "SetupDefaultSize");
  CallMethod(*bg, "Scale");
}

void ChangeMainBG::OnFirstFrame() {
  if (!inited_) Init();
}

void ChangeMainBG::OnFrame() {
  // Asked anew in each frame, so the object disappears as soon as the answer changes.
  if (lazyBgLoading) lazyBgLoading->SetActive(Asks().isStartLazy());
}
