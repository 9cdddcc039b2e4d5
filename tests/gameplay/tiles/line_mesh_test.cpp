/*
 * Checks the strip that is drawn along a slide's path, as plain geometry without a field. Each
 * test sets points, width and limits on a LineMesh, builds it and reads the vertices back as text,
 * one entry for each cross-section. Build cuts the path at a height and may add closing rows,
 * whereas Build2 is expected to leave the texture row unchanged to the end. The colour lookup is
 * tested apart from the mesh.
 */
#include "gameplay/tiles/slide/line_mesh.h"

#include "engine/app/test_app.h"

namespace {

// "x,y row" of the left vertex of each cross-section.
std::string Sections(const LineMesh& strip) {
  std::string text;
  // Vertices come in pairs with the left one first, hence the step of 2. The texture's v is turned
  // round, so that row 0 is at the start of the path.
  for (size_t i = 0; i < strip.mesh.vertices.size(); i += 2) {
    const auto& left = strip.mesh.vertices[i];
    char section[64];
    std::snprintf(section, sizeof section, "%g,%g %g; ", left.position.x, left.position.y, 1 - left.uv.y);
    text += section;
  }
  return text;
}

}  // namespace

TEST(LineMesh, DrawsAPathUpToAHeight) {
  // With limitY 0 nothing is cut. Otherwise the end is where the path reaches that height: on the
  // piece from 0,0 to 4,4 a limit of 2 ends it at 2,2, whose left vertex is at 1.5. With offsetY 1
  // and a limit of 4.5, closing begins at 3.5 with row 0.5; the joint at 4 is halfway, so it has
  // 0.75, and the end has 1.
  const struct {
    std::vector<Vec2> points;
    float limitY, uvOffsetY, offsetY;
    const char* sections;
    Vec2 end;
  } cases[] = {
      {{{0, 0}, {0, 10}}, 0, 0, 0, "-0.5,0 0; -0.5,10 1; ", {0, 10}},
      {{{0, 0}, {0, 10}}, 4, 0, 0, "-0.5,0 0; -0.5,4 1; ", {0, 4}},
      {{{0, 0}, {4, 4}, {4, 8}}, 2, 0.25f, 0, "-0.5,0 0; 1.5,2 0.25; ", {2, 2}},
      {{{0, 0}, {0, 4}, {4, 8}}, 0, 0.25f, 0, "-0.5,0 0; -0.5,4 0.25; 3.5,8 1; ", {4, 8}},
      // The closing rows begin 1 below the end, on the last piece or on the one before.
      {{{0, 0}, {0, 4}, {4, 8}}, 8, 0.5f, 1, "-0.5,0 0; -0.5,4 0.5; 2.5,7 0.5; 3.5,8 1; ", {4, 8}},
      {{{0, 0}, {0, 4}, {4, 8}},
       4.5f,
       0.5f,
       1,
       "-0.5,0 0; -0.5,3.5 0.5; -0.5,4 0.75; -0.5,4 0.75; 0,4.5 1; ",
       {0.5f, 4.5f}},
      // A piece that doesn't rise has only its end.
      {{{0, 0}, {0, 4}, {3, 4}}, 3.9f, 0, 0, "-0.5,0 0; -0.5,3.9 0.5; ", {0, 3.9f}},
  };
  for (const auto& c : cases) {
    LineMesh strip;
    strip.width = 1;
    strip.points = c.points;
    strip.limitY = c.limitY;
    strip.uvOffsetY = c.uvOffsetY;
    strip.offsetY = c.offsetY;
    strip.Build();
    EXPECT_EQ(Sections(strip), c.sections);
    EXPECT_EQ(strip.endPosition, c.end);
    // Two triangles, so six indices, for each gap between neighbouring sections: four sections
    // give 18.
    EXPECT_EQ(strip.mesh.indices.size(), (strip.mesh.vertices.size() / 2 - 1) * 6);
  }
}

TEST(LineMesh, ClosesNoStripThatIsFilledToItsEnd) {
  LineMesh strip;
  strip.width = 2;
  strip.uvOffsetY = 0.25f;
  // The point at 0,4 is there twice. Build2 keeps both, so it has four mesh points, while Build
  // drops the double and has three.
  strip.points = {{0, 0}, {0, 4}, {0, 4}, {0, 8}};
  strip.Build2();
  EXPECT_EQ(Sections(strip), "-1,0 0; -1,4 0.25; -1,4 0.25; -1,8 0.25; ");
  EXPECT_EQ(strip.meshPoints.size(), 4u);
  strip.Build();
  EXPECT_EQ(strip.meshPoints.size(), 3u);
}

TEST(LineMesh, ColoursItsPointsInTurnOrWithTheLast) {
  LineMesh strip;
  strip.pointColors = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  // Index 7 is beyond the three colours, so without repeat the last one is used. With repeat it
  // wraps to 7 % 3 = 1, the green one, and the alpha that was set replaces the colour's own.
  EXPECT_EQ(strip.GetColorByIndex(7), Colour(0, 0, 1));
  strip.repeat = true;
  strip.SetAlpha(0.5f);
  EXPECT_EQ(strip.GetColorByIndex(7), Colour(0, 1, 0, 0.5f));
}
