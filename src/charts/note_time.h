#pragma once

#include <vector>

// The place in the song's sound (`timeAppearScaleApplied`) of what the chart has at `seconds`. The lists are
// the song's section starts, their speeds, and the starts as ScaledSectionStarts gives them. Whoever makes a
// song's sound and whoever plays its tiles both ask here.
float ScaledNoteTime(float seconds, const std::vector<float>& starts, const std::vector<float>& speeds,
                     const std::vector<float>& scaledStarts);
