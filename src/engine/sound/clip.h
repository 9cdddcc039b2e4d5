#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/files/resources.h"
#include "engine/sound/sound_data.h"

namespace engine {

// A sound that sources play. Its samples are interleaved, from -1 to 1, at the rate of the file it came from.
// LoadResource answers at once and lets the file be decoded in the background; whoever asks for the sound
// before that waits for it. One that can't be read is a moment of silence then.
class AudioClip : public Asset {
 public:
  struct Coming;
  explicit AudioClip(std::shared_ptr<const SoundData> sound) : sound_(std::move(sound)) {}
  explicit AudioClip(std::shared_ptr<Coming> coming) : coming_(std::move(coming)) {}

  int samples() const { return int(sound()->frames()); }  // of each channel
  int channels() const { return sound()->channels(); }
  int frequency() const { return sound()->frequency(); }
  float length() const { return float(sound()->Length()); }  // seconds

  // Both begin at a frame and answer whether anything lay within the clip. What plays already goes on with
  // the samples that it began with.
  bool GetData(std::span<float> samples, int firstFrame = 0) const;
  bool SetData(std::span<const float> samples, int firstFrame = 0);

  const std::shared_ptr<const SoundData>& sound() const;

 private:
  mutable std::shared_ptr<const SoundData> sound_;
  mutable std::shared_ptr<Coming> coming_;  // until it is there
};

// A silent clip, to be filled; or one from samples.
AudioClip& MakeClip(std::string_view name, int frames, int channels, int frequency);
AudioClip& MakeClip(std::string_view name, std::shared_ptr<const SoundData> sound);
// From a file's bytes (OGG, MP3, WAV, FLAC, M4A; the content tells): `done` gets the clip in a later frame,
// or none when they can't be read, which is logged.
void DecodeClipLater(std::string name, std::string bytes, std::function<void(Ref<AudioClip>)> done,
                     Ref<Tracked> owner = {});

}  // namespace engine
