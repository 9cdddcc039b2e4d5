/*
 * Draws a text around its object and lists the fields of the text types by name. Size, bounds and
 * drawing all hand the present text, style and box to the layout first, which does nothing when
 * they are unchanged, so the fields may be written directly at any time.
 */
#include "engine/draw/text_renderer.h"

#include "engine/data/describe.h"
#include "engine/draw/painter.h"

namespace engine {

// Markup stays off for later texts too, until the style turns it on again.
void TextRenderer::SetPlainText(std::string_view typed) {
  text = typed;
  style.markup = false;
}

Vec2 TextRenderer::Size() const {
  layout_.Set(text, style, box);
  return layout_.Size();
}

// A side of the box that is 0 takes the text's. A text 4 by 2 with the pivot in the middle gives
// {-2, -1, 4, 2}.
Rect TextRenderer::Place() const {
  const Vec2 size = Size();
  const float width = box.x > 0 ? box.x : size.x, height = box.y > 0 ? box.y : size.y;
  return {-pivot.x * width, -pivot.y * height, width, height};
}

Rect TextRenderer::BoundsAt(const Affine& world) const {
  return world.Around(Place());
}

void TextRenderer::Draw(Painter& painter, const Affine& world) {
  // Has to come before the layout is drawn, as it brings the layout up to date. The layout counts
  // from the lower left corner of its box, hence the shift.
  const Rect place = Place();
  painter.Draw(layout_, world * Affine{{1, 0}, {0, 1}, {place.x, place.y}}, material.Get());
}

}  // namespace engine

DESCRIBE_ENUM(engine::TextAlign) {
  value("Left", engine::TextAlign::Left);
  value("Centre", engine::TextAlign::Centre);
  value("Right", engine::TextAlign::Right);
}
DESCRIBE_ENUM(engine::TextAnchor) {
  value("Top", engine::TextAnchor::Top);
  value("Middle", engine::TextAnchor::Middle);
  value("Bottom", engine::TextAnchor::Bottom);
}
DESCRIBE_ENUM(engine::TextOverflow) {
  value("Show", engine::TextOverflow::Show);
  value("Cut", engine::TextOverflow::Cut);
  value("Ellipsis", engine::TextOverflow::Ellipsis);
}
DESCRIBE(engine::TextStyle) {
  using engine::TextStyle;
  field("font", &TextStyle::font);
  field("size", &TextStyle::size);
  field("bold", &TextStyle::bold);
  field("italic", &TextStyle::italic);
  field("colour", &TextStyle::colour).Alias("color");
  field("align", &TextStyle::align);
  field("anchor", &TextStyle::anchor);
  field("lineSpacing", &TextStyle::lineSpacing);
  field("letterSpacing", &TextStyle::letterSpacing);
  field("wrap", &TextStyle::wrap);
  field("overflow", &TextStyle::overflow);
  field("markup", &TextStyle::markup);
  field("bestFit", &TextStyle::bestFit);
  field("minSize", &TextStyle::minSize);
  field("maxSize", &TextStyle::maxSize);
}
DESCRIBE(engine::TextRenderer) {
  using engine::TextRenderer;
  base<engine::Renderer>();
  field("text", &TextRenderer::text);
  field("style", &TextRenderer::style);
  field("box", &TextRenderer::box);
  field("pivot", &TextRenderer::pivot);
}
