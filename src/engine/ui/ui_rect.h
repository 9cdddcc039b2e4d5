#pragma once

#include <array>

#include "engine/data/math.h"
#include "engine/object/object.h"

namespace engine {

// The place of an interface object: a rectangle that holds on to its parent's. All sizes are in layout units;
// every answer is true whenever it is read. An object's own place in the world is its pivot's.
class UiRect : public Component, public Placer {
 public:
  // The part of the parent's rectangle to which it holds on, as shares: a point, a line or an area.
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};
  Vec2 pivot{0.5f, 0.5f};
  Vec2 position;             // of the pivot, from the same share of the anchored part
  Vec2 sizeDelta{100, 100};  // what it is larger than the anchored part

  Vec2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSize({width, Size().y}); }
  void SetHeight(float height) { SetSize({Size().x, height}); }
  // Around its own pivot.
  Rect Local() const;
  // Distances of its corners from those of the anchored part.
  Vec2 OffsetMin() const { return position - sizeDelta * pivot; }
  Vec2 OffsetMax() const { return OffsetMin() + sizeDelta; }
  void SetOffsets(Vec2 min, Vec2 max);
  // In the world, clockwise from the lower left.
  std::array<Vec3, 4> WorldCorners() const;
  bool Contains(Vec3 world) const;

  void SetPivot(Vec2 newPivot);  // and stays where it is
  // Covers the whole parent, less a margin.
  void Stretch(float margin = 0);

  // "top-left", "centre", "bottom", "stretch", "stretch-top" and so on: anchors and pivot at once.
  void SetAnchor(std::string_view preset);
  std::string Anchor() const;
  // "300x72"; either may be left out: "x72".
  void SetSizeText(std::string_view size);
  std::string SizeText() const;

  // The rectangle of its parent, or none.
  UiRect* Parent() const;

  Vec3 LocalPosition() const override;
  void SetLocalPosition(Vec3 position) override;

 private:
  Vec2 ParentSize() const;
  float z_ = 0;
};

// The interface rectangle of an object; throws where it has none.
UiRect& RectOf(const SceneObject& object);

}  // namespace engine
