/*
 * Shows the word for a touch above the tile it fell on, and settles whether such pictures stand
 * before or behind the tiles. EffectWord hands its sprite to TileWords, which picks the GradeWord
 * of the tile's lane to place, scale and play it. OverPlayedTiles works apart from them and gives
 * one sorting order to all its pictures.
 */
#include "presentation/effects/tile_words.h"

#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"

DESCRIBE(OverPlayedTiles) {
  field("pictures", &OverPlayedTiles::pictures).Required();
}
DESCRIBE(GradeWord) {
  field("picture", &GradeWord::picture).Required();
}
DESCRIBE(TileWords) {
  field("lanes", &TileWords::lanes).Required();
}
DESCRIBE(EffectWord) {
  base<EffectContent>();
  field("words", &EffectWord::words).Required();
  field("picture", &EffectWord::picture).Required();
}

namespace {

constexpr float kAboveTile = 0.4f;                // from the tile to the middle of its word
constexpr int kBehindTiles = -90, kOverTile = 7;  // over all that a held tile shows

bool IsStillToBePlayed(const TileBase& tile) {
  return tile.Kind() == TileKind::Big || (!tile.isHit && !tile.isShieldHit);  // a big one takes many touches
}

bool LiesUnder(Rect place, const TileBase& tile) {
  // Edges that just touch don't count as an overlap.
  if (tile.Bottom() >= place.Top() || tile.GetYTop() <= place.y) return false;
  // Half of both widths: a tile 2 wide and a picture 1 wide meet when their centres are less than
  // 1.5 apart.
  const float reach = (tile.GetSizeRender().x + place.width) / 2;
  // A slide winds through other lanes, too.
  return tile.Kind() == TileKind::Slide || std::abs(tile.object().Position().x - place.Centre().x) < reach;
}

}  // namespace

void OverPlayedTiles::OnLateFrame() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  const auto isInWay = [this](const Ref<TileBase>& tile) {
    if (!tile || !IsStillToBePlayed(*tile)) return false;
    const auto isOver = [&tile](const Ref<SpriteRenderer>& picture) {
      return picture->sprite && LiesUnder(picture->Bounds(), *tile);
    };
    return std::ranges::any_of(pictures, isOver);
  };
  // One tile in the way of one picture sends all of them back together.
  const int order = std::ranges::any_of(field->activeTiles, isInWay) ? kBehindTiles : kOverTile;
  for (const Ref<SpriteRenderer>& picture : pictures) picture->sortingOrder = order;
}

void GradeWord::Say(const Ref<Sprite>& word, const TileBase& tile) {
  picture->sprite = word;
  const Vec3 place = tile.object().Position();
  object().SetPosition({place.x, place.y + tile.tileSizeY + kAboveTile, object().Position().z});
  // No wider than its lane.
  const float scale = std::min(1.0f, tile.tileSizeX / GamePlayCore::DEFAULT_X_SIZE);
  object().SetLocalScale({scale, scale});
  object().Get<Animator>()->Play();
}

void TileWords::Say(const Ref<Sprite>& word) {
  // The cast turns a negative lane into a huge number, so one comparison rejects both ends.
  if (tile && size_t(tile->lane) < lanes.size()) lanes[size_t(tile->lane)]->Say(word, *tile);
}
