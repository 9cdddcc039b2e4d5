#pragma once

#include <cstdint>
#include <memory>

#include "engine/draw/geometry.h"
#include "engine/draw/material.h"
#include "engine/draw/renderer.h"

namespace engine {

class Camera;
class TextLayout;

// Takes what renderers draw, in their order, and makes few calls to the graphics card of it: a picture joins
// an earlier one of the same kind wherever nothing drawn between them lies under it.
class Painter {
 public:
  const Camera& camera() const { return *camera_; }
  // Rendered pixels for one unit of such a place.
  float PixelsPerUnit(const Affine& world = {}) const;

  // Triangles, placed in the world. No texture is white, no material plain. The tint multiplies.
  void Draw(const Geometry& geometry, const Affine& world, const Texture* texture = nullptr,
            const Material* material = nullptr, Colour tint = {});
  // A text from its box's lower left.
  void Draw(TextLayout& text, const Affine& world, const Material* material = nullptr, Colour tint = {});

  // From here on only what lies inside the upright rectangle around a placed one, and inside the clips
  // before. Towards its left and right side it may fade, over so many of the place's units.
  void PushClip(const Rect& rect, const Affine& world, float fadeLeft = 0, float fadeRight = 0);
  void PopClip();

  // From here on only where the shape was drawn with at least half of its opacity (or only where not), and
  // within the shapes before. Shapes nest 7 deep. Pop takes the same shape.
  void PushMask(const Geometry& shape, const Affine& world, const Texture* texture, bool outside = false);
  void PopMask(const Geometry& shape, const Affine& world, const Texture* texture);
  // From here on outside the innermost shape instead of inside, or the other way; nothing without one.
  void TurnMask();

  // How sprite masks act on what follows.
  void SetMaskRule(MaskRule rule);

 private:
  friend class Frame;
  friend class SpriteMask;
  struct Data;
  Painter(Data& data, const Camera& camera) : data_(data), camera_(&camera) {}

  void AddSpriteMask(const Geometry& shape, const Affine& world, const Texture* texture);

  Data& data_;
  const Camera* camera_;
};

}  // namespace engine
