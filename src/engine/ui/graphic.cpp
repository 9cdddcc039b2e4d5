/*
 * Turns a sprite or a text, with the rectangle of its object, into triangles for the painter.
 * Image::Shape() keeps its triangles until rectangle, style or sprite changes; Label::Draw() keeps
 * those that effects rewrote until the version of its layout does; Refresh() forces either.
 * Effects run only at such a rebuild, so one whose own settings change needs Refresh() to be seen.
 * An image's colour goes to the painter with each draw, a label's into its layout.
 */
#include "engine/ui/graphic.h"

#include "engine/data/describe.h"
#include "engine/ui/canvas.h"

DESCRIBE(engine::Graphic) {
  using engine::Graphic;
  field("colour", &Graphic::colour).Alias("color").Alias("m_Color");
  field("material", &Graphic::material);
  field("takesTouches", &Graphic::takesTouches).Alias("raycastTarget");
}

DESCRIBE(engine::Image) {
  using engine::Image;
  using engine::SpriteStyle;
  base<engine::Graphic>();
  field("sprite", &Image::sprite).Alias("m_Sprite");
  field("mode", &Image::style, &SpriteStyle::mode);
  field("fillMethod", &Image::style, &SpriteStyle::fillMethod);
  field("fillOrigin", &Image::style, &SpriteStyle::fillOrigin);
  field("fillClockwise", &Image::style, &SpriteStyle::fillClockwise);
  field("fillAmount", &Image::style, &SpriteStyle::fillAmount).Alias("m_FillAmount");
  field("flipX", &Image::style, &SpriteStyle::flipX);
  field("flipY", &Image::style, &SpriteStyle::flipY);
  field("keepsShape", &Image::keepsShape);
  field("fillsShape", &Image::fillsShape);
  method("SetNativeSize", &Image::SetNativeSize);
}

DESCRIBE(engine::Label) {
  using engine::Label;
  using engine::TextStyle;
  base<engine::Graphic>();
  property("text", &Label::Text, &Label::SetText).Alias("m_Text");
  field("font", &Label::style, &TextStyle::font);
  field("fontSize", &Label::style, &TextStyle::size).Alias("m_FontData.m_FontSize");
  field("bold", &Label::style, &TextStyle::bold);
  field("italic", &Label::style, &TextStyle::italic);
  field("align", &Label::style, &TextStyle::align).Alias("alignment");
  field("vertical", &Label::style, &TextStyle::anchor);
  field("wrap", &Label::style, &TextStyle::wrap);
  field("overflow", &Label::style, &TextStyle::overflow);
  field("lineSpacing", &Label::style, &TextStyle::lineSpacing).Alias("m_FontData.m_LineSpacing");
  field("letterSpacing", &Label::style, &TextStyle::letterSpacing);
  field("markup", &Label::style, &TextStyle::markup).Alias("m_FontData.m_RichText");
  field("bestFit", &Label::style, &TextStyle::bestFit);
  field("minSize", &Label::style, &TextStyle::minSize);
  field("maxSize", &Label::style, &TextStyle::maxSize);
}

namespace engine {

// The copy keeps changes from reaching others that share the material. It is made once; if
// `material` has been set to another since, that one is copied in turn.
Material& Graphic::OwnMaterial() {
  if (!own_ || material != own_) {
    own_ = material ? Material::Copy(*material) : Material::Make(Shader::Plain);
    material = own_;
  }
  return *own_;
}

bool Graphic::HasEffects() const {
  for (const auto& component : object().components()) {
    if (component->IsActing() && dynamic_cast<GraphicEffect*>(component.get())) return true;
  }
  return false;
}

// Runs in the order of the components, each effect on what the one before it left.
void Graphic::ApplyEffects(Geometry& geometry) const {
  for (const auto& component : object().components()) {
    auto* effect = component->IsActing() ? dynamic_cast<GraphicEffect*>(component.get()) : nullptr;
    if (effect) effect->Rewrite(geometry);
  }
}

void Image::SetNativeSize() {
  if (sprite) RectOf(object()).SetSize(PreferredSize());
}

Vec2 Image::PreferredSize() {
  return sprite ? sprite->Size() * kLayoutPerSpriteUnit : Vec2();
}

const Geometry& Image::Shape() {
  Rect rect = RectOf(object()).Local();
  Vec2 seen{1, 1};  // of the sprite
  if ((keepsShape || fillsShape) && sprite && rect.width > 0 && rect.height > 0) {
    const Vec2 size = sprite->Size();
    const float across = rect.width / size.x, up = rect.height / size.y;
    if (fillsShape) {
      // With a rectangle of 200 by 100 and a sprite of 1 by 1, across is 200 and up 100: the full
      // width is seen and half the height. With keepsShape alone the picture would become 100 by
      // 100 in the middle.
      seen = {std::min(across / up, 1.0f), std::min(up / across, 1.0f)};
    } else {
      const Vec2 shown = size * std::min(across, up), middle = rect.Centre();
      rect = {middle.x - shown.x / 2, middle.y - shown.y / 2, shown.x, shown.y};
    }
  }
  if (!stale_ && rect == drawnRect_ && style == drawnStyle_ && drawnSprite_.SameAs(sprite)) return geometry_;
  stale_ = false;
  drawnRect_ = rect;
  drawnStyle_ = style;
  drawnSprite_ = sprite;
  geometry_.Clear();
  AddSprite(geometry_, sprite.Get(), rect, style, {}, kLayoutPerSpriteUnit);
  // Draws the texture coordinates towards the sprite's middle: a share of 0.5 turns 0 and 1 into
  // 0.25 and 0.75. It comes before the effects, so they get the final coordinates.
  if (seen != Vec2(1, 1)) {
    const Vec2 middle = sprite->Uv().Centre();
    for (Geometry::Vertex& vertex : geometry_.vertices)
      vertex.uv = middle + Vec2((vertex.uv.x - middle.x) * seen.x, (vertex.uv.y - middle.y) * seen.y);
  }
  ApplyEffects(geometry_);
  return geometry_;
}

void Image::Draw(Painter& painter, const Affine& place, float alpha) {
  // A picture whose sprite is gone stays empty; one that never had any is a plain rectangle.
  if (!sprite && sprite.Identity()) return;
  painter.Draw(Shape(), place, sprite ? sprite->texture.Get() : nullptr, material.Get(),
               colour.WithAlpha(colour.a * alpha));
}

// Markup stays off afterwards, for a later SetText() too.
void Label::SetPlainText(std::string_view text) {
  text_ = text;
  style.markup = false;
}

const TextLayout& Label::Layout() {
  // The layout carries the colour, so Draw() tints with white and the alpha alone.
  style.colour = colour;
  layout_.Set(text_, style, RectOf(object()).Size());
  return layout_;
}

// Uses a layout of its own, so the one on display isn't disturbed. bestFit is off, so the text is
// measured at its set font size.
Vec2 Label::PreferredSize() {
  TextStyle free = style;
  free.bestFit = false;
  measure_.Set(text_, free, {style.wrap ? RectOf(object()).Width() : 0, 0});
  return style.wrap ? measure_.Size() : measure_.PreferredSize();
}

void Label::Draw(Painter& painter, const Affine& place, float alpha) {
  if (text_.empty()) return;
  Layout();
  const Rect rect = RectOf(object()).Local();
  const Affine corner = place * Affine{{1, 0}, {0, 1}, {rect.x, rect.y}};
  const Colour tint{1, 1, 1, alpha};
  if (!HasEffects()) return painter.Draw(layout_, corner, material.Get(), tint);
  const Geometry& letters = layout_.Glyphs(painter.PixelsPerUnit(place));
  // Effects work on a copy, so the layout's letters stay whole and no effect runs twice on the
  // same triangles.
  if (stale_ || changedVersion_ != layout_.Version()) {
    stale_ = false;
    changedVersion_ = layout_.Version();
    changed_ = letters;
    ApplyEffects(changed_);
  }
  painter.Draw(changed_, corner, &GlyphTexture(), material.Get(), tint);
}

}  // namespace engine
