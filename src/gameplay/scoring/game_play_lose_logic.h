#pragma once

#include "engine/time/tween.h"
#include "gameplay/tiles/tile_base.h"

class ChangeSyncLineBaseOnTouch;

// Shows what went wrong, and takes the field back to the lowest row that is still to be played: there the
// song can go on.
class GamePlayLoseLogic : public Cantrel::SingletonMono<GamePlayLoseLogic> {
  DESCRIBED;

 public:
  static Event<>& OnGameLose();  // the run is lost, and the field has come to rest

  TileBase* GetLowestTile() const;  // that is still to be played; none when there is none
  // With it all others of its row.
  std::vector<Ref<TileBase>> GetDualLowestTile() const;
  // A red, cracked tile: it marks a touch where no tile was, or lies on a tile that was let through.
  void SetSpriteLose(SpriteRenderer& sprite);

  void OnCreated() override;

 private:
  static bool IsPlayable(const Ref<TileBase>& tile) { return tile && !tile->IsSettled() && !tile->IsRed(); }
  void GameEndTileGoOutOfScreen(TileBase& tile);
  void GameEndClickWrong(TileBase& tile, Vec3 place);
  void MoveCameraToPerfectLine(float delay);
  void ShowSpriteLose(const Ref<SpriteRenderer>& sprite, Vec3 place, Vec2 size);
  void HideSpriteLose();

  Ref<GamePlayCore> gamePlay;
  Ref<ChangeSyncLineBaseOnTouch> changeSyncLine;
  Ref<SpriteRenderer> spriteLose, spriteLoseOfPair_;
  Tween wayBack_;
};
