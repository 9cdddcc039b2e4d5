#pragma once

#include "engine/draw/renderer.h"

namespace engine {

// Triangles of one's own in the world.
class MeshRenderer : public Renderer {
 public:
  Ref<Texture> texture;  // none: white
  Colour colour;
  MaskRule maskRule = MaskRule::None;

  // In the object's own units.
  const Geometry& mesh() const { return mesh_; }
  // For rewriting it; it keeps its memory.
  Geometry& EditMesh() {
    isMeasured_ = false;
    return mesh_;
  }

  Rect BoundsAt(const Affine& world) const override;
  void Draw(Painter& painter, const Affine& world) override;

 private:
  Geometry mesh_;
  mutable Rect bounds_;
  mutable bool isMeasured_ = false;
};

}  // namespace engine
