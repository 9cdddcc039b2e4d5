#pragma once

#include <span>
#include <vector>

#include "engine/data/curve.h"
#include "engine/draw/renderer.h"

namespace engine {

// How a line looks from its first point to its last.
struct LineStyle {
  float startWidth = 0.1f, endWidth = 0.1f;
  Colour startColour, endColour;
  bool closed = false;
  friend bool operator==(const LineStyle&, const LineStyle&) = default;
};

// Adds a line's triangles. Its edges run out over `soft`, half a pixel as a rule.
void AddLine(Geometry& geometry, std::span<const Vec2> points, const LineStyle& style, float soft);

// A line through points.
class LineRenderer : public Renderer {
 public:
  std::vector<Vec2> points;
  LineStyle style;
  bool inWorld = false;  // the points are the world's, else the object's own

  Rect BoundsAt(const Affine& world) const override;
  void Draw(Painter& painter, const Affine& world) override;
};

// The way an object has gone in the last moments, ending at the object.
class TrailRenderer : public Renderer {
 public:
  float seconds = 0.5f;
  float leastStep = 0.05f;  // between two points
  LineStyle style;          // starting at the object

  void Clear() { steps_.clear(); }

  void OnEnabled() override { Clear(); }
  void OnLateFrame() override;
  Rect BoundsAt(const Affine& world) const override;
  void Draw(Painter& painter, const Affine& world) override;

 private:
  struct Step {
    Vec2 place;
    double time;
  };
  std::vector<Step> steps_;  // the newest last
};

}  // namespace engine
