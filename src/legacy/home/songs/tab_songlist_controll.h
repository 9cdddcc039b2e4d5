#pragma once

#include "catalogue/songs/config_song_data.h"

class SongListViewFillter;

// A button above the older song list: one of its tabs, or else an instrument.
class SongListTabItem : public Component {
 public:
  Ref<SongListViewFillter> songListFillter;
  SongListTabType songListType = SongListTabType::NONE;
  int songListCategory = ConfigSongData::kEveryCategory;

  void OnClick(bool isOn);
};

// The buttons of the tabs.
class TabSonglistControll : public Component {
 public:
  void SetActiveItem(SongListTabType type);
};
