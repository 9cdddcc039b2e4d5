#pragma once

#include "ui/lists/item_in_song_list.h"
#include "ui/text/text_orv.h"

struct lblChartData : DataItemSongList {
  explicit lblChartData(bool isTop) : DataItemSongList(ItemSongType::CHARTLBL), top(isTop) {}
  bool top;
};

// Stands above and below the songs of the chart: when it was made, and how long its prices hold.
class lblChart : public ItemInSongList {
 public:
  Ref<SceneObject> top, bottom;
  Ref<TextOrv> lbltop;

  void SetUp(const lblChartData& data);
};
