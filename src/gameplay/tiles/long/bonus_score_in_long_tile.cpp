/*
 * Works out what a long tile pays and shows it above the tile with up to two digit pictures.
 */
#include "gameplay/tiles/long/bonus_score_in_long_tile.h"

#include "engine/data/describe.h"

DESCRIBE(BonusScoreInLongTile) {
  field("distantWithTop", &BonusScoreInLongTile::distantWithTop);
  field("spritesScore", &BonusScoreInLongTile::spritesScore);
  field("rer1", &BonusScoreInLongTile::rer1).Required();
  field("rer2", &BonusScoreInLongTile::rer2).Required();
  field("rerAdd", &BonusScoreInLongTile::rerAdd).Required();
}

namespace {
constexpr int kMost = 99;
}

int BonusScoreInLongTile::AddAndShowScore(const TileBase& tile) {
  // A tile no longer than one row pays nothing. The second test also keeps a zero out of the
  // division below.
  if (tile.contentSize.y <= tile.tileSizeY || tile.tileSizeY <= 0) return 0;
  // A length of 7.2 with rows of 2 is 3.6 rows and pays 4.
  const int bonus = std::min(int(std::ceil(tile.contentSize.y / tile.tileSizeY)), kMost);
  object().SetLocalPosition(
      {tile.GetPosXofTail(), tile.contentSize.y + distantWithTop, object().LocalPosition().z});
  ResetMe(false);
  const auto digit = [this](int value) {
    return size_t(value) < spritesScore.size() ? spritesScore[size_t(value)] : Ref<Sprite>();
  };
  // The first picture shows the tens or a lone digit: 42 gives 4 and 2, while 7 gives just 7.
  if (rer1) rer1->sprite = digit(bonus > 9 ? bonus / 10 : bonus);
  if (rer2) rer2->sprite = digit(bonus % 10);
  // Has to follow ResetMe, which switches every part on.
  if (rer2) rer2->object().SetActive(bonus > 9);
  return bonus;
}

void BonusScoreInLongTile::ResetMe(bool hide) {
  for (const Ref<SpriteRenderer>& part : {rer1, rer2, rerAdd}) {
    if (part) part->object().SetActive(!hide);
  }
}
