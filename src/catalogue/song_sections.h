#pragma once

#include <vector>

// A song has sections that start at given seconds of its chart, each with a speed of its own. In the sound a
// section of speed 1.15 passes 1.15 times as fast, so what follows it comes sooner there.

// Where the sections start in the sound: one value for each speed.
std::vector<float> ScaledSectionStarts(const std::vector<float>& starts, const std::vector<float>& speeds);
