#pragma once

#include <span>

namespace engine {

// Keeps a stereo sum within full scale. What fits passes untouched. A louder moment turns the whole down at
// once, exactly as far as it takes, and the level comes back slowly, so that waves keep their shape.
class Limiter {
 public:
  explicit Limiter(int rate);
  void Apply(std::span<float> stereo);

 private:
  int holdFrames_, held_ = 0;
  float gain_ = 1, release_;
};

}  // namespace engine
