/*
 * Scales a stereo buffer by one gain that drops at once, holds for a twentieth of a second and
 * then creeps back to 1; gain and hold carry over to the next buffer.
 */
#include "engine/sound/limiter.h"

namespace engine {

Limiter::Limiter(int rate) : holdFrames_(rate / 20), release_(1 - std::exp(-1 / (0.15f * rate))) {}

void Limiter::Apply(std::span<float> stereo) {
  if (gain_ == 1) {
    float peak = 0;
    for (float sample : stereo) peak = std::max(peak, std::abs(sample));
    if (peak <= 1) return;
  }
  for (size_t i = 0; i + 1 < stereo.size(); i += 2) {
    const float peak = std::max(std::abs(stereo[i]), std::abs(stereo[i + 1]));
    if (peak * gain_ > 1) {
      // A peak of 2 gives a gain of 0.5, for both channels alike.
      gain_ = 1 / peak;
      held_ = holdFrames_;
    } else if (held_ > 0) {
      --held_;
    } else if (gain_ < 1) {
      gain_ += (1 - gain_) * release_;
      if (gain_ > 0.9999f) gain_ = 1;
      if (peak * gain_ > 1) gain_ = 1 / peak;
    }
    for (size_t c = i; c < i + 2; ++c) stereo[c] = std::clamp(stereo[c] * gain_, -1.0f, 1.0f);
  }
}

}  // namespace engine
