/*
 * Turns a row of points into a flat band of triangles. Each point gives a section, a left and a
 * right vertex, and two triangles join each section to the next. Build cuts the line at limitY,
 * can add closing rows for the end of the picture, and works out limitedPoints, a shortened copy
 * of the line. Build2 cuts in the same way but does neither of the other two. The cutting expects
 * points that go upwards.
 */
#include "gameplay/tiles/slide/line_mesh.h"

#include "engine/data/describe.h"

DESCRIBE(LineMesh) {
  field("pointColors", &LineMesh::pointColors);
  field("repeat", &LineMesh::repeat);
  field("sprite", &LineMesh::sprite);
  field("uvOffsetY", &LineMesh::uvOffsetY);
  field("offsetY", &LineMesh::offsetY);
  field("limitTopY", &LineMesh::limitTopY);
  field("limitBottomY", &LineMesh::limitBottomY);
}

namespace {

constexpr float kSamePlace = 0.00001f;

// Where the way between two points is at a height. One that doesn't rise has only its end.
Vec2 CutAt(Vec2 from, Vec2 to, float height) {
  // From (0, 0) to (2, 4), height 1 gives x = 2 * 1 / 4 = 0.5. A level piece would divide by
  // almost nothing, hence the check.
  const float rise = to.y - from.y;
  if (std::abs(rise) <= kSamePlace) return to;
  return {from.x + (to.x - from.x) * (height - from.y) / rise, height};
}

}  // namespace

void LineMesh::Reserve(size_t pointCount) {
  for (std::vector<Vec2>* list : {&points, &meshPoints, &limitedPoints}) list->reserve(pointCount);
  const size_t sections = pointCount + 2;  // the end cap has two of its own
  mesh.vertices.reserve(2 * sections);
  mesh.indices.reserve(6 * sections);
}

void LineMesh::Clear() {
  // limitedPoints isn't touched here; Build empties it itself.
  mesh.Clear();
  meshPoints.clear();
}

Colour LineMesh::GetColorByIndex(size_t index) const {
  if (pointColors.empty()) return Colour().WithAlpha(alpha);
  const size_t count = pointColors.size();
  // With three colours, index 4 takes colour 1 when they repeat, and otherwise the last, 2.
  return pointColors[repeat ? index % count : std::min(index, count - 1)].WithAlpha(alpha);
}

void LineMesh::SetAlpha(float newAlpha) {
  alpha = newAlpha;
  // Only the alpha bytes of the finished vertices change, so the mesh needn't be built again.
  // Later builds use the stored alpha.
  const uint8_t value = Colour32(Colour().WithAlpha(alpha)).a;
  for (Geometry::Vertex& vertex : mesh.vertices) vertex.colour.a = value;
}

void LineMesh::SetSection(size_t first, Vec2 place, Colour colour, float row) {
  const float half = width * 0.5f * scaleWidth;
  const Rect uv = sprite ? sprite->Uv() : Rect{0, 0, 1, 1};
  // Row 0, the start of the line, lies at uv.y + uv.height, and row 1 at uv.y.
  const float v = uv.y + uv.height * (1 - row);
  // The width runs along x and not across the line, so neighbouring pieces share a level edge and
  // meet without a gap.
  mesh.vertices[first] = {{place.x - half, place.y}, {uv.x, v}, {0, row}, colour};
  mesh.vertices[first + 1] = {{place.x + half, place.y}, {uv.Right(), v}, {1, row}, colour};
}

void LineMesh::AddVertex(Vec2 place, Colour colour, float row) {
  const size_t first = mesh.vertices.size();
  mesh.vertices.resize(first + 2);
  SetSection(first, place, colour, row);
}

void LineMesh::UpdateLast(Vec2 place, Colour colour, float row) {
  if (mesh.vertices.size() >= 2) SetSection(mesh.vertices.size() - 2, place, colour, row);
}

void LineMesh::AddTriangles() {
  // Sections 0-1 and 2-3 give the triangles 0, 2, 3 and 0, 3, 1. A single section gives none.
  for (uint32_t left = 0; left + 3 < mesh.vertices.size(); left += 2) {
    const uint32_t right = left + 1, nextLeft = left + 2, nextRight = left + 3;
    mesh.indices.insert(mesh.indices.end(), {left, nextLeft, nextRight, left, nextRight, right});
  }
}

bool LineMesh::IsCut(size_t point) const {
  // A limit of 0 or less means no limit. The first point is never cut, as no piece leads to it.
  return point > 0 && limitY > 0 && points[point].y > limitY;
}

// The closing rows begin `offsetY` below the end. Where the last piece is shorter than that, they begin on
// the piece before it.
void LineMesh::AddEndCap(size_t point) {
  const Vec2 before = points[point - 1];
  // How much of the closing part doesn't fit on the last piece. With a limit of 10, an offsetY of
  // 2 and a last piece that begins at 9, 1 is missing, so half of the rows are used up by the time
  // that piece begins.
  const float missing = offsetY - (limitY - before.y);
  float begun = 0;
  if (missing > 0) {
    begun = missing / offsetY;
    if (point >= 2) {
      const Vec2 first = points[point - 2];
      const Colour colour = GetColorByIndex(point - 1);
      // Build has already added the section at `before`. It is moved down to where the closing
      // rows begin, 8 in that example, but not below its own piece, and a new section then takes
      // its old place.
      UpdateLast(CutAt(first, before, std::max(limitY - offsetY, first.y)), colour, uvOffsetY);
      AddVertex(before, colour, Lerp(uvOffsetY, 1, begun));
    }
  }
  // If the last piece is long enough, begun is 0 and this section has row uvOffsetY. In the
  // example it lies at 9, halfway from uvOffsetY to 1.
  AddVertex(CutAt(before, points[point], std::max(before.y, limitY - offsetY)), GetColorByIndex(point),
            Lerp(uvOffsetY, 1, begun));
}

void LineMesh::Build() {
  Clear();
  limitedPoints.clear();
  if (points.empty()) return;
  endPosition = points.back();
  const size_t last = points.size() - 1;
  for (size_t i = 0; i <= last; ++i) {
    // The closing rows have to be added before the section of the last point, since triangles join
    // sections in the order in which they are added.
    if (i > 0 && i == last && limitY > 0 && offsetY > 0) AddEndCap(i);
    const bool isCut = IsCut(i);
    const Vec2 place = isCut ? CutAt(points[i - 1], points[i], limitY) : points[i];
    // Five points get the rows 0, 0.25, 0.5, 0.75 and 1. If uvOffsetY is set, the inner points all
    // share that row instead, so the middle of the line doesn't stretch the picture.
    float row = last > 0 ? float(i) / float(last) : 0;
    if (i > 0 && i < last && uvOffsetY != 0) row = uvOffsetY;
    AddVertex(place, GetColorByIndex(i), row);
    // Points that coincide are kept once, so that the pieces CalcLimitedPoints works with have a
    // length.
    if (meshPoints.empty() || (place - meshPoints.back()).Length() >= kSamePlace) meshPoints.push_back(place);
    if (!isCut) continue;
    // The line ends at the cut, and the points above it are dropped.
    endPosition = place;
    break;
  }
  CalcLimitedPoints();
  AddTriangles();
}

void LineMesh::Build2() {
  Clear();
  if (points.empty()) return;
  endPosition = points.back();
  const size_t last = points.size() - 1;
  for (size_t i = 0; i <= last; ++i) {
    const bool isCut = IsCut(i);
    const Vec2 place = isCut ? CutAt(points[i - 1], points[i], limitY) : points[i];
    // Colours repeat here whatever `repeat` says.
    const Colour colour = pointColors.empty() ? Colour() : pointColors[i % pointColors.size()];
    // Rows stop at uvOffsetY: at 0.8, five points get 0, 0.25, 0.5, 0.75 and 0.8.
    AddVertex(place, colour.WithAlpha(alpha), last > 0 ? std::min(uvOffsetY, float(i) / float(last)) : 0);
    meshPoints.push_back(place);
    if (!isCut) continue;
    endPosition = place;
    break;
  }
  AddTriangles();
}

void LineMesh::CalcLimitedPoints() {
  // This reads meshPoints, so it has to run after they are complete. With fewer than two,
  // limitedPoints stays empty.
  const size_t count = meshPoints.size();
  if (count < 2) return;
  for (size_t i = 0; i < count; ++i) {
    const Vec2 place = meshPoints[i];
    if (i + 1 == count && limitTopY > 0) {
      const Vec2 before = meshPoints[i - 1];
      // With a limit of 10 and a limitTopY of 1, the last point is moved to height 9 along its
      // piece. If that piece doesn't rise, the point is left out.
      if (place.y - before.y > kSamePlace) limitedPoints.push_back(CutAt(before, place, limitY - limitTopY));
    } else if (i == 0 && limitBottomY > 0) {
      // The first point moves up by limitBottomY along the first piece.
      limitedPoints.push_back(CutAt(place, meshPoints[1], place.y + limitBottomY));
    } else {
      limitedPoints.push_back(place);
    }
  }
}
