/*
 * Turns sound files and bytes into clips, with the decoding kept off the main thread where
 * possible. A load on the main thread answers at once with a clip that shares a Coming with a
 * background task; whichever of the two needs the samples first decodes them. A load on another
 * thread decodes on the spot. Decoded samples are shared and never changed: SetData puts new ones
 * in their place.
 */
#include "engine/sound/clip.h"

#include <mutex>

#include "engine/app/log.h"
#include "engine/time/scheduler.h"

namespace engine {

// Read once, by whoever comes first.
struct AudioClip::Coming {
  std::string file;
  std::once_flag once;
  std::shared_ptr<const SoundData> sound;

  const std::shared_ptr<const SoundData>& Read() {
    // A second caller waits here until the first is through, so `sound` is set whenever Read
    // returns.
    std::call_once(once, [this] {
      std::string error;
      sound = DecodeSoundFile(file, error);
      if (sound) return;
      LogError("The sound " + file + " can't be read: " + error);
      // One silent frame on one channel, so that whoever asks gets a sound and never null.
      sound = std::make_shared<SoundData>(1, 44100, std::vector<int16_t>(1));
    });
    return sound;
  }
};

namespace {

// What decode hands to finish: either `coming`, with the work still ahead, or the finished
// `sound`; `error` tells why there is none.
struct DecodedSound {
  std::shared_ptr<const SoundData> sound;
  std::string error;
  std::shared_ptr<AudioClip::Coming> coming;
};

Ref<AudioClip> Finish(std::string_view name, DecodedSound& decoded) {
  if (decoded.sound) return MakeClip(name, std::move(decoded.sound));
  LogError("The sound " + std::string(name) + " can't be read: " + decoded.error);
  return {};
}

const bool clipRegistered = RegisterAssetLoader(
    typeid(AudioClip), {.extensions = {".ogg", ".mp3", ".wav", ".flac"},
                        .decode = [](const std::string& file) -> std::shared_ptr<void> {
                          const auto decoded = std::make_shared<DecodedSound>();
                          if (IsMainThread()) {
                            decoded->coming = std::make_shared<AudioClip::Coming>();
                            decoded->coming->file = file;
                            // The task holds its own share of `coming`, which therefore lasts even
                            // if the clip is dropped before.
                            RunInBackground([coming = decoded->coming] { coming->Read(); });
                            return decoded;
                          }
                          decoded->sound = DecodeSoundFile(file, decoded->error);
                          if (!decoded->sound)
                            LogError("The sound " + file + " can't be read: " + decoded->error);
                          // Here a failure is known in time and there is no clip at all, unlike on
                          // the main thread, where it becomes silence.
                          return decoded->sound ? decoded : nullptr;
                        },
                        .finish = [](std::shared_ptr<void> from) -> std::unique_ptr<Asset> {
                          const DecodedSound& decoded = *std::static_pointer_cast<DecodedSound>(from);
                          return decoded.coming ? std::make_unique<AudioClip>(decoded.coming)
                                                : std::make_unique<AudioClip>(decoded.sound);
                        }});

}  // namespace

const std::shared_ptr<const SoundData>& AudioClip::sound() const {
  // The first call may wait for the decoding. It lets go of `coming_`, so later ones answer
  // straight from `sound_`.
  if (coming_) sound_ = std::exchange(coming_, nullptr)->Read();
  return sound_;
}

bool AudioClip::GetData(std::span<float> samples, int firstFrame) const {
  sound()->Read(firstFrame, samples);
  // Only the start counts: in a clip of 100 frames, 99 is within even if more was asked for, and
  // 100 is not.
  return firstFrame >= 0 && firstFrame < this->samples();
}

bool AudioClip::SetData(std::span<const float> samples, int firstFrame) {
  if (firstFrame < 0 || firstFrame >= this->samples()) return false;
  // Works on a copy, so whoever holds the old samples keeps them unchanged. With 100 stereo frames
  // and a start at 90, writing begins at 180 of 200 values and what goes beyond 20 is cut off.
  std::vector<float> all(size_t(this->samples()) * channels());
  sound()->Read(0, all);
  const size_t start = size_t(firstFrame) * channels();
  std::copy_n(samples.begin(), std::min(samples.size(), all.size() - start), all.begin() + start);
  sound_ = std::make_shared<SoundData>(channels(), frequency(), std::move(all));
  return true;
}

AudioClip& MakeClip(std::string_view name, std::shared_ptr<const SoundData> sound) {
  auto clip = std::make_unique<AudioClip>(std::move(sound));
  clip->name = name;
  return KeepAsset(std::move(clip));
}

AudioClip& MakeClip(std::string_view name, int frames, int channels, int frequency) {
  channels = std::clamp(channels, 1, SoundData::kMaxChannels);
  std::vector<float> silence(size_t(std::max(frames, 0)) * channels);
  return MakeClip(name, std::make_shared<SoundData>(channels, std::max(frequency, 1), std::move(silence)));
}

void DecodeClipLater(std::string name, std::string bytes, std::function<void(Ref<AudioClip>)> done,
                     Ref<Tracked> owner) {
  // Shared by both steps: the background one fills it, and the one after it makes the clip and
  // calls `done`.
  const auto decoded = std::make_shared<DecodedSound>();
  RunInBackground(
      [bytes = std::move(bytes), decoded] { decoded->sound = DecodeSound(bytes, decoded->error); },
      [name = std::move(name), decoded, done = std::move(done)] { done(Finish(name, *decoded)); },
      std::move(owner));
}

}  // namespace engine
