/*
 * Moves a picture along its parent as the list scrolls, and fades it out afterwards. OnScrolled
 * sets the place and restarts the delay; OnFrame counts it down, starts one fade and then idles
 * until the next scroll.
 */
#include "ui/scroll_handle.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"

DESCRIBE(ScrollHandle) {}

namespace {

constexpr float kRailStays = 1, kRailFades = 1;  // seconds
constexpr Colour kRailColour{1, 1, 1, 0.5f};

}  // namespace

void ScrollHandle::OnCreated() {
  object().GetInParents<ScrollView>()->moved.Add(this, &ScrollHandle::OnScrolled);
  Picture().colour.a = 0;
}

void ScrollHandle::OnScrolled(Vec2 position) {
  scrollHandlerFadeDelay = kRailStays;
  stopHandlerAnim = false;
  UiRect& rect = RectOf(object());
  const float way = rect.Parent()->Height() - rect.Height();
  // For a handle of 50 in a rail of 250 the way is 200, and position 0.25 gives -150. The clamp
  // keeps it on the rail when the list is pulled beyond its ends.
  rect.position.y = -way * std::clamp(1 - position.y, 0.0f, 1.0f);
}

void ScrollHandle::OnFrame() {
  if (stopHandlerAnim) return;
  Image& picture = Picture();
  if (scrollHandlerFadeDelay > 0) {
    // A fade from an earlier scroll may still be running and would dim the picture again.
    KillTweens(picture);
    picture.colour = kRailColour;
    scrollHandlerFadeDelay -= Time().DeltaTime();
    return;
  }
  stopHandlerAnim = true;
  TweenNumber(picture, kRailColour.a, 0, kRailFades, [&picture](float alpha) { picture.colour.a = alpha; });
}
