#pragma once

#include "discovery/items/item_in_song_list.h"
#include "ui/text/text_orv.h"

struct lblChartData {
  bool top = false;
};

// Stands above and below the songs of the chart: when it was made, and how long its prices hold.
class lblChart : public ItemInSongList {
 public:
  lblChart() { type = ItemSongType::CHARTLBL, _size = 325; }

  Ref<SceneObject> top, bottom;
  Ref<TextOrv> lbltop;

  void SetUp(lblChartData data);
};
