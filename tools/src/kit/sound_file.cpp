/*
 * Turns interleaved float samples into the bytes of a sound file, all in memory. EncodeSound sends
 * M4A to FFmpeg's libraries and the other formats to libsndfile, which writes through callbacks
 * into a growing string. ConvertSound decodes with the engine and hands the samples to
 * EncodeSound. Failures that are noticed come out as std::runtime_error.
 */
#include "kit/sound_file.h"

#include <sndfile.h>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include "engine/sound/sound_data.h"

namespace {

// A file in memory with one position for reading and writing. libsndfile holds a bare pointer to
// it, so it must stay in place until the sound file is closed.
struct Growing {
  std::string bytes;
  sf_count_t at = 0;

  static Growing& Of(void* self) { return *static_cast<Growing*>(self); }
  // The order is that of SF_VIRTUAL_IO's fields: length, seek, read, write, tell.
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
          // At or past the end this gives 0 bytes, never a negative count.
          count = std::clamp<sf_count_t>(file.bytes.size() - file.at, 0, count);
          std::memcpy(out, file.bytes.data() + file.at, count);
          file.at += count;
          return count;
        },
        [](const void* in, sf_count_t count, void* self) {
          Growing& file = Of(self);
          // Only ever grows. A format may go back to correct its header: 4 bytes written at place
          // 4 of 1000 leave the size at 1000. A gap after a seek past the end is filled with
          // zeros.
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
    case SoundFormat::Wav: return SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    case SoundFormat::Flac: return SF_FORMAT_FLAC | SF_FORMAT_PCM_16;
    case SoundFormat::Ogg: return SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    case SoundFormat::Opus: return SF_FORMAT_OGG | SF_FORMAT_OPUS;
    // Gives 0, which is no format. EncodeSound branches off before it would ask for this one.
    case SoundFormat::M4a: break;  // not by this library
    case SoundFormat::Mp3: return SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
  }
  return 0;
}

// AAC with 128 kbit/s.
std::string EncodeM4a(std::span<const float> samples, int channels, int frequency) {
  const auto need = [](int result) {
    if (result < 0) throw std::runtime_error("the M4A can't be written");
  };
  AVFormatContext* file = nullptr;
  av_log_set_level(AV_LOG_ERROR);
  // FFmpeg's name for the M4A container.
  need(avformat_alloc_output_context2(&file, nullptr, "ipod", nullptr));
  need(avio_open_dyn_buf(&file->pb));
  AVStream* stream = avformat_new_stream(file, nullptr);
  AVCodecContext* codec = avcodec_alloc_context3(avcodec_find_encoder(AV_CODEC_ID_AAC));
  // Planar floats, as FFmpeg's AAC encoder wants them: each channel has its own row.
  codec->sample_fmt = AV_SAMPLE_FMT_FLTP;
  codec->sample_rate = frequency;
  codec->bit_rate = 128000;
  // The container keeps the encoder's setup in its own header, not in the packets. The flag must
  // be set before the codec is opened.
  codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
  av_channel_layout_default(&codec->ch_layout, channels);
  need(avcodec_open2(codec, nullptr, nullptr));
  need(avcodec_parameters_from_context(stream->codecpar, codec));
  // One tick per sample is only a wish. Writing the header may change it, which is why the packets
  // are rescaled below.
  stream->time_base = {1, frequency};
  need(avformat_write_header(file, nullptr));
  AVPacket* packet = av_packet_alloc();
  AVFrame* frame = av_frame_alloc();
  const int64_t frames = int64_t(samples.size()) / channels;
  // Includes the end, so that one round is always the last. With a frame size of 1024, 2048 frames
  // take a third, empty round, while 1500 end with a round of 476.
  for (int64_t from = 0; from <= frames; from += codec->frame_size) {
    frame->nb_samples = int(std::min<int64_t>(codec->frame_size, frames - from));
    frame->format = codec->sample_fmt;
    frame->pts = from;
    if (frame->nb_samples > 0) {
      need(av_channel_layout_copy(&frame->ch_layout, &codec->ch_layout));
      need(av_frame_get_buffer(frame, 0));
      // In stereo, i = 5 is the third sample of the right channel: row 1, place 2.
      for (int i = 0; i < frame->nb_samples * channels; ++i)
        reinterpret_cast<float*>(frame->data[i % channels])[i / channels] =
            samples[size_t(from * channels + i)];
    }
    const bool isLast = from + codec->frame_size > frames;
    if (frame->nb_samples > 0) need(avcodec_send_frame(codec, frame));
    // A null frame asks for everything the encoder still holds back; without it the end of the
    // sound would be missing.
    if (isLast) need(avcodec_send_frame(codec, nullptr));
    // Packets don't match frames one to one, so this takes what is ready until the encoder wants
    // more.
    while (avcodec_receive_packet(codec, packet) >= 0) {
      av_packet_rescale_ts(packet, codec->time_base, stream->time_base);
      need(av_interleaved_write_frame(file, packet));
    }
    // Lets go of this round's samples, so that the next can attach a buffer of its own.
    av_frame_unref(frame);
  }
  need(av_write_trailer(file));
  uint8_t* bytes = nullptr;
  // The buffer now belongs to this function, which copies it and frees it with FFmpeg's own call.
  const int size = avio_close_dyn_buf(file->pb, &bytes);
  std::string written(reinterpret_cast<char*>(bytes), size_t(size));
  av_free(bytes);
  av_frame_free(&frame);
  av_packet_free(&packet);
  avcodec_free_context(&codec);
  avformat_free_context(file);
  return written;
}

}  // namespace

std::string EncodeSound(std::span<const float> samples, int channels, int frequency, SoundFormat format) {
  if (format == SoundFormat::M4a) return EncodeM4a(samples, channels, frequency);
  Growing out;
  SF_VIRTUAL_IO door = Growing::Door();
  SF_INFO info{};
  info.channels = channels;
  info.samplerate = frequency;
  info.format = Code(format);
  SNDFILE* file = sf_open_virtual(&door, SFM_WRITE, &info, &out);
  // Without a file, this is the reason why the last opening failed.
  if (!file) throw std::runtime_error(sf_strerror(nullptr));
  // Samples beyond full scale stay at the limit instead of wrapping round to the other sign in 16
  // bits.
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
  // The reason has to be fetched before closing, which destroys the handle.
  const std::string error = sf_strerror(file);
  // Closing writes what is still outstanding, so the bytes are complete only after it.
  sf_close(file);
  if (written < frames) throw std::runtime_error(error);
  return std::move(out.bytes);
}

// Channels and frequency stay as they are. If the new format can't take them, EncodeSound throws.
std::string ConvertSound(std::string_view bytes, SoundFormat format) {
  std::string error;
  const auto sound = engine::DecodeSound(bytes, error);
  if (!sound) throw std::runtime_error(error);
  std::vector<float> samples(size_t(sound->frames()) * size_t(sound->channels()));
  sound->Read(0, samples);
  return EncodeSound(samples, sound->channels(), sound->frequency(), format);
}
