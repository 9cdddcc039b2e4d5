#pragma once

#include "cards/song_card_ugui.h"
#include "discovery/items/item_chart_controll_ugui.h"

// Stands between the songs: what the player gets at a level.
struct LevelRewardDataInSongList : DataItemSongList {
  explicit LevelRewardDataInSongList(int level) : DataItemSongList(ItemSongType::GIFT), levelFocus(level) {}
  int levelFocus;
};

// A song of the older lists: the usual card, and in the chart its place beside it.
class SongItemView : public ItemInSongList {
 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;

  Ref<Orvane::Cantrels::SongCardUGUI> card;
  Ref<SceneObject> whole;  // with the frame that it may have
  Ref<ItemChartControllUGUI> ChartUI;

  void SetModel(SongRow song, bool isInChart);
  const SongRow& Model() const { return card->Model(); }
  virtual void RefreshItemView();
  void ShowSample();
};

// Names the song's instrument, where a list has all of them.
class SongItemViewB : public SongItemView {
 public:
  Ref<TextOrv> iconCategory;
  int currentSongListTabCategory = -2;  // every one

  void RefreshItemView() override;
};
class SongItemViewFillter : public SongItemViewB {};

// The song that was played last.
class LastPlayItem : public Component {
 public:
  Ref<TextOrv> lbSongTitle;
  void SetModel(const std::shared_ptr<ConfigSongDataItem>& song);
};
