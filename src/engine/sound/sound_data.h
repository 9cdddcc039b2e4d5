#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Decoded sound: frames of one sample per channel, at the rate it was made with. What comes from a file is
// kept in 16 bits, what code makes in full. Its samples never change, so every thread may read them.
class SoundData {
 public:
  static constexpr int kMaxChannels = 8;
  static constexpr int kLongest = 15 * 60;  // seconds
  static constexpr const char* kTooLong = "longer than 15 minutes";

  // Interleaved samples; an incomplete last frame is dropped.
  SoundData(int channels, int frequency, std::vector<int16_t> samples, int64_t promised = 0);
  SoundData(int channels, int frequency, std::vector<float> samples);

  int channels() const { return channels_; }
  int frequency() const { return frequency_; }  // frames per second
  int64_t frames() const { return frames_; }
  double Length() const { return double(frames_) / frequency_; }  // seconds
  // What the head of its file says; a damaged file has less. 0 where it says nothing.
  double PromisedLength() const { return double(promised_) / frequency_; }

  // At which everything plays it, for one that is louder or quieter than others. Its samples stay as they
  // are.
  float Volume() const { return volume_; }
  void SetVolume(float volume) const { volume_ = volume; }

  // Interleaved frames from `first` on; silence where there are none.
  void Read(int64_t first, std::span<float> out) const;
  // The same with each channel for itself: channel c begins at planes[c * stride]. With `loop`, the sound
  // repeats in both directions.
  void ReadPlanes(int64_t first, int count, bool loop, float* planes, int stride) const;

 private:
  template <class Use>
  void WithSamples(Use use) const;

  int channels_, frequency_;
  int64_t frames_, promised_ = 0;
  mutable std::atomic<float> volume_ = 1;
  std::vector<int16_t> short_;  // one of the two holds the samples
  std::vector<float> full_;
};

// Decodes OGG, MP3, WAV, FLAC and M4A, told by the content. None, with the reason, for what can't be read,
// holds no sound or lasts over 15 minutes (at 96 kHz half of that). A damaged place is silent, where the
// format lets one read on behind it. From any thread.
std::shared_ptr<const SoundData> DecodeSound(std::string_view bytes, std::string& error);
// A file whose sound somebody still holds isn't decoded again.
std::shared_ptr<const SoundData> DecodeSoundFile(const std::string& path, std::string& error);

namespace detail {
// From now on the last sounds that ship with the game stay in memory: tests start it again and again.
void KeepShippedSounds();
}  // namespace detail

}  // namespace engine
