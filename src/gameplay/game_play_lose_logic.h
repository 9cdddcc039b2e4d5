#pragma once

#include "gameplay/game_play_core.h"

// Knows where a lost run goes on.
class GamePlayLoseLogic : public Cantrel::SingletonMono<GamePlayLoseLogic> {
  DESCRIBED;

 public:
  TileBase* GetLowestTile() const;  // that is still to be played; none when there is none
  // With it all others of its row.
  std::vector<Ref<TileBase>> GetDualLowestTile() const;

  void OnCreated() override { Instance(); }

 private:
  static bool IsPlayable(const Ref<TileBase>& tile) { return tile && !tile->isHit && !tile->IsRed(); }

  Ref<GamePlayCore> gamePlay;
};
