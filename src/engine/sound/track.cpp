#include "engine/sound/track.h"

namespace engine {

namespace {
// Ready in advance: longer than any buffer, and than the worker's pause between two rounds.
constexpr double kStretchedAhead = 0.25;
}  // namespace

static std::unique_ptr<StretchedSound> Stretch(const Track::Start& start, int rate) {
  if (std::abs(start.pitch - 1) < 1e-4) return nullptr;
  // The pitch turns with the speed at which stretched frames are read; the stretching makes up for it.
  StretchedSound::Plan plan;
  plan.from = std::fmod(start.seconds * start.sound->frequency(), double(start.sound->frames()));
  plan.tempo = 1 / start.pitch;
  plan.step = double(start.speed) * start.pitch * start.sound->frequency() / rate;
  plan.loop = start.loop;
  return std::make_unique<StretchedSound>(start.sound, plan, int(rate * kStretchedAhead));
}

Track::Track(Start start, int rate)
    : sound(start.sound),
      stretched(Stretch(start, rate)),
      filter(start.filter),
      fadeIn(start.fadeIn),
      goesOn(start.goesOn),
      until(start.until * start.sound->frequency()),
      name(start.name),
      volume(start.volume),
      speed(start.speed),
      loop(start.loop),
      fadeOut(start.fadeOut),
      line(start.seconds),
      place(std::round(start.seconds * start.sound->frequency())),  // so its samples needn't be bent
      delay(start.delay),
      previous(std::move(start.previous)) {
  if (goesOn) line.Follow(previous->line);
}

}  // namespace engine
