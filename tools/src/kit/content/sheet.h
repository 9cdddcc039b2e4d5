#pragma once

#include <vector>

#include "kit/content/picture.h"

namespace kit {

// Pictures of one size in rows without gaps, for effects that pick one by its place.
Pixels Grid(const std::vector<Picture>& pictures, int columns);

// A small picture of a room into which a tile falls, or of one of them alone.
Pixels ThemeIcon(const Pixels* room, const Pixels* tile);

// All pictures side by side in cells of that size, each with its name, to be looked at. Smaller ones keep
// their size. `back`, where given, is drawn behind them all, filling the sheet.
Pixels Sheet(const std::vector<Picture>& pictures, int columns, int cellWidth, int cellHeight,
             const Picture* back);

}  // namespace kit
