#pragma once

#include <memory>
#include <string>
#include <vector>

namespace engine {

class Mixer;
struct SoundMark;

// The mixer of the running app. It plays on the system's sound device; without one it runs silently at the
// same pace, so that everything goes on.
Mixer& mixer();

// In a headless app nothing plays by itself: each frame mixes exactly as much time as has passed. Tests may
// have whole buffers of that many frames instead, as a device asks for them (0: exactly the time again), and
// keep the samples.
void SetTestBuffers(int frames);
// All stereo samples from the first call on, at the mixer's rate; and what began or ended to sound, by the
// frame among them.
std::vector<float>& RecordedSound();
std::vector<SoundMark>& RecordedMarks();

// Writes into that WAV file what is heard from now on. Throws std::runtime_error where that can't be written.
void RecordSound(const std::string& path);

// All sound fades within a buffer and stands still, or goes on from there.
void SuspendSound(bool suspended);

}  // namespace engine
