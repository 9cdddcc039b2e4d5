/*
 * Moves a bar by its left and right edges instead of its place and width, which lets one edge rest
 * while the other runs ahead. PlayAnim works out a stretched state and a final one, and Move leads
 * to each in turn, starting from the target before it. PlaceAt skips both and sets the edges
 * directly.
 */
#include "ui/effects/scale_anim_bar.h"

#include "engine/data/describe.h"
#include "engine/time/tween.h"

DESCRIBE(ScaleAnimBar) {
  field("rectTransform", &ScaleAnimBar::rectTransform);
  field("cacheFitWidth", &ScaleAnimBar::cacheFitWidth);
}

void ScaleAnimBar::OnCreated() {
  if (!rectTransform) rectTransform = RectOf(object());
  // Measured before anything stretches the bar, as this is the width at rest.
  width_ = rectTransform->Width();
}

void ScaleAnimBar::SetEdges(Vec2 leftAndRight) {
  if (!rectTransform) return;
  const float width = leftAndRight.y - leftAndRight.x;
  rectTransform->SetWidth(width);
  rectTransform->SetLocalPosition(
      {leftAndRight.x + width * rectTransform->pivot.x, rectTransform->LocalPosition().y});
}

void ScaleAnimBar::PlayAnim(float x, float /*y*/) {
  if (!rectTransform) return;
  // Tweens that still run would go on writing the edges.
  KillTweens(*this);
  if (cacheFitWidth) width_ = cacheFitWidth->Width();
  const Rect bar = rectTransform->Local();
  const float at = rectTransform->LocalPosition().x, half = width_ / 2;
  // Starts from where the bar is now, even halfway through an earlier animation, so it doesn't
  // jump.
  const Vec2 from{at + bar.x, at + bar.Right()}, to{x - half, x + half};
  // The distance between the two middles. From 0 and 20 to 50 and 70 it is 50, so the bar first
  // stretches to 0 and 50, then shrinks to 50 and 70.
  const float way = std::abs((to.x + to.y) - (from.x + from.y)) / 2;
  // One edge stays until the bar is as long as the way; then both come to the tab.
  const Vec2 long_ = to.x > from.x ? Vec2{from.x, std::max(from.y, from.x + way)}
                                   : Vec2{std::min(from.x, from.y - way), from.y};
  // Move takes its start from this field, so it must hold the present edges before the first call.
  to_ = from;
  last_ = to;
  Move(long_, Ease::InOutQuad).OnComplete([this] { Move(last_, Ease::OutQuart); });
}

void ScaleAnimBar::PlaceAt(float x) {
  KillTweens(*this);
  if (cacheFitWidth) width_ = cacheFitWidth->Width();
  SetEdges({x - width_ / 2, x + width_ / 2});
}

Tween ScaleAnimBar::Move(Vec2 to, Ease ease) {
  // The old target becomes the start, which joins the second move to the end of the first.
  from_ = std::exchange(to_, to);
  return TweenNumber(*this, 0, 1, TIME_EFFECT, [this](float t) { SetEdges(Lerp(from_, to_, t)); })
      .SetEase(ease);
}
