#pragma once

#include "engine/draw/font.h"
#include "engine/draw/material.h"
#include "engine/draw/painter.h"
#include "engine/draw/sprite.h"
#include "engine/ui/ui_rect.h"

namespace engine {

// Rewrites the triangles of the picture or text on its object, each time they are made anew.
class GraphicEffect {
 public:
  virtual ~GraphicEffect() = default;
  virtual void Rewrite(Geometry& geometry) = 0;
};

// Something to be seen on an interface object, over its rectangle. Touches go through unless it takes them.
class Graphic : public Component {
 public:
  Graphic() { interfaceRole = InterfaceRole::Graphic; }
  Colour colour;
  Ref<Material> material;
  bool takesTouches = false;
  Material& OwnMaterial();

  // `place` is that of the object, `alpha` what the groups above leave of it.
  virtual void Draw(Painter& painter, const Affine& place, float alpha) = 0;
  virtual Vec2 PreferredSize() = 0;  // in layout units
  // Has the triangles made anew, and effects run, when it is next drawn.
  void Refresh() { stale_ = true; }

 protected:
  bool HasEffects() const;
  void ApplyEffects(Geometry& geometry) const;
  bool stale_ = true;

 private:
  Ref<Material> own_;
};

// A picture. Without one it is a plain rectangle of its colour.
class Image : public Graphic {
 public:
  Ref<Sprite> sprite;
  SpriteStyle style;
  // Both keep the sprite's proportions: it is shown whole, or fills the rectangle and loses what is beyond.
  bool keepsShape = false, fillsShape = false;

  void SetNativeSize();
  void Draw(Painter& painter, const Affine& place, float alpha) override;
  Vec2 PreferredSize() override;
  const Geometry& Shape();  // its triangles around the pivot

 private:
  Geometry geometry_;
  Ref<Sprite> drawnSprite_;
  SpriteStyle drawnStyle_;
  Rect drawnRect_;
};

// A text. Its measures are true as soon as it is set.
class Label : public Graphic {
 public:
  TextStyle style;

  const std::string& Text() const { return text_; }
  void SetText(std::string_view text) { text_ = text; }
  // The text as it was typed: no mark in it acts.
  void SetPlainText(std::string_view text);

  // How it is set in its rectangle.
  const TextLayout& Layout();
  void Draw(Painter& painter, const Affine& place, float alpha) override;
  Vec2 PreferredSize() override;  // as wide as its rectangle when it wraps

 private:
  std::string text_;
  TextLayout layout_, measure_;
  Geometry changed_;  // what effects made of the letters
  uint32_t changedVersion_ = UINT32_MAX;
};

}  // namespace engine
