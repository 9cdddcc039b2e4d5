#pragma once

#include "gameplay/tiles/tile_base.h"

// The points that a long tile pays when it was held to its end, shown above it.
class BonusScoreInLongTile : public Component {
  DESCRIBED;

 public:
  // Shows them and answers how many: one for each row that the tile is long, 99 at most, none for a short
  // one.
  int AddAndShowScore(const TileBase& tile);
  void ResetMe(bool hide);
  void SetDistantWithTop(float distance) { distantWithTop = distance; }

 private:
  float distantWithTop = 0.26f;
  std::vector<Ref<Sprite>> spritesScore;  // 0 to 9
  Ref<SpriteRenderer> rer1, rer2, rerAdd;
};
