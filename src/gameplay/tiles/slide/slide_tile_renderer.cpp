/*
 * Keeps the whole path and hands LineMesh only the points up to the height where it is cut.
 * InitWithPoints must come before the first Build, which picks the points and marks the strip as
 * due. DoBuild makes it later and then calls OnBuildCompleted, so a listener finds finished
 * vertices.
 */
#include "gameplay/tiles/slide/slide_tile_renderer.h"

#include "engine/data/describe.h"
#include "engine/draw/painter.h"

DESCRIBE(SlideTileRenderer) {
  base<Renderer>();
  field("lineMesh", &SlideTileRenderer::lineMesh);
}

namespace {
constexpr size_t kReservedPoints = 24;  // longer slides take new memory
}

void SlideTileRenderer::OnCreated() {
  allPoints.reserve(kReservedPoints);
  lineMesh.Reserve(kReservedPoints);
}

void SlideTileRenderer::InitWithPoints(const std::vector<Vec2>& points, Vec2 size, float scaleWidth) {
  allPoints.assign(points.begin(), points.end());
  size_ = size;
  lineMesh.width = size.x;
  lineMesh.scaleWidth = scaleWidth;
}

void SlideTileRenderer::Build(bool filled) {
  std::vector<Vec2>& points = lineMesh.points;
  points.clear();
  for (const Vec2 point : allPoints) {
    points.push_back(point);
    if (point.y >= size_.y) break;  // the strip is cut there
  }
  // At height 0 the first point, at y 0, already ends the loop and the object is hidden. LineMesh
  // would take a limitY of 0 as no cut and draw the whole path.
  const bool isVisible = points.size() > 1;
  object().SetActive(isVisible);
  if (!isVisible) return;
  lineMesh.limitY = size_.y;
  shouldBuild = true;
  fullFilled = filled;
}

void SlideTileRenderer::DoBuild() {
  // The mark is cleared first, so a Build called from OnBuildCompleted stays due for the next
  // frame.
  if (!std::exchange(shouldBuild, false)) return;
  fullFilled ? lineMesh.Build2() : lineMesh.Build();
  bounds_ = lineMesh.mesh.Bounds();
  if (OnBuildCompleted) OnBuildCompleted();
}

void SlideTileRenderer::Draw(Painter& painter, const Affine& world) {
  const Texture* const texture = lineMesh.sprite ? lineMesh.sprite->texture.Get() : nullptr;
  painter.Draw(lineMesh.mesh, world, texture, material.Get(), Colour());
}
