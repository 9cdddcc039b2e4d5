/*
 * Four helpers for scrolling content. The arrow and the self-scroll ask the scroll view for its
 * state anew in each frame, while the hint waits for the view's moved event and passes on changes
 * of state alone. The sweeping picture splits its work: a routine shifts offsetPercent over time,
 * and Draw builds the visible part from whatever that value is at the moment.
 */
#include "ui/lists/scroll_decorations.h"

#include "engine/data/describe.h"

DESCRIBE(ScrollViewArrow) {
  field("arrow", &ScrollViewArrow::arrow).Required();
  field("scrollView", &ScrollViewArrow::scrollView).Required();
}
DESCRIBE(ScrollViewHint) {
  field("scroll", &ScrollViewHint::scroll).Required();
  field("anmtor", &ScrollViewHint::anmtor).Required();
}
DESCRIBE(AutoScroll) {
  field("scrollView", &AutoScroll::scrollView).Required();
  field("scrollSpeed", &AutoScroll::scrollSpeed);
}
DESCRIBE(ScrollImage) {
  base<Image>();
  field("speed", &ScrollImage::speed);
  field("min", &ScrollImage::min);
  field("max", &ScrollImage::max);
  field("offsetPercent", &ScrollImage::offsetPercent);
  field("delayTime", &ScrollImage::delayTime);
}

namespace {
constexpr float kMoreBelow = 0.01f;  // shares of a list's way that is left
constexpr float kLeftTop = 0.1f;
constexpr float kBounce = 5, kBounceTime = 0.5f;
}  // namespace

void ScrollViewArrow::OnEnabled() {
  if (!arrow || !scrollView) return;
  // Taken before the bounce starts, since OnDisabled puts the arrow back here. Otherwise each
  // enabling would begin from wherever the last bounce stopped.
  originPosition_ = RectOf(*arrow).position;
  arrow->SetActive(false);
  KillTweens(*arrow);
  TweenLocalY(*arrow, arrow->LocalPosition().y - kBounce, kBounceTime).SetLoops(-1, Loop::BackAndForth);
  scrollView->SetPosition({scrollView->Position().x, 1});
}

void ScrollViewArrow::OnDisabled() {
  if (!arrow) return;
  KillTweens(*arrow);
  RectOf(*arrow).position = originPosition_;
}

void ScrollViewArrow::OnLateFrame() {
  // A list that fits its window has no range, so the arrow stays hidden whatever the position
  // says.
  if (arrow && scrollView)
    arrow->SetActive(scrollView->Range().y > 0 && scrollView->Position().y > kMoreBelow);
}

void ScrollViewHint::OnEnabled() {
  if (scroll) scroll->moved.Add(this, &ScrollViewHint::OnValueChange);
}

void ScrollViewHint::OnDisabled() {
  if (scroll) scroll->moved.Remove(this, &ScrollViewHint::OnValueChange);
}

void ScrollViewHint::OnValueChange(Vec2 position) {
  const char* state = position.y <= kLeftTop ? "hide" : "show";
  // The event comes again and again during a scroll, but the trigger must fire once per change.
  // Positions 0.5, 0.4, 0.08 give "show", nothing, "hide".
  if (currState_ == state) return;
  currState_ = state;
  if (anmtor) anmtor->SetTrigger(state);
}

void AutoScroll::OnFrame() {
  if (!scrollView || scrollView->IsDragged()) return;
  const Vec2 offset = scrollView->Offset();
  const float step = scrollSpeed * RectOf(scrollView->object()).Height() * Time().DeltaTime();
  // The inner max keeps a list that is already beyond its end where it is: at offset 510 with a
  // range of 500 the result is 510, not a jump back to 500.
  scrollView->SetOffset({offset.x, std::min(offset.y + step, std::max(offset.y, scrollView->Range().y))});
}

const Geometry& ScrollImage::Band() {
  band_.Clear();
  const Rect rect = RectOf(object()).Local();
  if (!sprite || sprite->rect.height <= 0 || rect.height <= 0) return band_;
  // As high as the rectangle, with the sprite's proportions kept: a sprite 100 wide and 200 high
  // in a rectangle 50 high becomes 25 wide.
  const float width = rect.height / sprite->rect.height * sprite->rect.width;
  const float offset = offsetPercent * rect.width;
  if (width <= 0 || offset < -width || offset > rect.width) return band_;
  const float left = std::max(offset, 0.0f), right = std::min(rect.width, offset + width);
  const Rect uv = sprite->Uv();
  // The cut edges as shares of the picture, so that the texture is cut alike. With a width of 50
  // at offset -20 in a rectangle of 200, left is 0 and right 30, which gives 0.4 to 1.
  const float from = (left - offset) / width, to = (right - offset) / width;
  band_.AddQuad({rect.x + left, rect.y, right - left, rect.height},
                {uv.x + uv.width * from, uv.y, uv.width * (to - from), uv.height}, {},
                {from, 0, to - from, 1});
  return band_;
}

void ScrollImage::Draw(Painter& painter, const Affine& place, float alpha) {
  const Geometry& band = Band();
  // Must come before the sprite is used below: without a sprite the band is empty.
  if (band.IsEmpty()) return;
  painter.Draw(band, place, sprite->texture.Get(), material.Get(), colour.WithAlpha(colour.a * alpha));
}

Routine ScrollImage::Sweep() {
  for (;; co_await NextFrame()) {
    offsetPercent += speed * Time().DeltaTime();
    if (offsetPercent >= min && offsetPercent <= max) continue;
    // Works both ways: a positive speed leaves past max and starts again at min, a negative one
    // the reverse.
    offsetPercent = offsetPercent > max ? min : max;
    co_await Seconds(delayTime);
  }
}
