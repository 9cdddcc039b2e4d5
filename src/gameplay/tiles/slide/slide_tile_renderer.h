#pragma once

#include "engine/data/described.h"
#include "engine/draw/renderer.h"
#include "game.h"
#include "gameplay/tiles/slide/line_mesh.h"

// Draws a slide's path, or the part of it that is filled. However often it changes within a frame, the strip
// is made once, before the frame is drawn.
class SlideTileRenderer : public Renderer {
  DESCRIBED;

 public:
  std::function<void()> OnBuildCompleted;

  // The path's points, and the width of a lane and the height up to which it is drawn.
  void InitWithPoints(const std::vector<Vec2>& points, Vec2 size, float scaleWidth);
  void SetHeight(float height) { size_.y = height; }
  // Shows it, or hides it while there is nothing to draw. `filled`: up to the path's end.
  void Build(bool filled);
  void DoBuild();
  void SetAlpha(float alpha) { lineMesh.SetAlpha(alpha); }
  const LineMesh& strip() const { return lineMesh; }
  Vec2 EndPosition() const { return lineMesh.endPosition; }

  void OnCreated() override;
  void OnLateFrame() override { DoBuild(); }
  Rect BoundsAt(const Affine& world) const override { return world.Around(bounds_); }
  void Draw(Painter& painter, const Affine& world) override;

 private:
  LineMesh lineMesh;
  std::vector<Vec2> allPoints;
  Vec2 size_{1, 1};
  bool shouldBuild = false, fullFilled = false;
  Rect bounds_;
};
