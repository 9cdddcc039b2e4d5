#pragma once

#include <memory>
#include <vector>

namespace engine {

class Mixer;

// The mixer of the running app. It plays on the system's sound device; without one it runs silently at the
// same pace, so that everything goes on.
Mixer& mixer();

// In a headless app nothing plays by itself: each frame mixes exactly as much time as has passed. Tests may
// have whole buffers of that many frames instead, as a device asks for them (0: exactly the time again), and
// keep the samples.
void SetTestBuffers(int frames);
// All stereo samples from the first call on, at the mixer's rate.
std::vector<float>& RecordedSound();

}  // namespace engine
