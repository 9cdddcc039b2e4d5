/*
 * Does the sums for triangles: it places them in the world, adds quads and cuts away parts of a
 * picture. Both cuts give ClipTriangles a signed distance for each vertex and keep the side where
 * it is positive. They measure on the vertex's place in the whole picture, not on its position, so
 * the size and spot at which it is drawn don't matter. Vertices that arise on a cut are blended by
 * Between.
 */
#include "engine/draw/geometry.h"

#include <numbers>

#include "engine/draw/clip_triangles.h"
#include "engine/object/object.h"

namespace engine {
namespace {

// Clamped before the cast, or 1.2 would become 306 and wrap round to 50. A channel of 0.5 gives
// 127.5 and so 128.
uint8_t ToByte(float channel) {
  return uint8_t(std::lrint(Clamp01(channel) * 255));
}

Colour32 Between(Colour32 a, Colour32 b, float t) {
  return Colour32(Lerp(Colour(a), Colour(b), t));
}

Geometry::Vertex Between(const Geometry::Vertex& a, const Geometry::Vertex& b, float t) {
  return {Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), Lerp(a.place, b.place, t),
          Between(a.colour, b.colour, t)};
}

// `first` counts in the indices: triangles before it stay as they are, which lets CutSector work
// on its second part alone.
template <class Distance>
void Cut(Geometry& geometry, size_t first, Distance distance) {
  detail::ClipTriangles(geometry.vertices, geometry.indices, first, distance,
                        [](const auto& a, const auto& b, float t) { return Between(a, b, t); });
}

}  // namespace

Colour32::Colour32(Colour c) : r(ToByte(c.r)), g(ToByte(c.g)), b(ToByte(c.b)), a(ToByte(c.a)) {}

// Starts from the placed corner and adds the two placed edges; their negative parts push the left
// and bottom outwards. A 2 by 1 rectangle at 0, turned by 90 degrees, has the edges (0, 2) and
// (-1, 0), which gives left -1, bottom 0, width 1 and height 2.
Rect Affine::Around(const Rect& rect) const {
  const Vec2 corner = Apply({rect.x, rect.y});
  const Vec2 along = x * rect.width, up = y * rect.height;
  const float left = corner.x + std::min(along.x, 0.0f) + std::min(up.x, 0.0f);
  const float bottom = corner.y + std::min(along.y, 0.0f) + std::min(up.y, 0.0f);
  return {left, bottom, std::abs(along.x) + std::abs(up.x), std::abs(along.y) + std::abs(up.y)};
}

// Goes from the object up to the root and applies each parent to what has been gathered so far.
// Within one object, scale comes first, then rotation, then position.
Affine WorldAffine(const SceneObject& object) {
  Affine result;
  for (const SceneObject* o = &object; o; o = o->parent()) {
    const Vec2 scale = o->LocalScale();
    Affine own{{scale.x, 0}, {0, scale.y}, o->LocalPosition().XY()};
    // Without rotation the axes stay exact, with no rounding from sine and cosine.
    if (o->LocalRotation() != 0) {
      const float angle = o->LocalRotation() * (std::numbers::pi_v<float> / 180);
      const float c = std::cos(angle), s = std::sin(angle);
      own.x = {scale.x * c, scale.x * s};
      own.y = {-scale.y * s, scale.y * c};
    }
    // Directions and places are worked out apart: differences of far places would lose their last digits.
    const auto turn = [&own](Vec2 v) { return own.x * v.x + own.y * v.y; };
    result = {turn(result.x), turn(result.y), own.Apply(result.origin)};
  }
  return result;
}

void Geometry::AddQuad(const Rect& position, const Rect& uv, Colour32 colour, const Rect& place) {
  Vertex* const corner = AddQuads(1);
  const float right = position.Right(), top = position.Top();
  corner[0] = {{position.x, position.y}, {uv.x, uv.Top()}, {place.x, place.y}, colour};
  corner[1] = {{position.x, top}, {uv.x, uv.y}, {place.x, place.Top()}, colour};
  corner[2] = {{right, top}, {uv.Right(), uv.y}, {place.Right(), place.Top()}, colour};
  corner[3] = {{right, position.y}, {uv.Right(), uv.Top()}, {place.Right(), place.y}, colour};
}

// An emptied vector would grow by no more than is asked for, and so again with each new particle.
template <class T>
static void Extend(std::vector<T>& list, size_t count) {
  // At least doubles the room: one more than a full 100 reserves 200.
  const size_t size = list.size() + count;
  if (size > list.capacity()) list.reserve(std::max(size, 2 * list.capacity()));
  list.resize(size);
}

// The pointer holds until vertices are added again, so the corners must be filled before that. The
// second quad in an empty geometry gets the indices 4, 5, 6 and 4, 6, 7.
Geometry::Vertex* Geometry::AddQuads(size_t count) {
  const size_t first = vertices.size(), firstIndex = indices.size();
  Extend(vertices, count * 4);
  Extend(indices, count * 6);
  uint32_t* index = indices.data() + firstIndex;
  for (size_t i = 0; i < count; ++i) {
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) *index++ = uint32_t(first + i * 4) + corner;
  }
  return vertices.data() + first;
}

// Counts all vertices, whether a triangle uses them or not.
Rect Geometry::Bounds() const {
  if (vertices.empty()) return {};
  Vec2 low = vertices[0].position, high = low;
  for (const Vertex& v : vertices) {
    low = {std::min(low.x, v.position.x), std::min(low.y, v.position.y)};
    high = {std::max(high.x, v.position.x), std::max(high.y, v.position.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Geometry::SetColour(Colour32 colour) {
  for (Vertex& v : vertices) v.colour = colour;
}

// With an end of 0.3, a place of 0.2 gives 0.1 and is kept, and 0.5 gives -0.2 and is cut;
// keepBelow = false turns both signs round.
void CutAlong(Geometry& geometry, bool vertical, float end, bool keepBelow) {
  const float sign = keepBelow ? 1.0f : -1.0f;
  Cut(geometry, 0,
      [=](const Geometry::Vertex& v) { return (end - (vertical ? v.place.y : v.place.x)) * sign; });
}

void CutSector(Geometry& geometry, Vec2 centre, float fromDegrees, float degrees) {
  if (degrees >= 360) return;
  if (degrees <= 0) {
    geometry.Clear();
    return;
  }
  // Clockwise of a ray from the centre, on the right hand side of who looks along it.
  const auto rightOf = [centre](float angle) {
    const float radians = angle * (std::numbers::pi_v<float> / 180);
    const Vec2 ray{std::sin(radians), std::cos(radians)};
    // A cross product: for the ray straight up, (0, 1), a point to the right at (1, 0) gives 1.
    return [centre, ray](const Geometry::Vertex& v) {
      const Vec2 to = v.place - centre;
      return to.x * ray.y - to.y * ray.x;
    };
  };
  const auto leftOf = [&rightOf](float angle) {
    return [right = rightOf(angle)](const Geometry::Vertex& v) { return -right(v); };
  };
  // A sector over half a turn is a half and a smaller sector.
  static std::vector<uint32_t> all;
  // Taken before the first cut, since the second part needs the uncut triangles. These indices
  // rely on the older vertices keeping their places during the cuts.
  all = geometry.indices;
  Cut(geometry, 0, rightOf(fromDegrees));
  // At exactly 180 the first cut is the whole answer. For 90 degrees from 0, the second cut leaves
  // the upper right quarter.
  if (degrees < 180) {
    Cut(geometry, 0, leftOf(fromDegrees + degrees));
  } else if (degrees > 180) {
    // For 270 degrees from 0, the right half is there already; the copy is cut to the left half
    // and then to its lower quarter.
    const size_t second = geometry.indices.size();
    geometry.indices.insert(geometry.indices.end(), all.begin(), all.end());
    Cut(geometry, second, leftOf(fromDegrees));
    Cut(geometry, second, leftOf(fromDegrees + degrees));
  }
}

}  // namespace engine
