#pragma once

#include <cstdint>
#include <vector>

#include "engine/data/math.h"

namespace engine {

class SceneObject;

// A colour in four bytes, not premultiplied. Channels are clamped and halves rounded to even.
struct Colour32 {
  uint8_t r = 255, g = 255, b = 255, a = 255;
  Colour32() = default;
  Colour32(uint8_t r, uint8_t g, uint8_t b, uint8_t a) : r(r), g(g), b(b), a(a) {}
  Colour32(Colour c);
  operator Colour() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
  friend bool operator==(Colour32, Colour32) = default;
};

// Turns, scales and moves points: from a picture's own units to the world, for example.
struct Affine {
  Vec2 x{1, 0}, y{0, 1}, origin;

  Vec2 Apply(Vec2 p) const { return {x.x * p.x + y.x * p.y + origin.x, x.y * p.x + y.y * p.y + origin.y}; }
  // Applies `inner` first.
  friend Affine operator*(const Affine& outer, const Affine& inner) {
    const Vec2 x = outer.Apply(inner.x) - outer.origin, y = outer.Apply(inner.y) - outer.origin;
    return {x, y, outer.Apply(inner.origin)};
  }
  // The upright rectangle around a placed one.
  Rect Around(const Rect& rect) const;
  friend bool operator==(const Affine&, const Affine&) = default;
};

// Where an object's own units lie in the world. Exact far from the origin too.
Affine WorldAffine(const SceneObject& object);

// Triangles of one picture or text before they are placed. Effects may rewrite them.
struct Geometry {
  struct Vertex {
    Vec2 position;
    Vec2 uv;     // in the texture, from its top left
    Vec2 place;  // in the whole picture, from 0 at the lower left to 1
    Colour32 colour;
  };
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;  // three for each triangle

  void Clear() {
    vertices.clear();
    indices.clear();
  }
  bool IsEmpty() const { return indices.empty(); }
  // `uv` and `place` as rectangles; the uv's y runs down the texture, from its top edge to `uv.y +
  // uv.height`.
  void AddQuad(const Rect& position, const Rect& uv, Colour32 colour, const Rect& place = {0, 0, 1, 1});
  // Room for so many quads, to be filled corner by corner: lower left, upper left, upper right, lower right.
  Vertex* AddQuads(size_t count);
  Rect Bounds() const;
  // Replaces the colour of all, or multiplies it.
  void SetColour(Colour32 colour);
};

// Keeps what lies where the picture's place is below `end` along an axis, or above it.
void CutAlong(Geometry& geometry, bool vertical, float end, bool keepBelow = true);
// Keeps a sector around a point of the picture's place: from an angle (0 is up) so many degrees clockwise.
void CutSector(Geometry& geometry, Vec2 centre, float fromDegrees, float degrees);

}  // namespace engine
