/*
 * Turns a point of the screen into a hole between four stretched sides. ScreenCentreOf supplies
 * the point that Open takes; going by way of the screen lets the control and the cover belong to
 * canvases shown by different cameras.
 */
#include "ui/cut_out.h"

#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"

DESCRIBE(CutOut) {
  field("left", &CutOut::left).Required();
  field("right", &CutOut::right).Required();
  field("above", &CutOut::above).Required();
  field("below", &CutOut::below).Required();
}

Vec2 ScreenCentreOf(const UiRect& control) {
  // Corners 0 and 2 lie opposite each other, so their mean is the middle.
  const auto corners = control.WorldCorners();
  return control.object().GetInParents<Canvas>()->ShownBy()->ToScreen((corners[0] + corners[2]) * 0.5f).XY();
}

Vec2 CutOut::Open(Vec2 screen, Vec2 size) {
  const Vec3 world = object().GetInParents<Canvas>()->ShownBy()->ToWorld(screen);
  const Vec2 centre = object().ToLocal(world).XY();
  const Rect all = RectOf(object()).Local();
  // Moves the origin to the lower left corner. In a rectangle 100 wide that begins at -50, a hole
  // 20 wide around 10 reaches from 50 to 70.
  const Vec2 from = centre - size * 0.5f - Vec2(all.x, all.y), to = from + size;
  // Each is anchored to the lower left corner.
  const auto place = [](const Ref<SceneObject>& side, Vec2 low, Vec2 high) {
    RectOf(*side).SetOffsets(low, high);
  };
  // Left and right take the full height, below and above only the width of the hole, so no sides
  // overlap and darken a place twice.
  place(left, {0, 0}, {from.x, all.height});
  place(right, {to.x, 0}, {all.width, all.height});
  place(below, {from.x, 0}, {to.x, from.y});
  place(above, {from.x, to.y}, {to.x, all.height});
  return centre;
}
