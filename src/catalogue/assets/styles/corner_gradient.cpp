/*
 * Tints a graphic's vertices by where they lie between four corner colours. New corners, and
 * switching on or off, lead to Redraw, which refreshes the graphic on the same object.
 */
#include "catalogue/assets/styles/corner_gradient.h"

#include "engine/data/describe.h"

DESCRIBE(CornerGradient) {
  field("upperLeft", &CornerGradient::upperLeft);
  field("upperRight", &CornerGradient::upperRight);
  field("lowerRight", &CornerGradient::lowerRight);
  field("lowerLeft", &CornerGradient::lowerLeft);
}

void CornerGradient::Set(const std::array<Colour, 4>& corners) {
  std::tie(upperLeft, upperRight, lowerRight, lowerLeft) =
      std::tie(corners[0], corners[1], corners[2], corners[3]);
  Redraw();
}

void CornerGradient::Switch(bool on, const Graphic* over) {
  SetEnabled(on);
  // If `over` is on this same object, switching the object off would hide the picture too.
  if (over && &over->object() != &object()) object().SetActive(on);
}

void CornerGradient::Rewrite(Geometry& geometry) {
  const Rect all = geometry.Bounds();
  // An area without width or height would divide by zero below.
  if (all.width <= 0 || all.height <= 0) return;
  for (Geometry::Vertex& vertex : geometry.vertices) {
    // Both run from 0 to 1, from the left and from the lower edge. With red 1 above and 0 below, a
    // vertex a quarter of the way up gets 0.25, so its own red of 0.8 becomes 0.2.
    const float x = (vertex.position.x - all.x) / all.width, y = (vertex.position.y - all.y) / all.height;
    const Colour here = Lerp(Lerp(lowerLeft, lowerRight, x), Lerp(upperLeft, upperRight, x), y),
                 own = vertex.colour;
    vertex.colour = Colour{own.r * here.r, own.g * here.g, own.b * here.b, own.a * here.a};
  }
}

void CornerGradient::Redraw() {
  if (Graphic* const graphic = object().Get<Graphic>()) graphic->Refresh();
}
