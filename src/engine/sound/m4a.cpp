/*
 * Decodes a compressed sound that lies in memory into interleaved 16-bit samples with FFmpeg.
 * AvMemory plays the part of the file, the demuxer cuts it into packets, the codec turns these
 * into frames, and AddFrame converts and appends each one. The first frame settles channels and
 * rate for the whole sound. FreeAv gives each FFmpeg object its own way of being freed, so every
 * early return cleans up through the owners.
 */
#include "engine/sound/m4a.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
}

#include "engine/sound/sound_data.h"

namespace engine {
namespace {

// A file may name others, and addresses. It gets none: only these formats, from memory alone.
constexpr const char* kFormats = "mov,mp4,m4a,3gp,3g2,mj2,aac";
constexpr const char* kCodecs = "aac,alac";
constexpr int kDoorSize = 1 << 15;

struct AvMemory {
  std::string_view bytes;
  int64_t at = 0;

  static int Read(void* self, uint8_t* out, int count) {
    AvMemory& memory = *static_cast<AvMemory*>(self);
    const int64_t size = int64_t(memory.bytes.size());
    count = int(std::min<int64_t>(count, size - memory.at));
    // FFmpeg wants the end told by this code and not by a count of 0. With 100 bytes left and
    // 32768 asked for, the 100 come first and the end with the next call.
    if (count <= 0) return AVERROR_EOF;
    std::memcpy(out, memory.bytes.data() + memory.at, size_t(count));
    memory.at += count;
    return count;
  }
  static int64_t Seek(void* self, int64_t offset, int whence) {
    AvMemory& memory = *static_cast<AvMemory*>(self);
    const int64_t size = int64_t(memory.bytes.size());
    // This flag only asks for the size; the position must not move.
    if (whence & AVSEEK_SIZE) return size;
    whence &= ~AVSEEK_FORCE;
    const int64_t to = offset + (whence == SEEK_SET ? 0 : whence == SEEK_CUR ? memory.at : size);
    // The very end is a valid position: the next Read reports the end of the file.
    return to < 0 || to > size ? AVERROR(EINVAL) : memory.at = to;
  }
};

struct FreeAv {
  void operator()(AVIOContext* door) const {
    // The context doesn't free its buffer, and FFmpeg may have replaced the one it was given, so
    // the present one is taken from the context before that goes.
    av_freep(&door->buffer);
    avio_context_free(&door);
  }
  void operator()(AVFormatContext* file) const { avformat_close_input(&file); }
  void operator()(AVCodecContext* codec) const { avcodec_free_context(&codec); }
  void operator()(AVPacket* packet) const { av_packet_free(&packet); }
  void operator()(AVFrame* frame) const { av_frame_free(&frame); }
  void operator()(SwrContext* converter) const { swr_free(&converter); }
};
template <class T>
using AvOwner = std::unique_ptr<T, FreeAv>;

std::string AvError(int code) {
  char text[AV_ERROR_MAX_STRING_SIZE];
  return av_make_error_string(text, sizeof text, code);
}

// Adds the frame's samples as 16 bits.
bool AddFrame(AVFrame& frame, AvOwner<SwrContext>& converter, std::vector<int16_t>& samples) {
  // Made from the first frame and kept for the rest. Only the sample format changes, not the rate,
  // so as many frames come out as go in.
  if (!converter) {
    SwrContext* made = nullptr;
    if (swr_alloc_set_opts2(&made, &frame.ch_layout, AV_SAMPLE_FMT_S16, frame.sample_rate, &frame.ch_layout,
                            AVSampleFormat(frame.format), frame.sample_rate, 0, nullptr) < 0)
      return false;
    // Owned before it is initialised, so that a failure there frees it as well.
    converter.reset(made);
    if (swr_init(made) < 0) return false;
  }
  const size_t before = samples.size(),
               added = size_t(frame.nb_samples) * size_t(frame.ch_layout.nb_channels);
  // A stereo frame of 1024 samples per channel adds 2048 values. If the conversion fails they stay
  // in the vector, but the caller then drops the whole result.
  samples.resize(before + added);
  auto* out = reinterpret_cast<uint8_t*>(samples.data() + before);
  return swr_convert(converter.get(), &out, frame.nb_samples,
                     const_cast<const uint8_t**>(frame.extended_data), frame.nb_samples) == frame.nb_samples;
}

}  // namespace

DecodedM4a DecodeM4a(std::string_view bytes, int64_t (*mostFrames)(int channels, int frequency)) {
  av_log_set_level(AV_LOG_QUIET);
  const auto fail = [](std::string why) { return DecodedM4a{.error = std::move(why)}; };
  AvMemory memory{bytes};
  // The door points to `memory` and the file uses the door, so they are declared in this order and
  // destroyed in reverse.
  const AvOwner<AVIOContext> door(avio_alloc_context(static_cast<unsigned char*>(av_malloc(kDoorSize)),
                                                     kDoorSize, 0, &memory, AvMemory::Read, nullptr,
                                                     AvMemory::Seek));
  AVFormatContext* opened = avformat_alloc_context();
  opened->pb = door.get();
  AVDictionary* options = nullptr;
  av_dict_set(&options, "format_whitelist", kFormats, 0);
  av_dict_set(&options, "codec_whitelist", kCodecs, 0);
  av_dict_set(&options, "protocol_whitelist", "none", 0);
  // On failure this call frees the context itself, so the owner takes it only afterwards.
  const int fault = avformat_open_input(&opened, nullptr, nullptr, &options);
  av_dict_free(&options);
  if (fault < 0) return fail(AvError(fault));
  const AvOwner<AVFormatContext> file(opened);
  if (avformat_find_stream_info(opened, nullptr) < 0) return fail("damaged");
  const AVCodec* decoder = nullptr;
  const int stream = av_find_best_stream(opened, AVMEDIA_TYPE_AUDIO, -1, -1, &decoder, 0);
  if (stream < 0) return fail("no sound in it");
  const AvOwner<AVCodecContext> codec(avcodec_alloc_context3(decoder));
  codec->thread_count = 1;
  if (avcodec_parameters_to_context(codec.get(), opened->streams[stream]->codecpar) < 0 ||
      avcodec_open2(codec.get(), decoder, nullptr) < 0)
    return fail("damaged");

  DecodedM4a decoded;
  AvOwner<SwrContext> converter;
  const AvOwner<AVPacket> packet(av_packet_alloc());
  const AvOwner<AVFrame> frame(av_frame_alloc());
  // Runs once more after the last packet: the null packet makes the codec hand out the frames it
  // still holds.
  for (bool isMore = true; isMore;) {
    isMore = av_read_frame(opened, packet.get()) >= 0;
    // A damaged packet is left out.
    if (!isMore) avcodec_send_packet(codec.get(), nullptr);
    else if (packet->stream_index == stream) avcodec_send_packet(codec.get(), packet.get());
    av_packet_unref(packet.get());
    // One packet may give no frame or several. All are fetched, else the codec could refuse the
    // next packet.
    while (avcodec_receive_frame(codec.get(), frame.get()) >= 0) {
      const int channels = frame->ch_layout.nb_channels;
      if (!converter) {
        decoded.channels = channels;
        decoded.frequency = frame->sample_rate;
      }
      const int64_t most = mostFrames(channels, frame->sample_rate);
      if (channels != decoded.channels || frame->sample_rate != decoded.frequency || most == 0)
        return fail("unusual channels or rate");
      // Checked before the samples are added, so an overlong file stops early: 8192 stereo values
      // are 4096 frames, and 1024 more make 5120 to compare with the limit.
      if (int64_t(decoded.samples.size()) / channels + frame->nb_samples > most)
        return fail(SoundData::kTooLong);
      if (!AddFrame(*frame, converter, decoded.samples)) return fail("damaged");
    }
  }
  if (decoded.samples.empty()) decoded.error = "no sound in it";
  return decoded;
}

}  // namespace engine
