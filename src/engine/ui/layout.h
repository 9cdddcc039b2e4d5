#pragma once

#include <memory_resource>

#include "engine/ui/ui_rect.h"

namespace engine {

struct Padding {
  float left = 0, right = 0, top = 0, bottom = 0;
};

// What a child asks of the group that places it; below 0 says nothing.
class LayoutElement : public Component {
 public:
  float minWidth = -1, minHeight = -1;
  float preferredWidth = -1, preferredHeight = -1;
  float flexibleWidth = -1, flexibleHeight = -1;  // its share of the room that is left
  bool ignored = false;                           // stays where it is
  virtual float MinWidth() const { return minWidth; }
};

// Whatever takes part in the frame's layout step, so that nothing is drawn before it has its place.
class LayoutPart : public Component {
 public:
  LayoutPart();
  ~LayoutPart() override;
  // From above to below, and twice: widths come from above, heights from the texts that wrap in them.
  virtual void Place() = 0;
};

// Places its active children. It works in the frame's layout step, or at once with ForceLayout; inactive
// children take no room.
class LayoutGroup : public LayoutPart {
 public:
  Padding padding;
  Vec2 alignment{0, 1};  // of the children in the room they don't fill: 0 left and bottom, 1 right and top

  virtual Vec2 PreferredSize() const = 0;

 protected:
  // Layouts work in every frame: what they note meanwhile stands in a room of their own, not on the heap.
  struct Notes {
    std::byte bytes[1024];
    std::pmr::monotonic_buffer_resource room{bytes, sizeof bytes};
  };
  std::pmr::vector<UiRect*> Children(Notes& notes) const;
};

// One after the other, downwards or to the right.
class LineLayout : public LayoutGroup {
 public:
  bool vertical = true;
  float spacing = 0;
  bool controlsWidth = false, controlsHeight = false;  // gives the children their preferred size
  bool expandsWidth = false, expandsHeight = false;    // and all the room there is

  void Place() override;
  Vec2 PreferredSize() const override;
};

// In cells of one size, row by row from the upper left.
class GridLayout : public LayoutGroup {
 public:
  Vec2 cell{100, 100}, spacing;
  int columns = 0;  // 0: as many as fit

  void Place() override;
  Vec2 PreferredSize() const override;

 private:
  int Columns(int count) const;
};

// Makes its rectangle as large as its text, picture or children want it.
class ContentFitter : public LayoutPart {
 public:
  bool width = false, height = false;
  float maxHeight = 0;  // 0: none
  void Place() override;
};

// What a rectangle's text, picture, group or layout element wants.
Vec2 PreferredSizeOf(const SceneObject& object);

// Lays out a tree now instead of in the frame's layout step.
void ForceLayout(SceneObject& object);

}  // namespace engine
