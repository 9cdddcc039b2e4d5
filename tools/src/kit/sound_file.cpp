#include "kit/sound_file.h"

#include <sndfile.h>

namespace {

struct Growing {
  std::string bytes;
  sf_count_t at = 0;

  static Growing& Of(void* self) { return *static_cast<Growing*>(self); }
  static SF_VIRTUAL_IO Door() {
    return {
        [](void* self) { return sf_count_t(Of(self).bytes.size()); },
        [](sf_count_t offset, int whence, void* self) {
          Growing& file = Of(self);
          const sf_count_t base = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? file.at : file.bytes.size();
          return file.at = base + offset;
        },
        [](void* out, sf_count_t count, void* self) {
          Growing& file = Of(self);
          count = std::clamp<sf_count_t>(file.bytes.size() - file.at, 0, count);
          std::memcpy(out, file.bytes.data() + file.at, count);
          file.at += count;
          return count;
        },
        [](const void* in, sf_count_t count, void* self) {
          Growing& file = Of(self);
          file.bytes.resize(std::max<size_t>(file.bytes.size(), file.at + count));
          std::memcpy(file.bytes.data() + file.at, in, count);
          file.at += count;
          return count;
        },
        [](void* self) { return Of(self).at; },
    };
  }
};

int Code(SoundFormat format) {
  switch (format) {
    case SoundFormat::Wav:
      return SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    case SoundFormat::Flac:
      return SF_FORMAT_FLAC | SF_FORMAT_PCM_16;
    case SoundFormat::Ogg:
      return SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    case SoundFormat::Mp3:
      return SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
  }
  return 0;
}

}  // namespace

std::string EncodeSound(std::span<const float> samples, int channels, int frequency, SoundFormat format) {
  Growing out;
  SF_VIRTUAL_IO door = Growing::Door();
  SF_INFO info{};
  info.channels = channels;
  info.samplerate = frequency;
  info.format = Code(format);
  SNDFILE* file = sf_open_virtual(&door, SFM_WRITE, &info, &out);
  if (!file) throw std::runtime_error(sf_strerror(nullptr));
  sf_command(file, SFC_SET_CLIPPING, nullptr, SF_TRUE);
  const sf_count_t frames = samples.size() / channels;
  // In parts: the Vorbis encoder keeps a whole write on its stack.
  sf_count_t written = 0;
  while (written < frames) {
    const sf_count_t part = sf_writef_float(file, samples.data() + written * channels,
                                            std::min<sf_count_t>(4096, frames - written));
    if (part <= 0) break;
    written += part;
  }
  const std::string error = sf_strerror(file);
  sf_close(file);
  if (written < frames) throw std::runtime_error(error);
  return std::move(out.bytes);
}
