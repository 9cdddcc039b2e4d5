/*
 * Works out where an interface rectangle stands and how large it is from its anchors, pivot,
 * position and sizeDelta. Anchors are shares of the parent's size, so a stretched rectangle asks
 * its parent, which may ask its own in turn; nothing is cached. The setters go the other way and
 * change sizeDelta or position by the difference between what is wanted and what is computed now.
 * Values grow to the right and upwards.
 */
#include "engine/ui/ui_rect.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"

DESCRIBE(engine::UiRect) {
  using engine::UiRect;
  property("anchor", &UiRect::Anchor, &UiRect::SetAnchor).NotStored();
  property("size", &UiRect::SizeText, &UiRect::SetSizeText).NotStored();
  field("anchorMin", &UiRect::anchorMin);
  field("anchorMax", &UiRect::anchorMax);
  field("pivot", &UiRect::pivot);
  field("position", &UiRect::position).Alias("anchoredPosition");
  field("sizeDelta", &UiRect::sizeDelta);
}

namespace engine {
namespace {

struct Preset {
  std::string_view name;
  Vec2 min, max, pivot;
};
// Each pivot lies on the edge or corner its anchors name, so a position of 0 puts the rectangle
// flush against it.
constexpr Preset kPresets[] = {
    {"centre", {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}},
    {"top", {0.5f, 1}, {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}, {0.5f, 0}},
    {"left", {0, 0.5f}, {0, 0.5f}, {0, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}, {1, 0.5f}},
    {"top-left", {0, 1}, {0, 1}, {0, 1}},
    {"top-right", {1, 1}, {1, 1}, {1, 1}},
    {"bottom-left", {0, 0}, {0, 0}, {0, 0}},
    {"bottom-right", {1, 0}, {1, 0}, {1, 0}},
    {"stretch", {0, 0}, {1, 1}, {0.5f, 0.5f}},
    {"stretch-top", {0, 1}, {1, 1}, {0.5f, 1}},
    {"stretch-middle", {0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}},
    {"stretch-bottom", {0, 0}, {1, 0}, {0.5f, 0}},
    {"stretch-left", {0, 0}, {0, 1}, {0, 0.5f}},
    {"stretch-centre", {0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}},
    {"stretch-right", {1, 0}, {1, 1}, {1, 0.5f}},
};

}  // namespace

UiRect* UiRect::Parent() const {
  const SceneObject* parent = object().parent();
  // Interface rectangles are the only placers there are.
  return parent ? static_cast<UiRect*>(parent->placer()) : nullptr;
}

Vec2 UiRect::ParentSize() const {
  const UiRect* parent = Parent();
  return parent ? parent->Size() : Vec2();
}

Vec2 UiRect::Size() const {
  const Vec2 span = anchorMax - anchorMin;
  // Without a stretch the parent isn't asked, which ends the climb. Anchors from 0 to 1 in a
  // parent of 800 with a sizeDelta of -20 give 780.
  return span == Vec2() ? sizeDelta : ParentSize() * span + sizeDelta;
}

void UiRect::SetSize(Vec2 size) {
  // Adding the difference works for stretched axes too: from 780 to 700, a sizeDelta of -20
  // becomes -100.
  sizeDelta += size - Size();
}

Rect UiRect::Local() const {
  const Vec2 size = Size();
  return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
}

// The corners are measured from the two anchors. Stretch(10) gives 10 and -10, so a sizeDelta of
// -20 and, with the pivot in the middle, a position of 0.
void UiRect::SetOffsets(Vec2 min, Vec2 max) {
  sizeDelta = max - min;
  position = min + sizeDelta * pivot;
}

std::array<Vec3, 4> UiRect::WorldCorners() const {
  const Rect r = Local();
  const SceneObject& o = object();
  return {o.ToWorld({r.x, r.y}), o.ToWorld({r.x, r.Top()}), o.ToWorld({r.Right(), r.Top()}),
          o.ToWorld({r.Right(), r.y})};
}

bool UiRect::Contains(Vec3 world) const {
  const std::array<Vec3, 4> corners = WorldCorners();
  // The diagonal and the left edge lie on one line as soon as width or height vanishes in x and y.
  const Vec3 across = corners[2] - corners[0], along = corners[1] - corners[0];
  if (across.x * along.y == across.y * along.x) return false;  // scaled to nothing, it would hold every point
  return Local().Contains(object().ToLocal(world).XY());
}

void UiRect::SetPivot(Vec2 newPivot) {
  const Vec2 moved = (newPivot - pivot) * Size();
  const Vec2 scale = object().LocalScale();
  // The place is read before the pivot changes, because on a stretched axis it depends on the
  // pivot. A width of 200 and a pivot going from 0 to 0.5 move it by 100 at scale 1.
  const Vec3 place = LocalPosition();
  pivot = newPivot;
  SetLocalPosition(place + Vec3(moved * scale));
}

void UiRect::Stretch(float margin) {
  anchorMin = {0, 0};
  anchorMax = {1, 1};
  SetOffsets({margin, margin}, {-margin, -margin});
}

void UiRect::SetAnchor(std::string_view preset) {
  for (const Preset& p : kPresets) {
    if (p.name != preset) continue;
    // On a stretched axis the size so far would reach beyond the parent.
    if (p.min.x != p.max.x && anchorMin.x == anchorMax.x) sizeDelta.x = 0;
    if (p.min.y != p.max.y && anchorMin.y == anchorMax.y) sizeDelta.y = 0;
    anchorMin = p.min;
    anchorMax = p.max;
    pivot = p.pivot;
    return;
  }
  LogError(Path() + ": there is no anchor \"" + std::string(preset) + "\"");
}

// Compares exactly; anchors and pivots that match no preset give an empty text.
std::string UiRect::Anchor() const {
  for (const Preset& p : kPresets) {
    if (p.min == anchorMin && p.max == anchorMax && p.pivot == pivot) return std::string(p.name);
  }
  return "";
}

// A single number sets both axes, and a half that can't be read leaves its axis as it was.
void UiRect::SetSizeText(std::string_view size) {
  const size_t x = size.find('x');
  const auto width = ParseNumber(size.substr(0, x));
  const auto height = x == std::string_view::npos ? width : ParseNumber(size.substr(x + 1));
  if (width) sizeDelta.x = float(*width);
  if (height) sizeDelta.y = float(*height);
  if (!width && !height) LogError(Path() + ": \"" + std::string(size) + "\" is no size; write 300x72");
}

std::string UiRect::SizeText() const {
  return ToText(sizeDelta.x) + "x" + ToText(sizeDelta.y);
}

// The distance from the parent's pivot to this one. In a parent 800 wide with its pivot in the
// middle, an anchor of 1 and a position of -20 give 0.5 * 800 - 20 = 380.
Vec3 UiRect::LocalPosition() const {
  const UiRect* parent = Parent();
  if (!parent) return {position, z_};
  const Vec2 anchor = anchorMin + (anchorMax - anchorMin) * pivot - parent->pivot;
  return anchor == Vec2() ? Vec3(position, z_) : Vec3(anchor * parent->Size() + position, z_);
}

void UiRect::SetLocalPosition(Vec3 local) {
  // Only the position takes up the difference, so anchors and size stay.
  position += (local - LocalPosition()).XY();
  z_ = local.z;
}

UiRect& RectOf(const SceneObject& object) {
  if (UiRect* rect = object.Get<UiRect>()) return *rect;
  throw std::logic_error(object.Path() + " has no interface rectangle");
}

}  // namespace engine
