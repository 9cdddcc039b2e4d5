#pragma once

namespace engine {

// How many frames around a place it takes to tell the sound at that place.
constexpr int kFramesBefore = 7;
constexpr int kFramesAfter = 8;

// Reads sound at another rate: `out` gets `frames` interleaved frames, from the place `at` in steps of
// `step`. Channel c lies at planes[c * stride]; around each place read there are kFramesBefore and
// kFramesAfter frames. Neither allocates nor waits.
void Resample(const float* planes, int stride, int channels, double at, double step, float* out, int frames);

}  // namespace engine
