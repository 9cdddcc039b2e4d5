/*
 * Finds the tiles to resume on by searching the field's active tiles for ones that are neither hit
 * nor red.
 */
#include "gameplay/game_play_lose_logic.h"

#include "engine/data/describe.h"

DESCRIBE(GamePlayLoseLogic) {
  field("gamePlay", &GamePlayLoseLogic::gamePlay).Required();
}

TileBase* GamePlayLoseLogic::GetLowestTile() const {
  if (!gamePlay) return nullptr;
  // The first match counts as the lowest, so activeTiles has to be ordered from the bottom up.
  const auto lowest = std::ranges::find_if(gamePlay->activeTiles, IsPlayable);
  return lowest == gamePlay->activeTiles.end() ? nullptr : lowest->Get();
}

std::vector<Ref<TileBase>> GamePlayLoseLogic::GetDualLowestTile() const {
  std::vector<Ref<TileBase>> row;
  const TileBase* const lowest = GetLowestTile();
  if (!lowest) return row;
  const float height = lowest->object().LocalPosition().y;
  const auto isInRow = [height](const Ref<TileBase>& tile) {
    // Heights must be exactly equal, without tolerance.
    return IsPlayable(tile) && tile->object().LocalPosition().y == height;
  };
  std::ranges::copy_if(gamePlay->activeTiles, std::back_inserter(row), isInRow);
  return row;
}
