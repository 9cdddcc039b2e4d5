#pragma once

#include "engine/ui/recycling_list.h"
#include "game.h"

class LoopListGridLayout;

// On each cell of such a grid.
class LoopListGridItem : public Component {
 public:
  int Index = 0;  // of its data
  Ref<LoopListGridLayout> listView;

  void Init(LoopListGridLayout& list, int index);
  // Puts the cell where its index belongs.
  void RefreshPos();
};

// A grid of equal cells that only has objects for those near its window. It stands beside the ScrollView.
class LoopListGridLayout : public Component {
 public:
  using UpdateItem = std::function<void(LoopListGridLayout& list, LoopListGridItem& cell, int index)>;

  Ref<SceneObject> OriginObj;  // the pattern of a cell
  Vec2 Padding{1, 1};          // between the cells, and before the first ones
  // Cells live on within this distance above and below the window.
  float TopDistant = 100, BottomDistant = 100;
  int CountItemFit = -1;       // cells in a row; below 0: as many as fit
  float plusContentY = 0;      // room below the last row
  float negativeContentY = 0;  // by which the window ends higher
  UpdateItem OnUpdateItemByIndex;
  std::function<void()> EndDragAction;

  // Shows so many cells, from the top; a second call begins anew.
  void InitScrollView(int itemTotalCount, UpdateItem onUpdateItemByIndex);
  // Cells beside those that come and go, for the screen to fill; they stay until they are removed.
  std::vector<LoopListGridItem*> AddNewItem(const std::vector<int>& indexs);
  void RemoveThisItem(LoopListGridItem& item);

  int MaxItemCount() const { return count_; }
  Vec2 OriginItemSize() const { return cell_; }
  Vec2 ContentSize() const;
  // The upper left corner of a cell in the content.
  Vec2 GetPosFromIndex(int index) const;
  // The cell that shows this index now, or none.
  LoopListGridItem* ShowedItem(int index) const;

  void OnFrame() override;

 private:
  LoopListGridItem& Hang(SceneObject& cell, int index);

  int count_ = 0;
  Vec2 cell_, authoredCell_;
  std::optional<bool> isAutomatic_;  // whether the screen's author left the number of columns open
  float windowEnd_ = 0;
  std::vector<Ref<SceneObject>> added_;
  bool isDraging_ = false;
};
