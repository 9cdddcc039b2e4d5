/*
 * Draws debug lines over the running field: the outline of each tile's hit areas, the tile's
 * number, and a box at each finger. FieldLines::Show stores the choice in developerValues() and
 * switches an object below the GMTool's. The component on that object looks for a field in each
 * frame and hangs a FieldLines renderer below it. Draw then collects the shapes into one Geometry
 * and paints that last.
 */
#include "devtools/panel/field_lines.h"

#include "devtools/panel/gm_tool.h"
#include "engine/data/describe.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/painter.h"
#include "engine/input/touch.h"
#include "gameplay/field/game_play_core.h"
#include "session/developer_values.h"

DESCRIBE(FieldLines) {}

// Brings the lines to each new field: its camera shows only what lies below its screen.
class FieldLinesBringer : public Component {
 public:
  void OnFrame() override {
    const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
    // One renderer is enough for a field. For the next field to get its own, lines_ has to read as
    // empty once the old field's object is gone.
    if (!field || lines_) return;
    lines_ = SceneObject::Make("HitAreas", &field->object()).Add<FieldLines>();
    lines_->sortingOrder = 900;
  }
  // The renderer hangs below the field, not below this object, so switching this object off
  // wouldn't hide it. It is destroyed here, and OnFrame makes another after the next switching on.
  void OnDisabled() override {
    if (lines_) Destroy(lines_->object());
    lines_ = nullptr;
  }

 private:
  Ref<FieldLines> lines_;
};

namespace {

constexpr float kWidth = 0.05f;  // world units
const LineStyle kArea{kWidth, kWidth, {0.24f, 0.88f, 0.82f, 1}, {0.24f, 0.88f, 0.82f, 1}, true};
const LineStyle kFinger{kWidth, kWidth, {1, 0.3f, 0.49f, 1}, {1, 0.3f, 0.49f, 1}, true};

struct LinesOfRun {
  Ref<FieldLinesBringer> bringer;
};

void AddBox(Geometry& geometry, const Rect& box, const LineStyle& style) {
  const Vec2 corners[] = {{box.x, box.y},
                          {box.x, box.y + box.height},
                          {box.x + box.width, box.y + box.height},
                          {box.x + box.width, box.y}};
  AddLine(geometry, corners, style, 0.01f);
}

}  // namespace

bool FieldLines::AreShown() {
  return developerValues().isShowDebugLine;
}

void FieldLines::Show(bool areShown) {
  developerValues().isShowDebugLine = areShown;
  // A reference, so that the object made below is kept for the run. It is made at the first
  // showing; hiding lines that were never shown makes nothing.
  Ref<FieldLinesBringer>& bringer = PerRun<LinesOfRun>().bringer;
  if (!bringer && areShown)
    bringer = SceneObject::Make("FieldLines", &GMTool::Instance()->object()).Add<FieldLinesBringer>();
  if (bringer) bringer->object().SetActive(areShown);
}

// The lines follow tiles and fingers, not this object's own place, so the bounds are all that the
// field's camera sees. Without a field or camera they are an empty Rect.
Rect FieldLines::BoundsAt(const Affine&) const {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  return field && field->cam ? field->cam->WorldRect() : Rect();
}

void FieldLines::Draw(Painter& painter, const Affine&) {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  // Other cameras may paint this too; the lines belong to the field's camera alone.
  if (!field || !field->cam || &painter.camera() != field->cam.Get()) return;
  lines_.Clear();
  // Counts the layouts used in this pass. numbers_ is not cleared like lines_: its layouts are set
  // anew and reused, and one is added only when there are more tiles than before.
  size_t number = 0;
  for (const Ref<TileBase>& tile : field->activeTiles) {
    if (!tile) continue;
    for (const HitArea* area : tile->object().GetAllInChildren<HitArea>()) {
      const Vec2 scale = area->object().Scale(), size = area->size * scale;
      // Offset and size are scaled, then placed from the object's position. With x position 3,
      // offset 0.5, size 1 and scale 2, the middle is 4 and the box runs from 3 to 5.
      const Vec2 middle = area->object().Position().XY() + area->offset * scale;
      if (area->shape == HitArea::Shape::Rectangle) {
        AddBox(lines_, {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}, kArea);
        continue;
      }
      // A copy, because the corners are moved into the world in place and the area must keep its
      // own points.
      std::vector<Vec2> corners = area->points;
      for (Vec2& corner : corners) corner = middle + corner * scale;
      AddLine(lines_, corners, kArea, 0.01f);
    }
    if (number == numbers_.size()) numbers_.emplace_back();
    TextLayout& text = numbers_[number++];
    TextStyle style;
    style.size = 0.9f;
    text.Set(std::to_string(tile->globalIndex), style);
    painter.Draw(text, {{1, 0}, {0, 1}, tile->object().Position().XY()});
  }
  for (const Finger& finger : Fingers()) {
    const Vec2 place = field->cam->ToWorld(finger.position).XY();
    AddBox(lines_, {place.x - 0.3f, place.y - 0.3f, 0.6f, 0.6f}, kFinger);
  }
  painter.Draw(lines_, {});
}
