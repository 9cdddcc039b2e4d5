/*
 * Renders a song as a seamless loop by folding what sounds past its end back over its beginning.
 */
#include "kit/songs/loop.h"

#include <cmath>

#include "kit/songs/mix.h"
#include "kit/sound/mastering.h"

namespace songs {
namespace {

constexpr float kRoom = 0.2f;

}  // namespace

sound::Stereo PlayLoop(const Song& song, double seconds) {
  const Mix mix = Play(song);
  const size_t frames = size_t(std::lround(seconds * sound::kRate));
  // Two seconds more leave space for the room to die away.
  sound::Stereo sum(std::max(mix.rest.size(), frames) + 2 * sound::kRate);
  for (size_t i = 0; i < mix.rest.size(); ++i) {
    sum.left[i] = mix.melody.left[i] + mix.rest.left[i];
    sum.right[i] = mix.melody.right[i] + mix.rest.right[i];
  }
  sound::AddRoom(sum, kRoom);
  // The modulo wraps a long tail round as often as needed; frames must not be 0.
  for (size_t i = frames; i < sum.size(); ++i) {
    sum.left[i % frames] += sum.left[i];
    sum.right[i % frames] += sum.right[i];
  }
  sum.left.resize(frames);
  sum.right.resize(frames);
  sound::Level(sum, sound::kCommonLoudness);
  return sum;
}

}  // namespace songs
