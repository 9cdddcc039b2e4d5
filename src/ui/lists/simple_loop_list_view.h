#pragma once

#include "engine/ui/recycling_list.h"
#include "game.h"

// A list of rows of one height with a fixed number of row objects, which go to the rows around the window.
class SimpleLoopListView : public Component {
 public:
  // The base of every row.
  class SItem : public Component {
   public:
    int Index = 0;
    // The row belongs to this index from now on.
    virtual void DoInit(int /*index*/) {}
  };
  using GetItem = std::function<void(int index, SItem& row)>;

  Ref<ScrollView> scrollRect;
  Ref<SItem> itemPrefab;
  // Rows begin one above the window, so it takes two more than fit.
  int poolObjectNumber = 0;
  float itemHeight = 150;

  // Shows so many rows, from the top. Each row that comes into use is filled by the callback and its DoInit.
  void Init(int itemCount, GetItem onGetItemByIndex);
  int totalItem() const { return totalItem_; }

 private:
  int totalItem_ = 0;
};
