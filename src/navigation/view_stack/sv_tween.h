#pragma once

#include <functional>

#include "engine/data/math.h"
#include "engine/time/routine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui_rect.h"
#include "game.h"

namespace quillet::sv2 {

enum class TweenType : int32_t { EaseIn = 0, EaseOut = 1, BackEaseInOut = 2, Linear = 3 };

// Moves, scales and fades views in game time. Each is awaited.
struct SVTween {
  // Calls `action` in each frame with the eased share of the way: first with 0, last with 1.
  static Routine Run(float duration, std::function<void(float)> action, float delay = 0,
                     TweenType easeType = TweenType::Linear);
  // The lower left anchor; the upper right one keeps its distance `delta`.
  static Routine Anchor(Ref<UiRect> rect, float duration, Vec2 delta, Vec2 from, Vec2 to, TweenType easeType);
  static Routine Scale(Ref<SceneObject> object, float duration, Vec2 from, Vec2 to, TweenType easeType);
  static Routine Position(Ref<SceneObject> object, float duration, Vec3 from, Vec3 to);
  static Routine CanvasAlpha(Ref<CanvasGroup> group, float duration, float from, float to);

  static float Ease(TweenType easeType, float p);
  static float easeInQuad(float value, float start, float end) {
    return (end - start) * value * value + start;
  }
  static float easeOutQuad(float value, float start, float end) {
    return start - (end - start) * value * (value - 2);
  }
  static float BackEaseInOut(float t);
};

}  // namespace quillet::sv2
