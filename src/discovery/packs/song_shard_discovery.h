#pragma once

#include "discovery/tab/song_discovery_scrollview.h"

// A song that music notes open. Until then it leads to the battles, where they are won.
class SongShardDiscoverItem : public SongDiscoveryItem {
 public:
  Ref<SceneObject> imgLockTag;

  void SetData(SongRow song, Ref<LayoutDiscovery> layout, BaseDiscoveryScrollview::Model model) override;
  void OnSongClicked() override;
};

// The row of these songs, and how far the player is on the way to the next one.
class SongShardDiscovery : public SongDiscoveryScrollview {
 public:
  Ref<SceneObject> SongShardUI;
  Ref<Slider> sldCurrentShard;
  Ref<TextOrv> txtShardProgress;

  void InitData(Model model, Ref<LayoutDiscovery> layout) override;
  void OnClickInfo();
  void ShowSample();
};
