#pragma once

#include "catalogue/songs/data_item_song_list.h"
#include "engine/object/object.h"
#include "game.h"

// The base of every view that song lists show for a row.
class ItemInSongList : public Component {
 public:
  ItemSongType type = ItemSongType::SONG;
  float _size = 260;  // its height in lists that don't measure it

  virtual void InitDataForGift(int /*level*/) {}
  virtual void UpdateTheme() {}
};
