/*
 * Draws a mesh of one's own with its texture, material and mask rule, and measures the mesh's
 * bounds only on the first question after an edit.
 */
#include "engine/draw/mesh_renderer.h"

#include "engine/data/describe.h"
#include "engine/draw/painter.h"

namespace engine {

Rect MeshRenderer::BoundsAt(const Affine& world) const {
  if (!isMeasured_) {
    bounds_ = mesh_.Bounds();
    isMeasured_ = true;
  }
  return world.Around(bounds_);
}

void MeshRenderer::Draw(Painter& painter, const Affine& world) {
  painter.SetMaskRule(maskRule);
  painter.Draw(mesh_, world, texture.Get(), material.Get(), colour);
  // The rule stays in the painter, so without this it would act on whatever is drawn next.
  painter.SetMaskRule(MaskRule::None);
}

}  // namespace engine

DESCRIBE(engine::MeshRenderer) {
  using engine::MeshRenderer;
  base<engine::Renderer>();
  field("texture", &MeshRenderer::texture);
  field("colour", &MeshRenderer::colour).Alias("color");
  field("maskRule", &MeshRenderer::maskRule);
}
