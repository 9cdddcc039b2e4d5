#pragma once

#include "gameplay/tiles/start/tile_start.h"

// Themes to choose from before the first tap.
class ThemeStrip : public Component {
 public:
  Ref<TileStart> startTile;  // takes the place of each theme's own where the settings say so
  virtual void Hide() = 0;
  virtual bool MayStart() = 0;  // not in a locked theme: a video for it is offered then
};
