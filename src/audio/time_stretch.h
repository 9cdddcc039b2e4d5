#pragma once

#include <span>

// Time-scale modification, hop by hop, of one signal at a time. Samples are interleaved. TSM_Processing may
// run on the audio thread and allocates nothing; nothing else may be called meanwhile.

// Prepares for a signal; its first `window` frames prime the work.
void TSM_Init(std::span<const float> signal, float speed, float sampleRate, int channels, int window,
              int hop);
// Takes one hop and answers how many samples it wrote, at most as many as there is room for.
int TSM_Processing(std::span<const float> hop, std::span<float> out, float speed);
// Converts to another rate. `out` then shows the result, which stays until FreeMemory.
int ResampleMulti(std::span<const float> in, std::span<const float>& out, float fromRate, float toRate,
                  int channels);
void FreeMemory();
