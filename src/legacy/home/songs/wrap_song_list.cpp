/*
 * Shows a long list through twelve reused slots. ReloadItemHeight sums the heights of dataItem
 * into listPosItem, loadDataByPos scrolls to a place and fills the slots around it, and from then
 * on OnLateFrame follows the scrolling and moves slots from one end to the other. Slot i shows
 * entry realIndexTop + i, and whatever reorders mChildItem_ must keep this true. After dataItem
 * changes, the heights must be reloaded before places are asked for.
 */
#include "legacy/home/songs/wrap_song_list.h"

#include "catalogue/songs/config_song_pack.h"
#include "discovery/packs/obj_song_list_manager.h"
#include "discovery/packs/song_pack_ugui.h"
#include "engine/data/describe.h"
#include "session/song_of_the_day.h"

DESCRIBE(WrapSongList) {}

namespace {

constexpr float kListUnit = SongPackUGUI::kUnit;
constexpr float kEntryGap = 10, kListEnd = 54;  // above each entry and below the last one, as they are drawn
constexpr float kBeyondWindow = 200;            // so far beyond the window entries still have a slot
constexpr int kEntriesBefore = 2;               // entries above the place that is gone to

// The gap is part of the entry's height, so heights can be summed without adding anything between
// them; PlaceSlots draws the entry below that gap.
constexpr float InListUnits(float height) {
  return (height + kEntryGap) / kListUnit;
}

}  // namespace

ItemSongType WrapSongList::GetTypeItem(const DataItemSongList& entry) {
  const ItemSongType type = entry.GetTypeData();
  if (type != ItemSongType::SONG) return type;
  const auto& song = static_cast<const ConfigSongDataItem&>(entry);
  // The entry itself still says SONG, so slots and heights must be chosen by this method and not
  // by GetTypeData.
  return SongOfTheDay::Instance()->IsSongOfTheDay(song.qrdID, song.id) ? ItemSongType::SongOfTheDay : type;
}

float WrapSongList::GetSizeByType(const DataItemSongList& entry) {
  switch (GetTypeItem(entry)) {
    case ItemSongType::SONGPACK: {
      const auto& album = static_cast<const ConfigSongPackItem&>(entry);
      const float songs = SongPackUGUI::kSongHeight * float(album.SongIDs().size()) + SongPackUGUI::kSheetEnd;
      // An open album with three songs is as high as a closed one plus three song heights and the
      // end of the sheet.
      return SongPackUGUI::kClosed + (album.state ? songs : 0);
    }
    case ItemSongType::SongOfTheDay: return InListUnits(200);
    case ItemSongType::CHARTLBL: return InListUnits(40);
    case ItemSongType::GIFT: return InListUnits(120);
    case ItemSongType::CROSS: return InListUnits(80);
    case ItemSongType::LOCAL_SONG_PACK: return InListUnits(72);
    default: return SongPackUGUI::kSongHeight;
  }
}

float WrapSongList::Place() const {
  return View().Offset().y / kListUnit;
}

void WrapSongList::ReloadItemHeight() {
  // Holds one value more than there are entries. Heights 3 and 5 give 0, 3, 8, so entry 1 begins
  // at 3 and ends at 8; an empty list leaves the single 0.
  listPosItem.assign(1, 0);
  for (const Entry& entry : dataItem) listPosItem.push_back(listPosItem.back() + GetSizeByType(*entry));
  RectOf(*View().content).SetHeight(listPosItem.back() * kListUnit + kListEnd);
}

void WrapSongList::loadDataByPos(float y) {
  ReloadItemHeight();
  ScrollView& view = View();
  view.Stop();
  view.SetOffset({0, std::clamp(y * kListUnit, 0.0f, view.Range().y)});
  // Taken over at once, so that OnLateFrame doesn't mistake the jump for scrolling.
  place_ = Place();
  // Finds the first entry that ends at or after y. With heights of 10 and y at 35, that is entry
  // 3, which ends at 40, and the slots begin two earlier, at entry 1.
  const auto reached = std::lower_bound(listPosItem.begin() + 1, listPosItem.end(), y);
  FillSlots(int(reached - listPosItem.begin()) - 1 - kEntriesBefore);
}

void WrapSongList::FillSlots(int first) {
  while (int(mChildItem_.size()) < kSlots) SwapItem(mChildItem_.emplace_back(), ItemSongType::SONG);
  currentMove = 0;
  // Keeps the slots within the list: with 30 entries the first slot shows entry 18 at the latest,
  // and with 5 entries it shows entry 0.
  realIndexTop = std::max(0, std::min(first, Count() - kSlots));
  for (int slot = 0; slot < kSlots; ++slot) UpdateItem(mChildItem_[size_t(slot)], realIndexTop + slot);
  PlaceSlots();
}

void WrapSongList::UpdateItem(Ref<ItemInSongList>& item, int entry) {
  // A list shorter than the slots leaves the rest of them hidden.
  if (entry >= Count()) return item->object().SetActive(false);
  const ItemSongType type = GetTypeItem(*dataItem[size_t(entry)]);
  if (item->type != type) SwapItem(item, type);
  item->object().SetActive(true);
  RectOf(item->object()).position.x = 0;  // its home may have slid it away
  onInitializeItemRef(*item, entry);
}

void WrapSongList::SwapItem(Ref<ItemInSongList>& item, ItemSongType type) {
  const auto pool = ObjSongListManager::Instance();
  // A slot that FillSlots has just added is still empty and has nothing to give back.
  if (item) pool->PushObj(*item);
  item = pool->PopObjByType(type);
  item->object().SetParent(View().content.Get(), false);
  RectOf(item->object()).SetAnchor("top");
}

ItemInSongList* WrapSongList::ShownItem(int entry) const {
  const int slot = entry - realIndexTop;
  return slot >= 0 && slot < int(mChildItem_.size()) && entry < Count() ? mChildItem_[size_t(slot)].Get()
                                                                        : nullptr;
}

// ---- On the way

void WrapSongList::OnLateFrame() {
  if (mChildItem_.empty()) return;
  const float place = Place();
  // place_ is already renewed when OnMove runs, which WrapContent relies on. The slots are placed
  // even without scrolling, since an album may be unfolding.
  if (place != place_) OnMove(place - std::exchange(place_, place));
  PlaceSlots();
}

void WrapSongList::OnMove(float delta) {
  // Signed, so moves back and forth cancel out: 150 and then 60 reach the limit, 150 and then -60
  // don't.
  currentMove += delta;
  if (std::abs(currentMove) >= kBeyondWindow) WrapContent(std::exchange(currentMove, 0.0f));
}

// The slot that has left the window first takes the next entry on the other side.
void WrapSongList::WrapContent(float delta) {
  if (Count() <= kSlots) return;
  _onMoveConten();
  const float top = place_, bottom = top + RectOf(object()).Height() / kListUnit;
  const auto last = [this] { return realIndexTop + kSlots - 1; };
  // After a long jump none of the slots is in the window any more, and filling them anew saves
  // stepping through the entries between.
  if (TopOf(realIndexTop) > bottom || EndOf(last()) < top) return loadDataByPos(top);
  if (delta > 0) {
    while (last() + 1 < Count() && EndOf(realIndexTop) < top - kBeyondWindow) {
      // Rotating keeps the slots in the order of their entries. If they showed 4 to 15, the slot
      // of entry 4 becomes the last one and takes entry 16.
      std::rotate(mChildItem_.begin(), mChildItem_.begin() + 1, mChildItem_.end());
      ++realIndexTop;
      UpdateItem(mChildItem_.back(), last());
    }
  } else {
    while (realIndexTop > 0 && TopOf(last()) > bottom + kBeyondWindow) {
      std::rotate(mChildItem_.begin(), mChildItem_.end() - 1, mChildItem_.end());
      UpdateItem(mChildItem_.front(), --realIndexTop);
    }
  }
}

// Below an album that is just opening or closing all others follow.
void WrapSongList::PlaceSlots() {
  float unfolding = 0;
  for (int entry = realIndexTop; entry < std::min(Count(), realIndexTop + kSlots); ++entry) {
    const ItemInSongList& item = *mChildItem_[size_t(entry - realIndexTop)];
    RectOf(item.object()).position.y = -(TopOf(entry) + unfolding) * kListUnit - kEntryGap;
    // The difference between the height drawn now and the final one. If an opening album is to be
    // 50 high and has reached 30, the entries below stand 20 higher than their final places.
    if (item.type == ItemSongType::SONGPACK)
      unfolding += item._size - GetSizeByType(*dataItem[size_t(entry)]);
  }
}
