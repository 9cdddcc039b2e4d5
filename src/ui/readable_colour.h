#pragma once

#include <algorithm>
#include <cmath>

#include "engine/data/colour.h"
#include "engine/draw/picture_light.h"

// A colour as it is seen through to the one behind it.
inline engine::Colour Over(engine::Colour behind, engine::Colour colour) {
  const auto part = [&colour](float from, float to) { return from + (to - from) * colour.a; };
  return {part(behind.r, colour.r), part(behind.g, colour.g), part(behind.b, colour.b), 1};
}

// The letters' own colour where it can be read on that ground, else the one of `ink` and `ivory` that can.
inline engine::Colour ReadableOn(engine::Colour ground, engine::Colour letters) {
  const auto contrast = [&ground](engine::Colour colour) {
    const float a = std::pow(engine::GreyOf(ground), 2.2f), b = std::pow(engine::GreyOf(colour), 2.2f);
    return (std::max(a, b) + 0.05f) / (std::min(a, b) + 0.05f);
  };
  if (contrast(letters) >= 4.5f) return letters;
  const engine::Colour ink = *engine::ParseColour("ink"), ivory = *engine::ParseColour("ivory");
  return contrast(ink) > contrast(ivory) ? ink : ivory;
}
