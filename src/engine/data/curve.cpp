/*
 * Evaluates curves as cubic pieces and gradients as straight blends between neighbouring keys,
 * which must be in ascending order. Both deal with places at or beyond the end keys first, so
 * KeyBefore only gets one strictly between them.
 */
#include "engine/data/curve.h"

namespace engine {
namespace {

// The place of the last key that isn't beyond `at`, between the first and the last but one.
template <class Keys, class Place>
size_t KeyBefore(const Keys& keys, float at, Place place) {
  // Leaves out both end keys, so that the answer always has a key after it. With keys at 0, 1 and
  // 2, a place of 1.5 gives index 1.
  const auto after = std::upper_bound(keys.begin() + 1, keys.end() - 1, at,
                                      [place](float at, const auto& key) { return at < key.*place; });
  return after - keys.begin() - 1;
}

template <class Keys, class Place>
auto Blend(const Keys& keys, float at, Place place, auto value) {
  if (at <= keys.front().*place) return keys.front().*value;
  if (at >= keys.back().*place) return keys.back().*value;
  const size_t i = KeyBefore(keys, at, place);
  const float length = keys[i + 1].*place - keys[i].*place;
  // Of several inner keys at one place KeyBefore finds the last, so the blend jumps there.
  return Lerp(keys[i].*value, keys[i + 1].*value, length > 0 ? (at - keys[i].*place) / length : 1);
}

}  // namespace

float Curve::At(float time) const {
  if (keys.empty()) return 0;
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  const size_t i = KeyBefore(keys, time, &Key::time);
  const Key &a = keys[i], &b = keys[i + 1];
  const float length = b.time - a.time;
  if (length <= 0) return b.value;
  // An endless tangent makes a step.
  if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;
  // Cubic Hermite: tangents are slopes per unit of time, hence the length. From 0 to 10 over 2
  // with slopes of 5, the middle is 0.125 * 2 * 5 + 0.5 * 10 - 0.125 * 2 * 5 = 5.
  const float t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.outTangent +
         (3 * t2 - 2 * t3) * b.value + (t3 - t2) * length * b.inTangent;
}

Curve Curve::Line(float fromTime, float fromValue, float toTime, float toValue) {
  // The same slope at both ends makes the cubic straight; 0 avoids a division by zero.
  const float slope = toTime == fromTime ? 0 : (toValue - fromValue) / (toTime - fromTime);
  return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}

Colour Gradient::At(float place) const {
  Colour colour = colours.empty() ? Colour() : Blend(colours, place, &ColourKey::place, &ColourKey::colour);
  colour.a = alphas.empty() ? 1 : Blend(alphas, place, &AlphaKey::place, &AlphaKey::alpha);
  return colour;
}

}  // namespace engine
