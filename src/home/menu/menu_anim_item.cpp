/*
 * Moves a menu bar to the height of one of two markers, with a tween in world or local space, or
 * puts it there at once. The flag picks the marker, and an unset marker makes the call do nothing.
 */
#include "home/menu/menu_anim_item.h"

#include "engine/data/describe.h"
#include "engine/time/tween.h"

DESCRIBE(MenuAnimItem) {
  field("animIn", &MenuAnimItem::animIn).Required();
  field("animOut", &MenuAnimItem::animOut).Required();
}
DESCRIBE(AnimMenuControll) {
  field("top", &AnimMenuControll::top).Required();
  field("bot", &AnimMenuControll::bot);
}

namespace {

constexpr float kBarDelay = 0.1f, kBarTime = 0.5f;  // seconds of real time
constexpr float kLocalInTime = 0.25f, kLocalOutTime = 0.6f;

}  // namespace

void MenuAnimItem::SetActive(bool active) {
  const SceneObject* const marker = Marker(active);
  if (!marker) return;
  // A bar that isn't shown takes the whole position of the marker at once; the tween below changes
  // only the height.
  if (!object().IsActiveInHierarchy()) return object().SetPosition(marker->Position());
  KillTweens(object());
  const Vec3 place = object().Position();
  TweenPosition(object(), {place.x, marker->Position().y, place.z}, kBarTime)
      .SetDelay(kBarDelay)
      .SetRealTime();
}

void MenuAnimItem::SetActiveLocal(bool isActive) {
  const SceneObject* const marker = Marker(isActive);
  if (!marker) return;
  // The later order ends where it says, also when an earlier one takes longer.
  KillTweens(object());
  // With the delay, coming in takes 0.35 seconds and going out 0.7.
  TweenLocalY(object(), marker->LocalPosition().y, isActive ? kLocalInTime : kLocalOutTime)
      .SetDelay(kBarDelay)
      .SetRealTime();
}

void MenuAnimItem::Place(bool isActive) {
  const SceneObject* const marker = Marker(isActive);
  if (!marker) return;
  // Otherwise a running tween would move the bar away again.
  KillTweens(object());
  object().SetPosition(marker->Position());
}
