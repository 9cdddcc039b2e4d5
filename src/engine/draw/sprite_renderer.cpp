/*
 * Draws sprites and sprite masks by building their triangles in one shared scratch geometry and
 * handing them to the painter. LocalBounds gives both the rectangle that is filled and the one
 * BoundsAt reports, so what is drawn and what is culled agree. Masks enter themselves in a list
 * when made and leave it when destroyed; PaintAll goes through that list for one camera.
 */
#include "engine/draw/sprite_renderer.h"

#include "engine/data/describe.h"
#include "engine/draw/painter.h"

namespace engine {
namespace {

// Triangles on their way to a painter, which copies them.
Geometry& spriteScratch() {
  // Each call empties the same geometry, so a result must be used up before the next call. Reusing
  // it saves allocations.
  static Geometry geometry;
  geometry.Clear();
  return geometry;
}

std::vector<SpriteMask*>& masks() {
  // Inside the function, so the list exists before the first mask enters it.
  static std::vector<SpriteMask*> masks;
  return masks;
}

}  // namespace

Rect SpriteRenderer::LocalBounds() const {
  const Sprite* shown = sprite.Get();
  if (!shown) return {};
  Rect bounds = shown->Bounds();
  // Only the other modes obey `size`, and only if both sides are positive; else the native size
  // counts.
  if (mode != SpriteMode::Simple && size.x > 0 && size.y > 0)
    bounds = {-shown->pivot.x * size.x, -shown->pivot.y * size.y, size.x, size.y};
  // Mirrors around the object's origin, not the middle: bounds from -1 to 2 become -2 to 1.
  if (flipX) bounds.x = -bounds.Right();
  if (flipY) bounds.y = -bounds.Top();
  return bounds;
}

Rect SpriteRenderer::BoundsAt(const Affine& world) const {
  return world.Around(LocalBounds());
}

void SpriteRenderer::Draw(Painter& painter, const Affine& world) {
  const Sprite* shown = sprite.Get();
  if (!shown || !shown->texture) return;
  SpriteStyle style;
  style.mode = mode;
  style.flipX = flipX;
  style.flipY = flipY;
  style.fillMethod = fillMethod;
  style.fillOrigin = fillOrigin;
  style.fillClockwise = fillClockwise;
  style.fillAmount = fillAmount;
  Geometry& geometry = spriteScratch();
  // The renderer's colour isn't put into the triangles; the painter gets it below.
  AddSprite(geometry, shown, LocalBounds(), style, {});
  painter.SetMaskRule(maskRule);
  painter.Draw(geometry, world, shown->texture.Get(), material.Get(), colour);
  // The rule stays with the painter, so it is reset lest the next renderer be masked as well.
  painter.SetMaskRule(MaskRule::None);
}

SpriteMask::SpriteMask() {
  masks().push_back(this);
}
SpriteMask::~SpriteMask() {
  std::erase(masks(), this);
}

void SpriteMask::PaintAll(Painter& painter) {
  for (const SpriteMask* mask : masks()) {
    const Sprite* shape = mask->sprite.Get();
    // Leaves out masks that aren't acting, have no picture or aren't shown by this camera.
    if (!mask->IsActing() || !shape || !shape->texture || !painter.camera().Shows(mask->object())) continue;
    Geometry& geometry = spriteScratch();
    AddSprite(geometry, shape, shape->Bounds(), {}, {});
    painter.AddSpriteMask(geometry, WorldAffine(mask->object()), shape->texture.Get());
  }
}

}  // namespace engine

DESCRIBE_ENUM(engine::SpriteMode) {
  value("Simple", engine::SpriteMode::Simple);
  value("Sliced", engine::SpriteMode::Sliced);
  value("Tiled", engine::SpriteMode::Tiled);
  value("Filled", engine::SpriteMode::Filled);
}
DESCRIBE_ENUM(engine::FillMethod) {
  value("Horizontal", engine::FillMethod::Horizontal);
  value("Vertical", engine::FillMethod::Vertical);
  value("Radial90", engine::FillMethod::Radial90);
  value("Radial180", engine::FillMethod::Radial180);
  value("Radial360", engine::FillMethod::Radial360);
}
DESCRIBE_ENUM(engine::MaskRule) {
  value("None", engine::MaskRule::None);
  value("Inside", engine::MaskRule::Inside);
  value("Outside", engine::MaskRule::Outside);
}
DESCRIBE(engine::SpriteRenderer) {
  using engine::SpriteRenderer;
  // Takes over the sorting and material entries that Renderer describes.
  base<engine::Renderer>();
  field("sprite", &SpriteRenderer::sprite);
  field("colour", &SpriteRenderer::colour).Alias("color");
  field("mode", &SpriteRenderer::mode).Alias("drawMode");
  field("size", &SpriteRenderer::size);
  field("flipX", &SpriteRenderer::flipX);
  field("flipY", &SpriteRenderer::flipY);
  field("fillMethod", &SpriteRenderer::fillMethod);
  field("fillOrigin", &SpriteRenderer::fillOrigin);
  field("fillClockwise", &SpriteRenderer::fillClockwise);
  field("fillAmount", &SpriteRenderer::fillAmount);
  field("maskRule", &SpriteRenderer::maskRule);
}
DESCRIBE(engine::SpriteMask) {
  field("sprite", &engine::SpriteMask::sprite);
}
