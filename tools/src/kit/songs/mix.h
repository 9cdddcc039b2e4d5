#pragma once

#include <string>

#include "kit/songs/score.h"
#include "kit/sound/synth.h"

namespace songs {

// A song played, before the room and the encoder.
struct Mix {
  sound::Stereo melody, rest;
  // The slowest attack of a charted note, in milliseconds, and whose it is.
  double slowestAttack = 0;
  std::string slowestPart;
};
Mix Play(const Song& song);
// Only a click for each note of the chart.
sound::Stereo PlayClicks(const Song& song);
// With the room and at its level, as Ogg Vorbis.
std::string MakeSound(const Mix& mix);

}  // namespace songs
