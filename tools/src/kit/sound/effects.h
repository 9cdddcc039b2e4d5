#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "kit/sound/synth.h"

// The short sounds of the interface and the play, written as notes.
//
//   starCrownShow loud=-21
//     celesta velocity=70   0:C6:.1 .06:E6:.1 .12:G6:.5
//     air level=-18         0:C5>C7:.3
//
// A line at the margin begins a sound. Below it stands a voice a line: an instrument of the soundfont,
// "sine", or "air" (noise around a pitch), then its notes as START:PITCH:SECONDS. "C4>G4" glides, sine and
// air only.
namespace sound {

struct Tone {
  double start = 0, length = 0;
  double from = 60, to = 60;  // MIDI pitches
};

struct Voice {
  const Instrument* instrument = nullptr;  // none: one of the two that are made here
  bool isAir = false;
  double level = 0;  // decibels
  int velocity = 80;
  double attack = 0.002, release = 0;  // seconds; a release of 0 is the instrument's own
  double pan = 0;
  std::vector<Tone> tones;
};

struct Effect {
  std::string name;
  double loud = -20;  // its loudest 0.4 s, in LUFS
  double room = 0.1;
  double length = 0;  // seconds; 0 is as long as it sounds
  // What sounds on past the end is heard at the beginning, so that it can be repeated without a seam.
  bool loops = false;
  std::vector<Voice> voices;
};

// Throws std::runtime_error with "file:line: ..." for what it can't read.
std::vector<Effect> ReadEffects(const std::string& file, std::string_view text);
Stereo Play(const Effect& effect);
// The level of a stretch as the game measures its clips, in decibels.
double AverageLevel(const Stereo& mix, double from, double to);

}  // namespace sound
