#pragma once

#include "engine/data/math.h"
#include "engine/draw/geometry.h"
#include "engine/draw/texture.h"

namespace engine {

// Distances from a picture's edges in pixels; what lies between is stretched or repeated.
struct Border {
  float left = 0, bottom = 0, right = 0, top = 0;
  friend bool operator==(const Border&, const Border&) = default;
};

// A part of a texture with a size of its own. Found as a resource by its name in any atlas
// (atlas/NAME.json), else as a single picture file, which may describe itself.
class Sprite : public Asset {
 public:
  Ref<Texture> texture;
  Rect rect;               // in pixels, from the texture's top left
  Vec2 pivot{0.5f, 0.5f};  // share of the size, from the lower left
  Border border;
  // Pixels for one unit. Interface pictures are drawn at two pixels for a layout unit and say 200; a
  // canvas shows one unit of a sprite as 100 layout units, so that both come out at their native size.
  float perUnit = 100;

  // The whole texture, or a part.
  static Sprite& Make(Texture& texture, Vec2 pivot = {0.5f, 0.5f}, float perUnit = 100);
  static Sprite& Make(Texture& texture, Rect rect, Vec2 pivot = {0.5f, 0.5f}, float perUnit = 100,
                      Border border = {});

  Vec2 Size() const { return {rect.width / perUnit, rect.height / perUnit}; }
  // Around the pivot.
  Rect Bounds() const { return {-pivot.x * Size().x, -pivot.y * Size().y, Size().x, Size().y}; }
  Rect Uv() const;
};

enum class SpriteMode : uint8_t { Simple, Sliced, Tiled, Filled };
enum class FillMethod : uint8_t { Horizontal, Vertical, Radial90, Radial180, Radial360 };

// How a sprite fills a rectangle.
struct SpriteStyle {
  SpriteMode mode = SpriteMode::Simple;
  FillMethod fillMethod = FillMethod::Horizontal;
  // Where the filling begins: 0 is left or bottom, 1 right or top; for Radial90 the corner and for
  // Radial180 and 360 the side, counted from the bottom (left corner) on: bottom, right, top, left for 360.
  int fillOrigin = 0;
  bool fillClockwise = true;
  float fillAmount = 1;
  bool flipX = false, flipY = false;
  bool fillCentre = true;  // of a sliced or tiled sprite
  friend bool operator==(const SpriteStyle&, const SpriteStyle&) = default;
};

// Adds a sprite's triangles over `rect`. Borders keep their size in units, `unit` of them for one of the
// sprite's, and shrink together where there is no room. No sprite gives a plain white rectangle.
void AddSprite(Geometry& geometry, const Sprite* sprite, const Rect& rect, const SpriteStyle& style,
               Colour32 colour, float unit = 1);

}  // namespace engine
