#pragma once

#include "engine/ui/canvas.h"
#include "ui/text/text_orv.h"

// How an element of any canvas is seen on another one: from that one's middle, in its units.
struct Outline {
  Vec2 centre, size, scale;
  float rotation = 0;
  Rect Around() const;
};
Outline OutlineOn(const Canvas& canvas, const UiRect& element);
// For a rectangle that holds on to the middle of the canvas.
void LayOver(UiRect& cover, const Outline& element);

// What a text needs at that width, and no less than the minimum.
float CalculateLineHeight(const Label& label, std::string_view text, float width, float minHeight);

// A card with a word about an element, to which its arrow points.
class Tooltip : public Component {
 public:
  static constexpr float kWidth = 360;

  // The card is as wide as the text wants it, up to `width`.
  void Say(std::string_view words, float fontSize, float width = kWidth);
  // Takes that size, and as much height as the text needs.
  void SetSize(float width, float minHeight);
  // With its middle there, or as near as the screen lets it.
  void StandAt(const Canvas& canvas, Vec2 middle, const Rect& element);

  Ref<TextOrv> text;
  Ref<SceneObject> arrow;
};
