#pragma once

#include "kit/songs/score.h"
#include "kit/sound/synth.h"

namespace songs {

// The song as music that begins again after so many seconds without a seam: what still sounds then is heard
// over the beginning.
sound::Stereo PlayLoop(const Song& song, double seconds);

}  // namespace songs
