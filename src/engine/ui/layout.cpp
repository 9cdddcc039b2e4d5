/*
 * Gives interface rectangles their sizes and places from what they hold and the room around them.
 * Each LayoutPart enters itself in a list, from which the frame's Layout step picks those with no
 * enabled part above them and lays out their trees from the top down. Groups and fitters ask
 * PreferredSizeOf, which asks the groups further down, so wishes rise through the tree while
 * places go down it. Each tree is gone through twice, since a child's size can change after its
 * parent has placed it.
 */
#include "engine/ui/layout.h"

#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/ui/graphic.h"

DESCRIBE(engine::Padding) {
  using engine::Padding;
  field("left", &Padding::left);
  field("right", &Padding::right);
  field("top", &Padding::top);
  field("bottom", &Padding::bottom);
}
DESCRIBE(engine::LayoutElement) {
  using engine::LayoutElement;
  field("minWidth", &LayoutElement::minWidth);
  field("minHeight", &LayoutElement::minHeight);
  field("preferredWidth", &LayoutElement::preferredWidth);
  field("preferredHeight", &LayoutElement::preferredHeight);
  field("flexibleWidth", &LayoutElement::flexibleWidth);
  field("flexibleHeight", &LayoutElement::flexibleHeight);
  field("ignored", &LayoutElement::ignored);
}
DESCRIBE(engine::LayoutGroup) {
  using engine::LayoutGroup;
  field("padding", &LayoutGroup::padding);
  field("alignment", &LayoutGroup::alignment);
}
DESCRIBE(engine::LineLayout) {
  using engine::LineLayout;
  base<engine::LayoutGroup>();
  field("vertical", &LineLayout::vertical);
  field("spacing", &LineLayout::spacing);
  field("controlsWidth", &LineLayout::controlsWidth);
  field("controlsHeight", &LineLayout::controlsHeight);
  field("expandsWidth", &LineLayout::expandsWidth);
  field("expandsHeight", &LineLayout::expandsHeight);
}
DESCRIBE(engine::GridLayout) {
  using engine::GridLayout;
  base<engine::LayoutGroup>();
  field("cell", &GridLayout::cell);
  field("spacing", &GridLayout::spacing);
  field("columns", &GridLayout::columns);
}
DESCRIBE(engine::ContentFitter) {
  field("width", &engine::ContentFitter::width);
  field("height", &engine::ContentFitter::height);
  field("maxHeight", &engine::ContentFitter::maxHeight);
}

namespace engine {
namespace {

// One axis of a line layout.
struct Sizes {
  float min, preferred, flexible;
};

// Unset values of -1 become 0, and the preferred size is never below the minimum. A child that
// expands has a share of at least 1, so it grows even without a LayoutElement.
Sizes SizesOf(const UiRect& rect, bool x, bool expands) {
  const LayoutElement* element = rect.object().Get<LayoutElement>();
  const float preferred = x ? PreferredSizeOf(rect.object()).x : PreferredSizeOf(rect.object()).y;
  const float min = element ? std::max(0.0f, x ? element->MinWidth() : element->minHeight) : 0;
  const float flexible = element ? std::max(0.0f, x ? element->flexibleWidth : element->flexibleHeight) : 0;
  return {min, std::max(min, preferred), expands ? std::max(1.0f, flexible) : flexible};
}

// Takes a corner measured downwards from the parent's upper left, while positions grow upwards and
// belong to the pivot. A corner of (10, 20), a size of (100, 40) and a pivot in the middle give
// the position (60, -40).
void PutAt(UiRect& rect, Vec2 upperLeft, Vec2 size) {
  rect.anchorMin = rect.anchorMax = {0, 1};
  rect.sizeDelta = size;
  rect.position = {upperLeft.x + size.x * rect.pivot.x, -upperLeft.y - size.y * (1 - rect.pivot.y)};
}

}  // namespace

// The largest wish of the enabled graphics and groups counts, on each axis by itself. Where there
// is none, the present size serves. Set values of the LayoutElement then replace it, 0 included,
// and the minimum comes last so that it wins: a text of 80, a preferred width of 50 and a minimum
// of 60 give 60.
Vec2 PreferredSizeOf(const SceneObject& object) {
  Vec2 size;
  bool known = false;
  for (const auto& component : object.components()) {
    if (!component->IsEnabled()) continue;
    Vec2 wanted;
    if (auto* graphic = dynamic_cast<Graphic*>(component.get())) {
      wanted = graphic->PreferredSize();
    } else if (auto* group = dynamic_cast<LayoutGroup*>(component.get())) {
      wanted = group->PreferredSize();
    } else {
      continue;
    }
    known = true;
    size = {std::max(size.x, wanted.x), std::max(size.y, wanted.y)};
  }
  const UiRect* rect = object.Get<UiRect>();
  if (!known && rect) size = rect->Size();
  if (const LayoutElement* element = object.Get<LayoutElement>()) {
    if (element->preferredWidth >= 0) size.x = element->preferredWidth;
    if (element->preferredHeight >= 0) size.y = element->preferredHeight;
    size = {std::max(size.x, element->MinWidth()), std::max(size.y, element->minHeight)};
  }
  return size;
}

// The vector lies in the buffer of the notes, so it must not outlive them. Reserving at once keeps
// it from leaving outgrown copies behind, which this buffer would not take back. Lists too large
// for the buffer go on to the default memory resource.
std::pmr::vector<UiRect*> LayoutGroup::Children(Notes& notes) const {
  std::pmr::vector<UiRect*> rects(&notes.room);
  rects.reserve(object().children().size());
  for (const SceneObject* child : object().children()) {
    UiRect* rect = child->IsActive() ? child->Get<UiRect>() : nullptr;
    const LayoutElement* element = rect ? child->Get<LayoutElement>() : nullptr;
    if (rect && !(element && element->ignored)) rects.push_back(rect);
  }
  return rects;
}

Vec2 LineLayout::PreferredSize() const {
  Vec2 size;
  Notes notes;
  const std::pmr::vector<UiRect*> children = Children(notes);
  for (const UiRect* child : children) {
    const Vec2 own = child->Size(), wanted = PreferredSizeOf(child->object());
    const Vec2 one{controlsWidth ? wanted.x : own.x, controlsHeight ? wanted.y : own.y};
    size = vertical ? Vec2{std::max(size.x, one.x), size.y + one.y}
                    : Vec2{size.x + one.x, std::max(size.y, one.y)};
  }
  // There is one gap fewer than there are children. The lower bound of 0 keeps an empty group from
  // losing a gap it never had.
  const float gaps = spacing * float(std::max<int>(0, int(children.size()) - 1));
  size += vertical ? Vec2{0, gaps} : Vec2{gaps, 0};
  return size + Vec2{padding.left + padding.right, padding.top + padding.bottom};
}

void LineLayout::Place() {
  Notes notes;
  const std::pmr::vector<UiRect*> children = Children(notes);
  if (children.empty()) return;
  const Vec2 whole = RectOf(object()).Size();
  const Vec2 room{whole.x - padding.left - padding.right, whole.y - padding.top - padding.bottom};
  const bool x = !vertical;
  const bool controls = x ? controlsWidth : controlsHeight, expands = x ? expandsWidth : expandsHeight;
  const bool controlsAcross = x ? controlsHeight : controlsWidth,
             expandsAcross = x ? expandsHeight : expandsWidth;

  // Along the line: preferred sizes, then the room that is left by shares, or less for all where it is short.
  std::pmr::vector<float> lengths(&notes.room);
  lengths.reserve(children.size());
  float preferred = 0, min = 0, flexible = 0;
  for (const UiRect* child : children) {
    // A length that isn't controlled is its own minimum and has no share, so it only counts
    // towards the sum.
    const Sizes s =
        controls ? SizesOf(*child, x, expands)
                 : Sizes{x ? child->Width() : child->Height(), x ? child->Width() : child->Height(), 0};
    lengths.push_back(s.preferred);
    preferred += s.preferred;
    min += s.min;
    flexible += s.flexible;
  }
  // The return for an empty group above keeps this subtraction from wrapping round.
  const float gaps = spacing * float(children.size() - 1);
  const float left = (x ? room.x : room.y) - gaps - preferred;
  // Each child keeps its preferred length and gets its part of what is left: with 300 of room,
  // lengths of 50 and 100 and shares of 1 and 2, the 150 left make them 100 and 200.
  if (controls && left > 0 && flexible > 0) {
    for (size_t i = 0; i < children.size(); ++i) {
      lengths[i] += left * SizesOf(*children[i], x, expands).flexible / flexible;
    }
  } else if (controls && left < 0 && preferred > min) {
    // Every child gives up the same part of what it has above its minimum. Lengths of 100 and 200
    // with minimums of 50 and 100 in a room of 240 lack 60 of the 150 they can give, so the share
    // is 0.4 and they become 80 and 160. The limit of 1 stops at the minimums, and the line then
    // reaches beyond its room.
    const float share = std::min(1.0f, -left / (preferred - min));
    for (size_t i = 0; i < children.size(); ++i) {
      lengths[i] -= (lengths[i] - SizesOf(*children[i], x, expands).min) * share;
    }
  }
  float used = gaps;
  for (const float length : lengths) used += length;
  // The place runs from the upper left, but an alignment of 1 means the top, hence the reversal
  // for vertical lines.
  float at = ((x ? room.x : room.y) - used) * (x ? alignment.x : 1 - alignment.y);
  for (size_t i = 0; i < children.size(); ++i) {
    UiRect& child = *children[i];
    float across = x ? child.Height() : child.Width();
    if (controlsAcross) {
      const Sizes s = SizesOf(child, !x, expandsAcross);
      // A child with a share fills the whole room across. Another keeps its preferred size, cut to
      // the room but not below its minimum.
      across = s.flexible > 0 ? (x ? room.y : room.x)
                              : std::min(s.preferred, std::max(s.min, x ? room.y : room.x));
    }
    const float beside = ((x ? room.y : room.x) - across) * (x ? 1 - alignment.y : alignment.x);
    const Vec2 corner = x ? Vec2{at, beside} : Vec2{beside, at};
    PutAt(child, corner + Vec2{padding.left, padding.top},
          x ? Vec2{lengths[i], across} : Vec2{across, lengths[i]});
    at += lengths[i] + spacing;
  }
}

// The spacing is added to the room because the last cell needs no gap after it: a room of 320 with
// cells of 100 and gaps of 10 gives 330 / 110, so 3 columns. The small addition keeps rounding
// from losing a column that just fits. The result is at least 1 even without children, so callers
// may divide by it.
int GridLayout::Columns(int count) const {
  if (columns > 0) return columns;
  const float room = RectOf(object()).Width() - padding.left - padding.right;
  return std::clamp(int((room + spacing.x + 0.001f) / (cell.x + spacing.x)), 1, std::max(1, count));
}

Vec2 GridLayout::PreferredSize() const {
  Notes notes;
  // Rows are rounded up: 7 cells in 3 columns need (7 + 2) / 3 = 3 rows.
  const int count = int(Children(notes).size()), across = Columns(count),
            down = (count + across - 1) / across;
  // Three cells of 100 with gaps of 10 take 3 * 110 - 10 = 320; without cells the length is 0
  // rather than minus one gap.
  const auto length = [](int n, float one, float gap) { return n > 0 ? float(n) * (one + gap) - gap : 0; };
  return {length(std::min(count, across), cell.x, spacing.x) + padding.left + padding.right,
          length(down, cell.y, spacing.y) + padding.top + padding.bottom};
}

void GridLayout::Place() {
  Notes notes;
  const std::pmr::vector<UiRect*> children = Children(notes);
  const Vec2 whole = RectOf(object()).Size(), wanted = PreferredSize();
  const int across = Columns(int(children.size()));
  // Alignment shares out what the block of cells leaves free, and all cells move together, so an
  // unfilled last row still begins at the left of the block.
  const Vec2 start{padding.left + (whole.x - wanted.x) * alignment.x,
                   padding.top + (whole.y - wanted.y) * (1 - alignment.y)};
  for (int i = 0; i < int(children.size()); ++i) {
    const Vec2 corner = start + (cell + spacing) * Vec2{float(i % across), float(i / across)};
    PutAt(*children[i], corner, cell);
  }
}

// An axis that isn't chosen is set to the size it has already. The height limit comes after the
// wish, so it also cuts what a LayoutElement asks as its minimum.
void ContentFitter::Place() {
  UiRect& rect = RectOf(object());
  Vec2 wanted = PreferredSizeOf(object());
  if (maxHeight > 0) wanted.y = std::min(wanted.y, maxHeight);
  rect.SetSize({width ? wanted.x : rect.Width(), height ? wanted.y : rect.Height()});
}

namespace {

struct LayoutParts {
  std::vector<Component*> all;
  std::vector<Ref<SceneObject>> tops;  // of the present frame
};

// The object's own parts work before its children, which then find the size given to them from
// above. Inactive children are passed over with all that is below them.
void LayOut(SceneObject& object) {
  for (const auto& component : object.components()) {
    if (auto* part = component->IsEnabled() ? dynamic_cast<LayoutPart*>(component.get()) : nullptr)
      part->Place();
  }
  for (SceneObject* child : object.children()) {
    if (child->IsActive()) LayOut(*child);
  }
}

// Looks through all ancestors, not only the nearest, since a part further up reaches this object
// through LayOut as well.
bool HasLayoutAbove(const SceneObject& object) {
  for (const SceneObject* above = object.parent(); above; above = above->parent()) {
    for (const auto& component : above->components()) {
      if (component->IsEnabled() && dynamic_cast<LayoutPart*>(component.get())) return true;
    }
  }
  return false;
}

// The constant exists so that its initialiser registers the step. All tops are gathered before the
// first is laid out, and held as Refs that are tested again, so an object may go while another
// tree is being laid out.
const bool laidOut = AddFrameStep(FrameStep::Layout, [] {
  std::vector<Ref<SceneObject>>& tops = PerRun<LayoutParts>().tops;
  tops.clear();
  for (Component* part : PerRun<LayoutParts>().all) {
    if (part->IsActing() && !HasLayoutAbove(part->object())) tops.emplace_back(part->object());
  }
  for (const Ref<SceneObject>& top : tops) {
    if (top) ForceLayout(*top);
  }
});

}  // namespace

// The list holds bare pointers, so the destructor must take the part out again.
LayoutPart::LayoutPart() {
  PerRun<LayoutParts>().all.push_back(this);
}
LayoutPart::~LayoutPart() {
  std::erase(PerRun<LayoutParts>().all, this);
}

// In the first pass a parent places its children by the sizes they had before; the second sees the
// sizes they came to.
void ForceLayout(SceneObject& object) {
  LayOut(object);
  LayOut(object);
}

}  // namespace engine
