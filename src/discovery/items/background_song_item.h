#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "catalogue/songs/config_song_data_item.h"
#include "engine/draw/sprite.h"

// How a song card may be dressed for one song, an album or a kind of songs.
struct BackgroundSongItem {
  std::string name, bgStyleId;
  int songId = -1;
  int packId = 0;
  SongTypes songType = SongTypes::NONE;
  Ref<Sprite> bg, icon, buttonPlay;
  Colour colBg, colIcon, colButton, colTextButton;
  bool useCategoryIcon = false, useVImage = false;
};

// That of an album for a kind of songs, or none.
inline const BackgroundSongItem* getThemeWithIdAndType(const std::vector<BackgroundSongItem>& themes, int packId,
                                                       SongTypes type) {
  const auto found = std::find_if(themes.begin(), themes.end(), [&](const BackgroundSongItem& theme) {
    return theme.packId == packId && theme.songType == type;
  });
  return found == themes.end() ? nullptr : &*found;
}
