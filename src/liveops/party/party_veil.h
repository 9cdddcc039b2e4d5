#pragma once

#include "engine/data/math.h"
#include "engine/draw/sprite.h"

// What keeps a party readable, whatever its file says: light letters stand on all of its colours and
// pictures.
namespace LiveOp::PartySystem {

// How opaque `ink` has to lie over a picture.
enum class Letters { All, IvoryAlone };
float VeilOver(const engine::Sprite& picture, Letters letters = Letters::All);
// A party's colour, darker where letters stand on it, and lighter where it is that of letters.
engine::Colour BehindLetters(engine::Colour colour);
engine::Colour OfLetters(engine::Colour colour);

}  // namespace LiveOp::PartySystem
