/*
 * Assigns a random cell of a picture sheet to each live particle, without repeats until the sheet
 * is used up. The particles must exist before RandomUniqueCovers is called, as it reaches only
 * those present.
 */
#include "presentation/loading/unique_small_surround_covers.h"

#include "engine/data/describe.h"
#include "engine/data/random.h"

DESCRIBE(UniqueSmallSurroundCovers) {
  field("_smallCoversSystem", &UniqueSmallSurroundCovers::_smallCoversSystem).Required();
}

void UniqueSmallSurroundCovers::OnCreated() {
  constexpr float kCorners = 0.16f;  // share of a cover
  if (!_smallCoversSystem) return;
  _smallCoversSystem->material = Material::Make(Shader::Rounded);
  _smallCoversSystem->material->SetFloat("_Radius", kCorners);
}

void UniqueSmallSurroundCovers::RandomUniqueCovers() {
  _existingCells.clear();
  for (Particle& cover : _smallCoversSystem->particles()) {
    const auto [column, row] = GetRandomUniqueCell();
    cover.custom = {float(column), float(row)};
  }
}

UniqueSmallSurroundCovers::Cell UniqueSmallSurroundCovers::GetRandomUniqueCell() {
  const int columns = _smallCoversSystem->tilesX, rows = _smallCoversSystem->tilesY;
  // On a sheet of 3 by 2 the seventh cover starts a new round. Without this the loop below would
  // find no free cell and never end.
  if (int(_existingCells.size()) >= columns * rows) _existingCells.clear();  // all are out: they repeat
  while (true) {
    const Cell cell{Dice().Range(0, columns), Dice().Range(0, rows)};
    if (_existingCells.insert(cell).second) return cell;
  }
}
