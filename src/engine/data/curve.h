#pragma once

#include <vector>

#include "engine/data/math.h"

namespace engine {

// A value over time through keys with tangents. Before the first key and after the last it stands still.
struct Curve {
  struct Key {
    float time = 0, value = 0, inTangent = 0, outTangent = 0;
    friend bool operator==(const Key&, const Key&) = default;
  };
  std::vector<Key> keys;

  float At(float time) const;  // 0 without keys
  static Curve Line(float fromTime, float fromValue, float toTime, float toValue);
  friend bool operator==(const Curve&, const Curve&) = default;
};

// Colours and opacities at places from 0 to 1, each blended on its own.
struct Gradient {
  struct ColourKey {
    float place = 0;
    Colour colour;  // its alpha isn't used
    friend bool operator==(const ColourKey&, const ColourKey&) = default;
  };
  struct AlphaKey {
    float place = 0, alpha = 1;
    friend bool operator==(const AlphaKey&, const AlphaKey&) = default;
  };
  std::vector<ColourKey> colours;
  std::vector<AlphaKey> alphas;

  Colour At(float place) const;  // white without keys
  friend bool operator==(const Gradient&, const Gradient&) = default;
};

}  // namespace engine
