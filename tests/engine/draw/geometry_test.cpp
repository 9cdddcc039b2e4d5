/*
 * Builds triangles for filled, bordered and tiled sprites and for lines, and judges them by area
 * and position instead of by pixels. Area serves each test: a gap makes the sum too small and an
 * overlap makes it too large. The tests add the check that area alone can't give, such as a point
 * that must be covered, the places of the edges or the outer bounds.
 */
#include "engine/draw/geometry.h"

#include "engine/app/test_app.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/sprite.h"

using namespace engine;

namespace {

// Takes three indices at a time and adds half the cross product of two sides. The absolute value
// lets triangles of either winding count, so overlapping ones add up and don't cancel.
float Area(const Geometry& geometry) {
  float area = 0;
  for (size_t i = 0; i < geometry.indices.size(); i += 3) {
    const auto at = [&](size_t corner) { return geometry.vertices[geometry.indices[i + corner]].position; };
    const Vec2 a = at(1) - at(0), b = at(2) - at(0);
    area += std::abs(a.x * b.y - a.y * b.x) / 2;
  }
  return area;
}

TEST(Geometry, FillsTheShareThatIsAskedFor) {
  struct Case {
    FillMethod method;
    int origin;
    float amount, area;  // of a square of one unit
    Vec2 filled;         // a point that is filled, on the way that the filling takes
  };
  // The area tells how much is filled and the point tells from where. Horizontal with origin 1
  // fills from the right, so 0.3 covers x from 0.7 and holds {0.9, 0.5}; a quarter of Radial360
  // from origin 2 is the upper right.
  for (const auto& [method, origin, amount, area, filled] :
       {Case{FillMethod::Horizontal, 1, 0.3f, 0.3f, {0.9f, 0.5f}},
        Case{FillMethod::Vertical, 0, 0.3f, 0.3f, {0.5f, 0.1f}},
        Case{FillMethod::Radial90, 0, 0.5f, 0.5f, {0.2f, 0.8f}},
        Case{FillMethod::Radial180, 0, 0.5f, 0.5f, {0.2f, 0.4f}},
        Case{FillMethod::Radial360, 2, 0.25f, 0.25f, {0.8f, 0.8f}},
        Case{FillMethod::Radial360, 2, 0.75f, 0.75f, {0.2f, 0.2f}},
        Case{FillMethod::Radial360, 0, 0, 0, {2, 2}}}) {
    SpriteStyle style{
        .mode = SpriteMode::Filled, .fillMethod = method, .fillOrigin = origin, .fillAmount = amount};
    Geometry geometry;
    AddSprite(geometry, nullptr, {0, 0, 1, 1}, style, {});
    EXPECT_NEAR(Area(geometry), area, 1e-4) << int(method) << " " << amount;
    // With an amount of 0 nothing can hold a point, so that case gives one outside the square and
    // passes here at once.
    bool isFilled = filled.x > 1;
    for (size_t i = 0; i < geometry.indices.size(); i += 3) {
      float sides[3];
      for (size_t corner = 0; corner < 3; ++corner) {
        const Vec2 a = geometry.vertices[geometry.indices[i + corner]].position;
        const Vec2 b = geometry.vertices[geometry.indices[i + (corner + 1) % 3]].position;
        // The sign tells on which side of the edge from a to b the point lies. It is inside when
        // the three signs agree, whichever way the triangle winds; 0 is on the edge and counts.
        sides[corner] = (b.x - a.x) * (filled.y - a.y) - (b.y - a.y) * (filled.x - a.x);
      }
      isFilled |=
          std::min({sides[0], sides[1], sides[2]}) >= 0 || std::max({sides[0], sides[1], sides[2]}) <= 0;
    }
    EXPECT_TRUE(isFilled) << int(method) << " " << amount;
  }
}

TEST(Geometry, BordersKeepTheirSizeUntilThereIsNoRoom) {
  TestApp app;
  Sprite& sprite =
      Sprite::Make(Texture::Make(100, 100, ""), {0, 0, 100, 100}, {0.5f, 0.5f}, 100, {20, 20, 30, 20});
  // Gives the distinct x places of the vertices. Rounding to hundredths makes one place of corners
  // that differ only by float error, and the set sorts them.
  const auto edges = [&](float width, SpriteMode mode) {
    Geometry geometry;
    AddSprite(geometry, &sprite, {0, 0, width, 1}, {.mode = mode}, {});
    std::set<int> places;  // in hundredths
    for (const Geometry::Vertex& v : geometry.vertices) places.insert(int(std::lrint(v.position.x * 100)));
    EXPECT_NEAR(Area(geometry), width, 1e-4);
    return std::vector<int>(places.begin(), places.end());
  };
  // At 100 pixels per unit the left border is 0.2 and the right one 0.3, so a width of 3 is cut at
  // 0.2 and 2.7.
  EXPECT_EQ(edges(3, SpriteMode::Sliced), (std::vector{0, 20, 270, 300}));
  // The borders need 0.5 and have 0.25, so both shrink by half to 0.1 and 0.15, and nothing is
  // left between them.
  EXPECT_EQ(edges(0.25f, SpriteMode::Sliced), (std::vector{0, 10, 25}));
  // The middle of the picture is 50 pixels wide and repeats from 20: to 70, to 120, and then only
  // to 140, where the right border begins.
  EXPECT_EQ(edges(1.7f, SpriteMode::Tiled), (std::vector{0, 20, 70, 120, 140, 170}));
}

TEST(Geometry, ALineKeepsItsWidthThroughCornersAndRepeatedPoints) {
  Geometry geometry;
  // Two equal points give no direction, so the repeats at the start, the corner and the end must
  // not bend or thin the line.
  const Vec2 points[] = {{0, 0}, {0, 0}, {3, 0}, {3, 0}, {3, 4}, {3, 4}};
  AddLine(geometry, points, {.startWidth = 1, .endWidth = 1}, 0);
  // The line is 3 + 4 long and 1 wide. A corner that is filled out to {3.5, -0.5} without overlap
  // gives just 7.
  EXPECT_NEAR(Area(geometry), 7, 1e-4);
  EXPECT_EQ(geometry.Bounds(), (Rect{0, -0.5f, 3.5f, 4.5f}));
}

}  // namespace
