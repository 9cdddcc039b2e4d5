#pragma once

#include <string>
#include <string_view>

#include "engine/draw/font.h"
#include "engine/draw/renderer.h"

namespace engine {

// A text in the world, around its object.
class TextRenderer : public Renderer {
 public:
  std::string text;
  TextStyle style{.size = 0.5f, .align = TextAlign::Centre, .anchor = TextAnchor::Middle};  // sizes in units
  Vec2 box;  // 0: as large as the text
  Vec2 pivot{0.5f, 0.5f};

  // The text as it was typed: no mark in it acts.
  void SetPlainText(std::string_view typed);

  Vec2 Size() const;  // of the text as it is now

  Rect BoundsAt(const Affine& world) const override;
  void Draw(Painter& painter, const Affine& world) override;

 private:
  Rect Place() const;  // of its box, in the object's own units
  mutable TextLayout layout_;
};

}  // namespace engine
