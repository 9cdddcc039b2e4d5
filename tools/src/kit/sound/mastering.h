#pragma once

#include <string>

#include "kit/sound/synth.h"

// What happens to a finished mix: the room, its level, the file.
namespace sound {

inline constexpr double kCommonLoudness = -16;  // of every song, in LUFS
inline constexpr double kHighestPeak = -1;      // decibels

// Adds the sound of the recital room.
void AddRoom(Stereo& mix, float wet);
// The loudness that an ear reports (ITU-R BS.1770), in LUFS; of a stretch where `to` isn't 0.
double LoudnessOf(const Stereo& mix, size_t from = 0, size_t to = 0);
// Turns the level to that loudness and catches the peaks that would come too high.
void Level(Stereo& mix, double loudness);
double PeakOf(const Stereo& mix);  // decibels

// Ogg Vorbis. The same mix gives the same bytes. `quality` goes from 0 to 1.
std::string EncodeOgg(const Stereo& mix, float quality);
Stereo DecodeOgg(const std::string& bytes);

}  // namespace sound
