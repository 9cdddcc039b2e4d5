/*
 * Lays out equal cells in a scrolled grid and lets a RecyclingList beside it supply objects for
 * the rows near the window. InitScrollView comes first: it settles the columns and cell size,
 * which GetPosFromIndex and Hang then rely on. Cells from the list and from AddNewItem both pass
 * through Hang, which gives them their index and place.
 */
#include "ui/lists/loop_list_grid_layout.h"

#include "engine/data/describe.h"

DESCRIBE(LoopListGridItem) {}
DESCRIBE(LoopListGridLayout) {
  field("OriginObj", &LoopListGridLayout::OriginObj).Required();
  field("Padding", &LoopListGridLayout::Padding);
  field("TopDistant", &LoopListGridLayout::TopDistant);
  field("BottomDistant", &LoopListGridLayout::BottomDistant);
  field("CountItemFit", &LoopListGridLayout::CountItemFit);
  field("plusContentY", &LoopListGridLayout::plusContentY);
  field("negativeContentY", &LoopListGridLayout::negativeContentY);
}

void LoopListGridItem::Init(LoopListGridLayout& list, int index) {
  listView = list;
  Index = std::max(0, index);
  RefreshPos();
}

void LoopListGridItem::RefreshPos() {
  UiRect& rect = RectOf(object());
  rect.SetAnchor("top-left");
  rect.position = listView->GetPosFromIndex(Index);
}

void LoopListGridLayout::InitScrollView(int itemTotalCount, UpdateItem onUpdateItemByIndex) {
  ScrollView* view = object().Get<ScrollView>();
  if (!OriginObj || !view || !view->content) return;
  UiRect &window = RectOf(object()), &origin = RectOf(*OriginObj), &content = RectOf(*view->content);
  // Only the first call sees the values as authored, since the code below overwrites CountItemFit,
  // the pattern's width and the window's lower edge. Reading them again would add negativeContentY
  // once more each time.
  if (!isAutomatic_) {
    isAutomatic_ = CountItemFit < 0;
    authoredCell_ = origin.Size();
    windowEnd_ = window.OffsetMin().y;
  }
  for (const Ref<SceneObject>& cell : added_) Destroy(cell);
  added_.clear();

  const float room = window.Width() - Padding.x;
  cell_ = authoredCell_;
  if (*isAutomatic_) {
    // Each column takes its cell and one padding; the first padding is already off room. A window
    // 320 wide with padding 10 and cells of 100 gives 310 / 110, so 2 columns.
    CountItemFit = std::max(1, int(std::floor(room / (cell_.x + Padding.x))));
  } else {
    CountItemFit = std::max(1, CountItemFit);
    // Here the cells take the width that is left: 3 columns in the same window are 310 / 3 - 10,
    // about 93.3 wide.
    cell_.x = room / float(CountItemFit) - Padding.x;
    origin.SetWidth(cell_.x);
  }
  window.SetOffsets({window.OffsetMin().x, windowEnd_ + negativeContentY}, window.OffsetMax());
  content.SetAnchor("top-left");
  content.position = {};
  content.SetWidth(cell_.x * float(CountItemFit) + Padding.x * float(CountItemFit + 1));
  OriginObj->SetActive(false);

  count_ = std::max(0, itemTotalCount);
  OnUpdateItemByIndex = std::move(onUpdateItemByIndex);
  RecyclingList& list = object().GetOrAdd<RecyclingList>();
  list.patterns = {OriginObj};
  list.padding = {.left = Padding.x, .top = Padding.y, .bottom = plusContentY};
  list.spacing = Padding.y;
  list.columns = CountItemFit;
  list.columnSpacing = Padding.x;
  list.estimatedSize = cell_.y;
  list.allEqual = true;
  list.keptBefore = TopDistant;
  list.keptAfter = BottomDistant;
  const std::string& pattern = OriginObj->name();
  // The list keeps this function after the call, so it holds its own copy of the pattern's name.
  list.Show(count_, [this, &list, pattern](int index) {
    SceneObject& cell = list.Take(pattern);
    // Index and place are set before the callback, which may read them.
    LoopListGridItem& item = Hang(cell, index);
    if (OnUpdateItemByIndex) OnUpdateItemByIndex(*this, item, index);
    return &cell;
  });
  // One row more than fit can be seen in part at both ends.
  const int rows = int((window.Height() + TopDistant + BottomDistant) / (cell_.y + Padding.y)) + 2;
  list.Reserve(pattern, std::min(count_, rows * CountItemFit));
}

LoopListGridItem& LoopListGridLayout::Hang(SceneObject& cell, int index) {
  if (!*isAutomatic_) RectOf(cell).SetWidth(cell_.x);  // it may be of an earlier call
  LoopListGridItem& item = cell.GetOrAdd<LoopListGridItem>();
  item.Init(*this, index);
  return item;
}

// Needs an earlier InitScrollView, as Hang reads isAutomatic_. The indexes aren't checked against
// count_, and one given twice makes two cells in the same place.
std::vector<LoopListGridItem*> LoopListGridLayout::AddNewItem(const std::vector<int>& indexs) {
  std::vector<LoopListGridItem*> items;
  const ScrollView* view = object().Get<ScrollView>();
  if (!OriginObj || !view || !view->content) return items;
  for (const int index : indexs) {
    SceneObject& cell = Instantiate(*OriginObj, view->content.Get());
    // The copy is switched on because InitScrollView has switched the pattern off.
    cell.SetActive(true);
    added_.emplace_back(cell);
    items.push_back(&Hang(cell, index));
  }
  return items;
}

void LoopListGridLayout::RemoveThisItem(LoopListGridItem& item) {
  Destroy(item.object());
}

Vec2 LoopListGridLayout::ContentSize() const {
  const ScrollView* view = object().Get<ScrollView>();
  return view && view->content ? RectOf(*view->content).Size() : Vec2();
}

Vec2 LoopListGridLayout::GetPosFromIndex(int index) const {
  // CountItemFit can still be -1 before the first InitScrollView.
  const int columns = std::max(1, CountItemFit);
  // Index 5 in 3 columns is column 2 of row 1; cells of 100 by 90 with padding 10 put it at 230,
  // 110. The height is negated as the content is anchored at its top.
  const Vec2 at = Padding + (cell_ + Padding) * Vec2{float(index % columns), float(index / columns)};
  return {at.x, -at.y};
}

LoopListGridItem* LoopListGridLayout::ShowedItem(int index) const {
  const RecyclingList* list = object().Get<RecyclingList>();
  SceneObject* cell = list ? list->ShownItem(index) : nullptr;
  return cell ? cell->Get<LoopListGridItem>() : nullptr;
}

void LoopListGridLayout::OnFrame() {
  const ScrollView* view = object().Get<ScrollView>();
  // The end of a drag is found by comparing with the last frame, so EndDragAction runs once per
  // drag.
  const bool wasDraging = std::exchange(isDraging_, view && view->IsDragged());
  if (wasDraging && !isDraging_ && EndDragAction) EndDragAction();
}
