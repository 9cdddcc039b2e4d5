#pragma once

#include "kit/songs/notation.h"
#include "kit/songs/score.h"

namespace songs {

// A chord as named over a lead sheet: C, F#m7, Bb/D, Gsus4, B7b9, Adim. None for another text.
bool ReadChord(std::string_view name, Chord& chord);

// Chords share their bar evenly, or by the lengths they state. Their places are in units of the passage. One
// without tones is a rest.
struct PlacedChord {
  double at, length;
  Chord chord;
};
std::vector<PlacedChord> ReadHarmony(const std::vector<Line>& lines, Bars& bars, Complaints& complaints);

// The figure of that name for bars of so many quarters: broken, arpeggio, waltz, stride, pulse, pad, bass.
// Other texts are figures themselves.
std::string FigureOf(std::string_view name, double quarters);

// Plays a figure through the chords. Bass notes lie in the octave from `lowest`, the others in the next one.
std::vector<Written> PlayFigure(const std::vector<Written>& figure, const std::vector<PlacedChord>& harmony,
                                const Bars& bars, int lowest, bool ring, int velocity);

}  // namespace songs
