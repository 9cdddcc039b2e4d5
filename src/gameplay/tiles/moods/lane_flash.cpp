/*
 * Fades a light in and out by its alpha, with a single tween at a time for each light.
 */
#include "gameplay/tiles/moods/lane_flash.h"

#include "engine/time/tween.h"
#include "ui/fitting/orv_helpers.h"

using namespace engine;

namespace {

constexpr float kHeight = 30;  // beyond the screen's edges
constexpr float kTime = 0.15f;

Tween Fade(SpriteRenderer& light, float alpha) {
  const Ref<SpriteRenderer> shown = light;
  // An older fade would otherwise go on writing its own alpha against the new one.
  KillTweens(light);
  // Starts from the present alpha, so a fade broken off halfway turns round without a jump.
  return TweenNumber(light, light.colour.a, alpha, kTime, [shown](float now) { shown->SetAlpha(now); });
}

}  // namespace

void LaneFlash::Prepare(SpriteRenderer& light, float laneWidth) {
  KillTweens(light);
  OrvHelpers::SetSize(&light, {laneWidth, kHeight});
  light.SetAlpha(0);
}

void LaneFlash::Show(SpriteRenderer& light) {
  Fade(light, 1);
}

void LaneFlash::Hide(SpriteRenderer& light) {
  Fade(light, 0);
}

void LaneFlash::Flash(SpriteRenderer& light) {
  const Ref<SpriteRenderer> shown = light;
  Fade(light, 1).OnComplete([shown] {
    if (shown) Hide(*shown);
  });
}
