#pragma once

#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"

namespace engine {

// A sprite in the world.
class SpriteRenderer : public Renderer {
 public:
  Ref<Sprite> sprite;
  Colour colour;
  SpriteMode mode = SpriteMode::Simple;
  Vec2 size;                          // drawn size in its own units, for the other modes; 0: the sprite's
  bool flipX = false, flipY = false;  // about the pivot
  FillMethod fillMethod = FillMethod::Horizontal;  // with fillAmount, for the mode Filled
  int fillOrigin = 0;
  bool fillClockwise = true;
  float fillAmount = 1;
  MaskRule maskRule = MaskRule::None;

  void SetAlpha(float alpha) { colour.a = alpha; }
  // Around the pivot, in its own units.
  Rect LocalBounds() const;

  Rect BoundsAt(const Affine& world) const override;
  void Draw(Painter& painter, const Affine& world) override;
};

// A shape for all renderers with a mask rule: inside or outside is where the sprite is at least half opaque.
class SpriteMask : public Component {
 public:
  SpriteMask();
  ~SpriteMask() override;

  Ref<Sprite> sprite;

 private:
  friend class Frame;
  static void PaintAll(Painter& painter);
};

}  // namespace engine
