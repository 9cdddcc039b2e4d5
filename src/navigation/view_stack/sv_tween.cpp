/*
 * Moves views frame by frame in game time. Run is the one loop: it turns the time that has passed
 * into an eased share of the way and hands it to a callback. Anchor, Scale, Position and
 * CanvasAlpha wrap it around a Lerp of one property, the last two without easing.
 */
#include "navigation/view_stack/sv_tween.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"

using quillet::sv2::TweenType;

DESCRIBE_ENUM(TweenType) {
  value("EaseIn", TweenType::EaseIn);
  value("EaseOut", TweenType::EaseOut);
  value("BackEaseInOut", TweenType::BackEaseInOut);
  value("Linear", TweenType::Linear);
}

namespace quillet::sv2 {

Routine SVTween::Run(float duration, std::function<void(float)> action, float delay, TweenType easeType) {
  const double start = Time().GameTime() + delay;
  while (!HasCome(start, Time().GameTime())) co_await NextFrame();
  action(0);
  co_await NextFrame();
  // With a duration of 0 the start has come already, so the loop is skipped and nothing is divided
  // by 0.
  while (!HasCome(start + duration, Time().GameTime())) {
    action(Ease(easeType, float(Time().GameTime() - start) / duration));
    co_await NextFrame();
  }
  // Set outright, because the frame that ends the loop may come after the exact end.
  action(1);
}

Routine SVTween::Anchor(Ref<UiRect> rect, float duration, Vec2 delta, Vec2 from, Vec2 to,
                        TweenType easeType) {
  return Run(
      duration,
      [=](float v) {
        rect->anchorMin = Lerp(from, to, v);
        rect->anchorMax = rect->anchorMin + delta;
      },
      0, easeType);
}

Routine SVTween::Scale(Ref<SceneObject> object, float duration, Vec2 from, Vec2 to, TweenType easeType) {
  return Run(
      duration, [=](float v) { object->SetLocalScale(Lerp(from, to, v)); }, 0, easeType);
}

Routine SVTween::Position(Ref<SceneObject> object, float duration, Vec3 from, Vec3 to) {
  return Run(duration, [=](float v) { object->SetLocalPosition(Lerp(from, to, v)); });
}

Routine SVTween::CanvasAlpha(Ref<CanvasGroup> group, float duration, float from, float to) {
  return Run(duration, [=](float v) { group->alpha = Lerp(from, to, v); });
}

float SVTween::Ease(TweenType easeType, float p) {
  switch (easeType) {
    case TweenType::EaseIn: return easeInQuad(p, 0, 1);
    case TweenType::EaseOut: return easeOutQuad(p, 0, 1);
    case TweenType::BackEaseInOut: return BackEaseInOut(p);
    default: return p;
  }
}

// Overshoots at both ends: 0.25 gives q = 0.5 and about -0.042, 0.75 gives q = -0.5 and about
// 1.042.
float SVTween::BackEaseInOut(float t) {
  constexpr float kBack = 1.6775f;
  float q = 2 * t;
  if (q < 1) return 0.5f * q * q * ((kBack + 1) * q - kBack);
  q -= 2;
  return 0.5f * (q * q * ((kBack + 1) * q + kBack) + 2);
}

}  // namespace quillet::sv2
