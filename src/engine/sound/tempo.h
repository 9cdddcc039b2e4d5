#pragma once

namespace engine {

class AudioClip;

// The whole tempo, from 60 to 400 beats a minute, that fits the clip best; -1 without a clip. It takes a
// tenth of a second for a long song, and may run on a worker thread.
int MeasureTempo(const AudioClip* clip);
class SoundData;
int MeasureTempo(const SoundData& sound);

}  // namespace engine
