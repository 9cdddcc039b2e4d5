#pragma once

#include "engine/draw/texture.h"

namespace engine {

// How light a colour is to the eye, from 0 to 1.
float GreyOf(Colour colour);
// The same for the light parts of a picture: a small moon doesn't count, a sky does. It is measured as the
// picture is decoded.
float GreyOfLight(const Texture& texture);

}  // namespace engine
