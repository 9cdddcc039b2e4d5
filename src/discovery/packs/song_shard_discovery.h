#pragma once

#include "discovery/tab/song_discovery_scrollview.h"

// A song that music notes open. Until then it leads to the battles, where they are won, as any closed song
// does to what opens it.
using SongShardDiscoverItem = SongDiscoveryItem;

// The row of these songs, and how far the player is on the way to the next one.
class SongShardDiscovery : public SongDiscoveryScrollview {
 public:
  Ref<SceneObject> SongShardUI;
  Ref<Slider> sldCurrentShard;
  Ref<TextOrv> txtShardProgress;

  void Refresh() override;
  void OnClickInfo();
  void ShowSample();
};
