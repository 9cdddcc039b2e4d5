/*
 * Works out where an element of one canvas is seen on another, and lays out a card of text that
 * points to it. OutlineOn gives the element in the units of the target canvas, LayOver puts a
 * rectangle over that outline, and Around makes an upright box of it for StandAt. A card must get
 * its text and size before StandAt, which reads the size to keep the card on the screen and to put
 * the arrow on its edge.
 */
#include "onboarding/pointers/tooltip.h"

#include <numbers>

#include "engine/data/describe.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "ui/cut_out.h"

DESCRIBE(Tooltip) {
  field("text", &Tooltip::text).Required();
  field("arrow", &Tooltip::arrow).Required();
}

namespace {
constexpr Vec2 kWordMargins{40, 28};  // of both sides
}

// ---- Where an element is seen

Outline OutlineOn(const Canvas& canvas, const UiRect& element) {
  // The centre travels through the screen into the world of the target's camera, and from there
  // into the canvas. The scale is corrected for both cameras: where the element's shows 200 pixels
  // per unit and the target's 100, a scale of 1 becomes 2 on a canvas of scale 1.
  const Camera& own = *canvas.ShownBy();
  const Camera& its = *element.object().GetInParents<Canvas>()->ShownBy();
  return {.centre = canvas.object().ToLocal(own.ToWorld(ScreenCentreOf(element))).XY(),
          .size = element.Size(),
          .scale = element.object().Scale() *
                   (its.PixelsPerUnit() / own.PixelsPerUnit() / canvas.object().Scale().x),
          .rotation = element.object().Rotation()};
}

Rect Outline::Around() const {
  // At 90 degrees an element of 100 by 40 gives a box of 40 by 100; at 45 degrees both sides are
  // about 99. Signs are dropped, so a mirrored element has the same box.
  const float turn = rotation * std::numbers::pi_v<float> / 180;
  const float c = std::abs(std::cos(turn)), s = std::abs(std::sin(turn));
  const Vec2 seen{std::abs(size.x * scale.x), std::abs(size.y * scale.y)};
  const Vec2 box{c * seen.x + s * seen.y, s * seen.x + c * seen.y};
  return {centre.x - box.x / 2, centre.y - box.y / 2, box.x, box.y};
}

void LayOver(UiRect& cover, const Outline& element) {
  cover.SetAnchor("centre");
  cover.SetSize(element.size);
  cover.position = element.centre;
  cover.object().SetLocalRotation(element.rotation);
  cover.object().SetLocalScale(element.scale);
}

// ---- The card

float CalculateLineHeight(const Label& label, std::string_view text, float width, float minHeight) {
  // A copy, so that measuring leaves the label's own style alone.
  TextStyle style = label.style;
  style.bestFit = false;
  style.wrap = true;
  TextLayout lines;
  lines.Set(text, style, {width, 0});
  return std::max(lines.Size().y, minHeight);
}

void Tooltip::Say(std::string_view words, float fontSize, float width) {
  text->style.size = fontSize;
  text->SetText(words);
  TextStyle free = text->style;
  free.wrap = false;
  // Measured as one line first. A line of 200.3 is rounded up to 201, gets one unit to spare and
  // the margins, and makes a card of 242; a longer one is held to `width` and wraps.
  TextLayout line;
  line.Set(text->Text(), free);
  SetSize(std::min(std::ceil(line.PreferredSize().x) + 1 + kWordMargins.x, width), 0);
}

void Tooltip::SetSize(float width, float minHeight) {
  // Margins come off before measuring and go back on after: a minimum of 100 asks 72 of the text,
  // and the card is still at least 100 high.
  const float height =
      CalculateLineHeight(*text, text->Text(), width - kWordMargins.x, minHeight - kWordMargins.y);
  RectOf(object()).SetSize({width, height + kWordMargins.y});
}

void Tooltip::StandAt(const Canvas& canvas, Vec2 middle, const Rect& element) {
  constexpr float kFromEdge = 16, kCorner = 32;
  const Rect safe = SafeArea();
  const Vec2 screen = ScreenSize(), half = RectOf(object()).Size() * 0.5f;
  // Canvas units per pixel: a canvas 720 wide on a screen of 1440 pixels gives 0.5.
  const float unit = RectOf(canvas.object()).Width() / screen.x;
  const Vec2 margin = half + Vec2(kFromEdge, kFromEdge);
  const Vec2 low = (Vec2(safe.x, safe.y) - screen * 0.5f) * unit + margin;
  const Vec2 high = (Vec2(safe.Right(), safe.Top()) - screen * 0.5f) * unit - margin;
  // The limits are already drawn in by half the card and 16 more, so holding the middle between
  // them holds the whole card. If the card is too big for the room, the low limit wins.
  middle = {std::max(low.x, std::min(middle.x, high.x)), std::max(low.y, std::min(middle.y, high.y))};
  UiRect& card = RectOf(object());
  // The position is that of the pivot: with a pivot at the top, a card 100 high gets a position 50
  // above its middle.
  card.position = middle + (card.pivot - Vec2(0.5f, 0.5f)) * card.Size();

  // On the side that faces the element.
  const Vec2 way = element.Centre() - middle;
  // The gaps between card and element, negative where they overlap; the wider one picks the
  // arrow's edge. For a card of 360 by 100 and an element of 100 by 100 that lies 20 aside and 150
  // above, they are -210 and 50, so the arrow goes to the top edge, at x 20.
  const float across = std::abs(way.x) - half.x - element.width / 2;
  const float along = std::abs(way.y) - half.y - element.height / 2;
  const Vec2 room = half - Vec2(kCorner, kCorner);
  const auto within = [](float value, float limit) {
    return std::max(-limit, std::min(value, std::max(limit, 0.0f)));
  };
  RectOf(*arrow).position = along >= across ? Vec2{within(way.x, room.x), std::copysign(half.y, way.y)}
                                            : Vec2{std::copysign(half.x, way.x), within(way.y, room.y)};
}
