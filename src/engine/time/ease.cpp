/*
 * Bends a progress between 0 and 1 along a chosen curve. Apply works out from the place of the
 * value in the enum which family it belongs to and which of the three forms is meant. In knows
 * just the "in" form; the others are made from it by mirroring. The enum therefore has to keep
 * each family together as in, out, both, beginning with InSine.
 */
#include <numbers>

#include "engine/data/describe.h"
#include "engine/time/tween.h"

namespace engine {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

float OutBounce(float t) {
  constexpr float kStrength = 7.5625f, kLength = 2.75f;
  // Each arc is a parabola with its lowest point at `middle`, and ends at 1, where the next one
  // takes over. The second, for example, ends 0.5 / 2.75 past its middle: 0.25 + 0.75 = 1.
  for (const auto [end, middle, height] : {std::array{1 / kLength, 0.0f, 0.0f},
                                           {2 / kLength, 1.5f / kLength, 0.75f},
                                           {2.5f / kLength, 2.25f / kLength, 0.9375f}}) {
    if (t < end) return kStrength * (t - middle) * (t - middle) + height;
  }
  t -= 2.625f / kLength;
  return kStrength * t * t + 0.984375f;
}

// The "in" half of each family, from 0 to 1. Elastic and back swing wider where both halves are joined.
float In(Ease family, float t, bool joined) {
  switch (family) {
    case Ease::InSine: return 1 - std::cos(t * kPi / 2);
    case Ease::InQuad: return t * t;
    case Ease::InCubic: return t * t * t;
    case Ease::InQuart: return t * t * t * t;
    case Ease::InQuint: return t * t * t * t * t;
    // At t = 0 this would be 2^-10, not 0, which is one reason why Apply answers both ends itself.
    case Ease::InExpo: return std::exp2(10 * (t - 1));
    case Ease::InCirc: return 1 - std::sqrt(1 - t * t);
    case Ease::InElastic: {
      const float period = joined ? 0.45f : 0.3f;
      // The wave is shifted by a quarter period, so that the sine is -1 at t = 1 and the result
      // exactly 1 there.
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * kPi / period);
    }
    case Ease::InBack: {
      const float overshoot = joined ? 1.70158f * 1.525f : 1.70158f;
      // Runs below 0 at first, to about -0.1 near t = 0.42 when not joined, so callers can't count
      // on results between 0 and 1.
      return t * t * ((overshoot + 1) * t - overshoot);
    }
    case Ease::InBounce: return 1 - OutBounce(1 - t);
    default: return t;
  }
}

}  // namespace

float Apply(Ease ease, float t) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  if (ease == Ease::Linear) return t;
  // Each family stands as in, out, both.
  const int place = int(ease) - int(Ease::InSine);
  // InOutCubic stands at place 8: 8 / 3 * 3 = 6 is InCubic, and the remainder 2 means both.
  const Ease family = Ease(int(Ease::InSine) + place / 3 * 3);
  switch (place % 3) {
    case 0: return In(family, t, false);
    case 1: return 1 - In(family, 1 - t, false);
    // Each half runs at double pace over half the height, and they meet at 0.5. InOutQuad gives
    // 0.25 / 2 = 0.125 at t = 0.25 and 1 - 0.125 = 0.875 at 0.75.
    default: return t < 0.5f ? In(family, 2 * t, true) / 2 : 1 - In(family, 2 - 2 * t, true) / 2;
  }
}

}  // namespace engine

// A new family needs its three values side by side in the enum, its names here and a case in In,
// without which it runs linearly.
DESCRIBE_ENUM(engine::Ease) {
  using engine::Ease;
  value("Linear", Ease::Linear);
  value("InSine", Ease::InSine);
  value("OutSine", Ease::OutSine);
  value("InOutSine", Ease::InOutSine);
  value("InQuad", Ease::InQuad);
  value("OutQuad", Ease::OutQuad);
  value("InOutQuad", Ease::InOutQuad);
  value("InCubic", Ease::InCubic);
  value("OutCubic", Ease::OutCubic);
  value("InOutCubic", Ease::InOutCubic);
  value("InQuart", Ease::InQuart);
  value("OutQuart", Ease::OutQuart);
  value("InOutQuart", Ease::InOutQuart);
  value("InQuint", Ease::InQuint);
  value("OutQuint", Ease::OutQuint);
  value("InOutQuint", Ease::InOutQuint);
  value("InExpo", Ease::InExpo);
  value("OutExpo", Ease::OutExpo);
  value("InOutExpo", Ease::InOutExpo);
  value("InCirc", Ease::InCirc);
  value("OutCirc", Ease::OutCirc);
  value("InOutCirc", Ease::InOutCirc);
  value("InElastic", Ease::InElastic);
  value("OutElastic", Ease::OutElastic);
  value("InOutElastic", Ease::InOutElastic);
  value("InBack", Ease::InBack);
  value("OutBack", Ease::OutBack);
  value("InOutBack", Ease::InOutBack);
  value("InBounce", Ease::InBounce);
  value("OutBounce", Ease::OutBounce);
  value("InOutBounce", Ease::InOutBounce);
}
