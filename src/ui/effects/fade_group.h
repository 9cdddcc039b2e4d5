/*
 * Fades a canvas group from its present alpha, first stopping its running tweens so that two fades
 * don't compete.
 */
#pragma once

#include "engine/time/tween.h"
#include "engine/ui/canvas.h"

// From however opaque it is.
inline engine::Tween FadeGroup(engine::CanvasGroup& group, float to, float seconds) {
  engine::KillTweens(group);
  return engine::TweenNumber(group, group.alpha, to, seconds, [&group](float alpha) { group.alpha = alpha; });
}
