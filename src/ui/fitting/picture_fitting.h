#pragma once

#include "engine/draw/sprite_renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "game.h"

// Fits the picture beside it into its rectangle without distorting it.
class VImage : public Component, public GraphicEffect {
 public:
  // As large as the rectangle; covering it, cut at two sides; or wholly inside.
  enum class FillType : int32_t { Strecth = 0, Fill = 1, Fit = 2 };
  FillType fillType = FillType::Strecth;
  // Where the part that shows lies in the picture, or the picture in its room: 0 is left and bottom.
  float alignX = 0.5f, alignY = 0.5f;

  void Rewrite(Geometry& geometry) override;
  void OnEnabled() override { Redraw(); }
  void OnDisabled() override { Redraw(); }
  void Redraw();  // after a change to the above
};

// Gives a picture the width that it has at the height of another rectangle, and hides it while that has no
// size.
class FitWidthAspect : public Component {
 public:
  Ref<UiRect> target, me;
  Ref<CanvasGroup> meGroup;
  Vec2 nativeSizeTarget;  // the picture's own

  void OnChange();
  void OnEnabled() override { OnChange(); }
};

// Makes a rectangle the greatest square in the middle of another one.
class FitPosPreserveAspect : public Component {
 public:
  Ref<UiRect> myRect, targetRect;
  void Fit();
  void DelayToFit();
};

namespace Orvane {

enum class SpriteAspectType : int32_t {
  WidthControlHeight = 0,
  HeightControlWidth = 1,
  FitParent = 2,
  EnvelopParent = 3
};

// Scales a sprite to its own shape, whatever the scales above it are; or into its parent's sprite, or over
// it.
class SpriteAspect : public Component {
 public:
  SpriteAspectType _aspectType = SpriteAspectType::WidthControlHeight;
  Vec2 _offset;  // taken from the scale that fits the parent

  void UpdateTransform();
  void OnEnabled() override;
};

}  // namespace Orvane

// Cuts a hole: it shows only where the mask above it has no picture.
class CutoffMaskImage : public Image {
 public:
  void Draw(Painter& painter, const Affine& place, float alpha) override;
};
