/*
 * Hands out a tile set named DEFAULT from the described fields; the start tile is required, the
 * lose tile isn't.
 */
#include "gameplay/scene/play_cosmetics.h"

#include "engine/data/describe.h"
#include "gameplay/tiles/tile_start.h"

DESCRIBE(PlainCosmetics) {
  field("tileStart", &PlainCosmetics::tileStart).Required();
  field("tileLose", &PlainCosmetics::tileLose);
}

TileSet PlainCosmetics::GetTileSet() {
  TileSet set;
  set.name = "DEFAULT";
  set.tileStart = tileStart;
  set.tileLose = tileLose;
  return set;
}
