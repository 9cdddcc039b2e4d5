#pragma once

#include "engine/ui/controls.h"
#include "ui/lists/item_in_song_list.h"

// The rows of the older song lists: a few slots that take turns to show the entries, whose heights are known
// beforehand. It stands beside its ScrollView. All places in it are from its top, in the units of these
// lists.
class WrapSongList : public Component {
 public:
  using Entry = std::shared_ptr<DataItemSongList>;
  static constexpr int kSlots = 12;

  std::vector<Entry> dataItem;
  std::function<void(ItemInSongList& item, int entry)> onInitializeItemRef;  // shows an entry in a slot
  Event<> _onMoveConten;                                                     // slots are about to take turns

  // Shows the entries around that place, and puts it at the top of the window.
  void loadDataByPos(float y);
  void ReloadItemHeight();  // an album has opened or closed
  float Place() const;      // what stands at the top of the window
  float TopOf(int entry) const { return listPosItem[size_t(entry)]; }
  ItemInSongList* ShownItem(int entry) const;  // or none
  const std::vector<Ref<ItemInSongList>>& mChildItem() const {
    return mChildItem_;
  }  // the first entry's first

  static ItemSongType GetTypeItem(const DataItemSongList& entry);  // the kind of slot that shows it
  static float GetSizeByType(const DataItemSongList& entry);

  void OnLateFrame() override;

 private:
  ScrollView& View() const { return *object().Get<ScrollView>(); }
  int Count() const { return int(dataItem.size()); }
  float EndOf(int entry) const { return listPosItem[size_t(entry) + 1]; }
  void OnMove(float delta);
  void WrapContent(float delta);
  void FillSlots(int first);
  void UpdateItem(Ref<ItemInSongList>& item, int entry);
  void SwapItem(Ref<ItemInSongList>& item, ItemSongType type);
  void PlaceSlots();

  std::vector<Ref<ItemInSongList>> mChildItem_;
  std::vector<float> listPosItem;  // where each entry begins, and where the last one ends
  int realIndexTop = 0;            // the entry of the first slot
  float currentMove = 0;           // since slots last took turns
  float place_ = 0;                // as of the last frame
};
