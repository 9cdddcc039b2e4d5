/*
 * Turns the bytes of a sound file into samples in memory and hands them out as floats.
 * DecodeSoundFile reads the file and looks by its content for a sound that is still held; only if
 * there is none does DecodeSound unpack it, through libsndfile or, where that can't open it, as
 * M4A. An MP3 with gaps is filled first and opened again. Decoded sounds are 16-bit. Read and
 * ReadPlanes give silence for places outside the sound, so callers may ask for any range.
 */
#include "engine/sound/sound_data.h"

#include <sndfile.h>

#include <bit>
#include <deque>
#include <limits>
#include <map>
#include <mutex>

#include "engine/files/files.h"
#include "engine/sound/m4a.h"
#include "engine/sound/mp3_gaps.h"

namespace engine {
namespace {

// No file may unpack to more, however small it is.
constexpr int64_t kMostSamples = int64_t(SoundData::kLongest) * 2 * 48000;
constexpr int kHighestFrequency = 384000;

float ToFloat(int16_t sample) {
  return float(sample) / 32768.0f;
}
float ToFloat(float sample) {
  return sample;
}

// How long a sound may be; 0 for one that isn't taken at all.
int64_t MostFrames(int channels, int frequency) {
  // Checked before the division below, which needs at least one channel.
  if (channels < 1 || channels > SoundData::kMaxChannels || frequency < 1 || frequency > kHighestFrequency)
    return 0;
  // The second limit counts samples, whatever the rate: stereo at 96000 Hz may last only half of
  // kLongest.
  return std::min(int64_t(SoundData::kLongest) * frequency, kMostSamples / channels);
}

// libsndfile reads from anything that behaves like a file.
struct Memory {
  std::string_view bytes;
  sf_count_t at = 0;

  static Memory& Of(void* self) { return *static_cast<Memory*>(self); }
  static SF_VIRTUAL_IO Door() {
    return {
        [](void* self) { return sf_count_t(Of(self).bytes.size()); },
        [](sf_count_t offset, int whence, void* self) {
          Memory& memory = Of(self);
          const sf_count_t size = memory.bytes.size();
          const sf_count_t base = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? memory.at : size;
          // Kept within the bytes, so that what is left for a read can't become negative.
          return memory.at = std::clamp<sf_count_t>(base + offset, 0, size);
        },
        [](void* out, sf_count_t count, void* self) {
          Memory& memory = Of(self);
          // At the end this leaves 0, which tells libsndfile that there is no more.
          count = std::min<sf_count_t>(count, memory.bytes.size() - memory.at);
          std::memcpy(out, memory.bytes.data() + memory.at, count);
          memory.at += count;
          return count;
        },
        [](const void*, sf_count_t, void*) { return sf_count_t(0); },
        [](void* self) { return Of(self).at; },
    };
  }
};

// Rounds to the nearest step, in a form that compilers turn into a few instructions for many samples.
void ToShort(std::span<const float> samples, int16_t* out) {
  // Added to a number this small, it leaves the rounded one in the lowest bits.
  constexpr float kRounds = 12582912;  // 1.5 * 2^23
  // Between 2^23 and 2^24 floats lie 1 apart, so the addition itself rounds. For 0.5 the step is
  // 16384, and the lowest 16 bits of the sum are just that; for a step of -1 they are all set,
  // which is -1 as int16_t.
  for (const float sample : samples) {
    // The comparison is false for NaN as well as for infinity: both become silence.
    const float finite = std::abs(sample) <= std::numeric_limits<float>::max() ? sample : 0;
    const float step = std::min(std::max(finite * 32768.0f, -32768.0f), 32767.0f);
    *out++ = int16_t(std::bit_cast<int32_t>(step + kRounds));
  }
}

}  // namespace

// `frames_` has to be declared ahead of `short_` in the class: members are set in that order, and
// the move empties `samples`.
SoundData::SoundData(int channels, int frequency, std::vector<int16_t> samples, int64_t promised)
    : channels_(channels),
      frequency_(frequency),
      frames_(samples.size() / channels),
      promised_(promised),
      short_(std::move(samples)) {}

SoundData::SoundData(int channels, int frequency, std::vector<float> samples)
    : channels_(channels),
      frequency_(frequency),
      frames_(samples.size() / channels),
      full_(std::move(samples)) {}

// Samples lie in one of two vectors. `use` is called with a pointer to either type, so it has to
// be generic; the choice is made once per call, not per sample.
template <class Use>
void SoundData::WithSamples(Use use) const {
  if (full_.empty()) {
    use(short_.data());
  } else {
    use(full_.data());
  }
}

void SoundData::Read(int64_t first, std::span<float> out) const {
  const int64_t wanted = int64_t(out.size()) / channels_;
  const int64_t from = std::clamp<int64_t>(first, 0, frames_);
  const int64_t to = std::clamp<int64_t>(first + wanted, from, frames_);
  // Silence for what lies before the sound. With `first` at -100 and 256 frames wanted from a
  // sound of 1000, 100 silent frames come first and then frames 0 to 155. Behind the end the count
  // is negative, and fill_n writes nothing.
  float* place = std::fill_n(out.data(), std::min(from - first, wanted) * channels_, 0.0f);
  WithSamples([&](const auto* samples) {
    for (int64_t i = from * channels_; i < to * channels_; ++i) *place++ = ToFloat(samples[i]);
  });
  std::fill(place, out.data() + out.size(), 0.0f);
}

void SoundData::ReadPlanes(int64_t first, int count, bool loop, float* planes, int stride) const {
  WithSamples([&](const auto* samples) {
    for (int done = 0; done < count;) {
      int64_t from = first + done;
      // The remainder of a negative number is negative in C++: -1 in a sound of 1000 frames
      // becomes 999 only by the addition.
      if (loop && frames_ > 0) from = (from % frames_ + frames_) % frames_;
      // As much as lies in one piece: in the sound, or in the silence before or after it.
      const bool inside = from >= 0 && from < frames_;
      // Of 30 frames from 990 on in a sound of 1000, the first piece has 10. The other 20 come
      // from the start in a loop, and are silent otherwise.
      const int64_t piece = inside ? frames_ - from : from < 0 ? -from : count;
      const int part = int(std::min<int64_t>(piece, count - done));
      for (int c = 0; c < channels_; ++c) {
        float* out = planes + c * stride + done;
        if (inside) {
          const auto* in = samples + from * channels_ + c;
          for (int i = 0; i < part; ++i) out[i] = ToFloat(in[i * channels_]);
        } else {
          std::fill_n(out, part, 0.0f);
        }
      }
      done += part;
    }
  });
}

std::shared_ptr<const SoundData> DecodeSound(std::string_view bytes, std::string& error) {
  Memory memory{bytes};
  SF_VIRTUAL_IO door = Memory::Door();
  SF_INFO info{};
  std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open_virtual(&door, SFM_READ, &info, &memory),
                                                   sf_close);
  const bool isMp3 = file && (info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_MPEG;
  const std::string filled = isMp3 ? FillMp3Gaps(bytes) : "";
  if (!filled.empty()) {
    // The open file reads through `memory`, so it is closed before that points to other bytes.
    file.reset();
    memory = {filled};
    info = {};
    file.reset(sf_open_virtual(&door, SFM_READ, &info, &memory));
  }
  if (!file) {
    // The limit goes along, so that the same bounds on channels, rate and length hold for M4A.
    DecodedM4a decoded = DecodeM4a(bytes, MostFrames);
    error = std::move(decoded.error);
    if (!error.empty()) return nullptr;
    return std::make_shared<SoundData>(decoded.channels, decoded.frequency, std::move(decoded.samples));
  }
  const int64_t mostFrames = MostFrames(info.channels, info.samplerate);
  if (mostFrames == 0) {
    error = "unusual channels or rate";
    return nullptr;
  }
  if (info.frames > mostFrames && info.frames != SF_COUNT_MAX) {  // that is: unknown
    error = SoundData::kTooLong;
    return nullptr;
  }
  // Room is reserved for at most 16 frames per byte: a file of 1000 bytes that claims to last for
  // hours gets 16,000 frames, and the vector grows if there really are more.
  std::vector<int16_t> samples;
  // The length in a header is only a hint: it may lie.
  samples.reserve(
      std::clamp<int64_t>(info.frames, 0, std::min<int64_t>(mostFrames, int64_t(bytes.size()) * 16)) *
      info.channels);
  std::vector<float> block(4096 * info.channels);
  std::vector<int16_t> shortBlock(block.size());
  const int64_t promised = info.frames == SF_COUNT_MAX ? 0 : info.frames;
  // A tenth of a second, at 44100 Hz 4411 frames.
  const int step = info.samplerate / 10 + 1;  // over a damaged place
  for (sf_count_t place = 0;;) {
    const sf_count_t read = sf_readf_float(file.get(), block.data(), 4096);
    if (read <= 0) {
      place += step;
      // A failed read before the promised end counts as damage, and reading goes on behind it. At
      // the ordinary end `place` is past `promised` after the step, and the loop stops. Where the
      // length is unknown `promised` is 0, so the first failed read ends it.
      if (place < promised && sf_seek(file.get(), place, SEEK_SET) >= 0) continue;
      break;
    }
    place += read;
    // Checked again while reading, since the header may have named less, and before `samples`
    // grows.
    if (place > mostFrames) {
      error = SoundData::kTooLong;
      return nullptr;
    }
    // Usually this changes nothing. After a failure at frame 8192 with a step of 4411, the next
    // block belongs at 12603, and the frames up to there are filled with zeros.
    samples.resize(size_t((place - read) * info.channels));  // silence where it was damaged
    const size_t count = size_t(read * info.channels);
    ToShort({block.data(), count}, shortBlock.data());
    samples.insert(samples.end(), shortBlock.begin(), shortBlock.begin() + ptrdiff_t(count));
  }
  if (samples.empty()) {
    error = "no sound in it";
    return nullptr;
  }
  return std::make_shared<SoundData>(info.channels, info.samplerate, std::move(samples), promised);
}

namespace {

// The sounds of files that somebody still holds, by their content: what was heard in a menu is there to be
// played.
class HeldSounds {
 public:
  static HeldSounds& Instance() {
    static HeldSounds held;
    return held;
  }
  using Key = std::pair<size_t, size_t>;
  // The map holds weak pointers: a sound that nobody holds any more gives null here and is decoded
  // again.
  std::shared_ptr<const SoundData> Find(Key key) {
    const std::lock_guard lock(mutex_);
    const auto found = sounds_.find(key);
    return found == sounds_.end() ? nullptr : found->second.lock();
  }
  void Remember(Key key, const std::shared_ptr<const SoundData>& sound) {
    const std::lock_guard lock(mutex_);
    // Entries of sounds that are gone would otherwise pile up with each new file.
    std::erase_if(sounds_, [](const auto& held) { return held.second.expired(); });
    sounds_[key] = sound;
  }
  void Keep(const std::shared_ptr<const SoundData>& sound) {
    const std::lock_guard lock(mutex_);
    if (std::ranges::find(kept_, sound) != kept_.end()) return;
    kept_.push_back(sound);
    // The sounds kept longest go first, until the rest fits. One that is larger than the limit by
    // itself goes again at once. Whoever else holds a dropped sound can still use it.
    for (keptSamples_ += SamplesOf(*sound); keptSamples_ > kMostKept; kept_.pop_front())
      keptSamples_ -= SamplesOf(*kept_.front());
  }

  std::atomic<bool> keepsShipped = false;

 private:
  // That is 200 MB.
  static constexpr int64_t kMostKept = 100'000'000;  // samples of two bytes
  static int64_t SamplesOf(const SoundData& sound) { return sound.frames() * sound.channels(); }

  std::mutex mutex_;
  std::deque<std::shared_ptr<const SoundData>> kept_;
  int64_t keptSamples_ = 0;
  std::map<Key, std::weak_ptr<const SoundData>> sounds_;
};

}  // namespace

std::shared_ptr<const SoundData> DecodeSoundFile(const std::string& path, std::string& error) {
  const std::optional<std::string> bytes = ReadFile(path);
  if (!bytes) {
    error = "can't be read";
    return nullptr;
  }
  HeldSounds& held = HeldSounds::Instance();
  // By size and hash of the content, not by path: a copy under another name finds the same sound.
  const HeldSounds::Key key{bytes->size(), std::hash<std::string>()(*bytes)};
  std::shared_ptr<const SoundData> sound = held.Find(key);
  // No lock is held while decoding, so two threads may decode the same file at once; the later one
  // then stands in the map.
  if (!sound && (sound = DecodeSound(*bytes, error))) held.Remember(key, sound);
  // A sound that was found counts here as well as a new one. Keep holds a strong pointer, so it
  // outlasts its last user.
  if (sound && held.keepsShipped && path.starts_with(ContentFolder())) held.Keep(sound);
  return sound;
}

// Holds for files asked for from now on; those decoded before are kept only when they are asked
// for again.
void detail::KeepShippedSounds() {
  HeldSounds::Instance().keepsShipped = true;
}

}  // namespace engine
