#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/sound/loudness.h"
#include "kit/sound/synth.h"

// What happens to a finished mix: the room, its level, the file.
namespace sound {

using engine::kCommonLoudness;
using engine::kHighestPeak;

// Adds the sound of the recital room.
void AddRoom(Stereo& mix, float wet);

using engine::EarPower;
using engine::LoudnessOf;
// Of a mix or a stretch of it.
double LoudnessOf(const Stereo& mix, size_t from = 0, size_t to = 0);
// That of the loudest 0.4 s. What is shorter has silence around it.
double LoudestOf(std::span<const double> steps);
double LoudestOf(const Stereo& mix);

// Turns the level to that loudness and catches the peaks that would come too high.
void Level(Stereo& mix, double loudness);
double PeakOf(const Stereo& mix);  // decibels

// Ogg Vorbis. The same mix gives the same bytes. `quality` goes from 0 to 1.
std::string EncodeOgg(const Stereo& mix, float quality);
Stereo DecodeOgg(const std::string& bytes);

}  // namespace sound
