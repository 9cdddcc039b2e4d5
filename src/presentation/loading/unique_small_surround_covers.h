#pragma once

#include <set>

#include "engine/draw/particles.h"
#include "game.h"

// Gives each of the small covers around the large one a picture of its own.
class UniqueSmallSurroundCovers : public Component {
  DESCRIBED;

 public:
  void TrySetActive(bool isActive) { object().SetActive(isActive); }
  void RandomUniqueCovers();
  void OnCreated() override;

 private:
  using Cell = std::pair<int, int>;  // column and row of the sheet
  Cell GetRandomUniqueCell();

  Ref<ParticleSystem> _smallCoversSystem;  // shows of its sheet what its particles say
  std::set<Cell> _existingCells;           // given out in this draw
};
