/*
 * Sets up a RecyclingList on the scroll view's object, whose callback takes a row object for an
 * index and fills it.
 */
#include "ui/lists/simple_loop_list_view.h"

#include "engine/data/describe.h"

DESCRIBE(SimpleLoopListView::SItem) {}
DESCRIBE(SimpleLoopListView) {
  field("scrollRect", &SimpleLoopListView::scrollRect).Required();
  field("itemPrefab", &SimpleLoopListView::itemPrefab).Required();
  field("poolObjectNumber", &SimpleLoopListView::poolObjectNumber);
  field("itemHeight", &SimpleLoopListView::itemHeight);
}

void SimpleLoopListView::Init(int itemCount, GetItem onGetItemByIndex) {
  if (!scrollRect || !itemPrefab) return;
  SceneObject& origin = itemPrefab->object();
  // The prefab itself is the pattern for the rows, so it must not show as one.
  origin.SetActive(false);
  totalItem_ = std::max(0, itemCount);
  RecyclingList& list = scrollRect->object().GetOrAdd<RecyclingList>();
  list.patterns = {origin};
  list.estimatedSize = itemHeight;
  list.allEqual = true;
  list.keptBefore = itemHeight;
  list.fixedLines = poolObjectNumber;
  list.Show(totalItem_, [&list, name = origin.name(), fill = std::move(onGetItemByIndex)](int index) {
    SceneObject& object = list.Take(name);
    SItem& row = *object.Get<SItem>();
    if (fill) fill(index, row);
    // Set after the fill callback, which therefore has to go by its index argument, as row.Index
    // may still be that of an earlier use. DoInit sees the new one.
    row.Index = index;
    row.DoInit(index);
    return &object;
  });
  list.Reserve(origin.name(), poolObjectNumber);
}
