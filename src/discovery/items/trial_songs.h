#pragma once

#include <memory>
#include <vector>

#include "catalogue/songs/data_item_song_list.h"

class ConfigSongDataItem;

// Songs that a test offers to try, and where in a list they stand.
struct ABSongItemTrialData {
  int SongId = 0;
  int Index = 0;
  bool InsertCurIndex = false;
};
struct ABTrialSongListData {
  std::vector<ABSongItemTrialData> data;
};
struct SongItemTrialData : DataItemSongList {
  using DataItemSongList::DataItemSongList;
  std::shared_ptr<ConfigSongDataItem> model;
  ABSongItemTrialData abModel;
};
