/*
 * Takes a finished stereo mix at kRate through its last steps: it adds reverberation, measures
 * loudness and peaks, sets the level, and turns the mix into Ogg Vorbis bytes and back. AddRoom
 * and Level change the mix in place and keep its length. Level belongs after AddRoom, since a tail
 * added later would raise peaks that the limiter has already caught. The measuring functions leave
 * the mix as it is, and Level relies on one of them to find its gain. Encoding and decoding work
 * wholly in memory.
 */
#include "kit/sound/mastering.h"

#include <sndfile.h>
#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <deque>
#include <stdexcept>

namespace sound {
namespace {

// The floor of 1e-9 makes silence -180 decibels instead of minus infinity.
double ToDecibels(double strength) {
  return 20 * std::log10(std::max(strength, 1e-9));
}
double FromDecibels(double level) {
  return std::pow(10, level / 20);
}

// Eight delays that feed each other: an even, dense tail without a pitch of its own.
class Room {
 public:
  Room() {
    // In frames, from about 32 to 93 ms. They are primes, so the echoes of different lines seldom
    // fall together and no pitch stands out.
    constexpr size_t kLengths[] = {1559, 1907, 2269, 2633, 3011, 3469, 3917, 4451};
    constexpr double kSeconds = 1.7;  // until the tail is 60 decibels lower
    for (size_t i = 0; i < lines_.size(); ++i) {
      lines_[i].resize(kLengths[i]);
      // Sixty decibels are a factor of 1000, hence 10^-3 over kSeconds, and each line takes its
      // share for one pass. The shortest gets about 0.88 and the longest 0.69, so all fade equally
      // fast despite their lengths.
      gains_[i] = float(std::pow(10, -3.0 * double(kLengths[i]) / kRate / kSeconds));
    }
  }
  void Step(float left, float right, float& outLeft, float& outRight) {
    std::array<float, 8> out;
    float sum = 0;
    for (size_t i = 0; i < 8; ++i) {
      // High notes die first, as in any room with people in it.
      dull_[i] += 0.55f * (lines_[i][at_[i]] - dull_[i]);
      out[i] = dull_[i] * gains_[i];
      sum += out[i];
    }
    // A quarter is twice the mean of eight. Taking it from every line spreads the sound without
    // changing its energy: a lone 1 becomes 0.75 in its own line and -0.25 in the seven others,
    // and the squares still add up to 1. So only the gains and the dulling make the tail fade; a
    // larger factor could make it grow.
    sum *= 0.25f;
    for (size_t i = 0; i < 8; ++i) {
      // The new value takes the place of the one just read, so it comes back after the line's
      // whole length.
      lines_[i][at_[i]] = out[i] - sum + (i % 2 ? right : left);
      if (++at_[i] == lines_[i].size()) at_[i] = 0;
    }
    outLeft = out[0] - out[2] + out[4] - out[6];
    outRight = out[1] - out[3] + out[5] - out[7];
  }

 private:
  std::array<std::vector<float>, 8> lines_;
  std::array<float, 8> gains_, dull_{};
  std::array<size_t, 8> at_{};
};

}  // namespace

// The tail ends with the mix. A last note that should ring out needs enough silence after it.
void AddRoom(Stereo& mix, float wet) {
  constexpr size_t kDistance = kRate / 50;  // until the walls answer
  Room room;
  // Rings of 960 frames, or 20 ms. A place is read before it is written, so it yields the input of
  // 960 frames ago, and zeros at first.
  std::vector<float> pastLeft(kDistance), pastRight(kDistance);
  float lowLeft = 0, lowRight = 0;
  for (size_t i = 0; i < mix.size(); ++i) {
    size_t at = i % kDistance;
    // Without the lowest notes the tail stays clear.
    lowLeft += 0.025f * (pastLeft[at] - lowLeft);
    lowRight += 0.025f * (pastRight[at] - lowRight);
    float left, right;
    room.Step(pastLeft[at] - lowLeft, pastRight[at] - lowRight, left, right);
    // Keep the dry sound before the tail is added below. Otherwise the room would hear its own
    // answer and feed on it.
    pastLeft[at] = mix.left[i], pastRight[at] = mix.right[i];
    mix.left[i] += wet * left;
    mix.right[i] += wet * right;
  }
}

double LoudnessOf(const Stereo& mix, size_t from, size_t to) {
  // Zero for `to` means the end of the mix. Bounds beyond the end are drawn in, which leaves an
  // empty stretch at worst.
  to = to ? std::min(to, mix.size()) : mix.size();
  from = std::min(from, to);
  EarPower power;
  power.Add(mix.left.data() + from, mix.right.data() + from, to - from);
  return LoudnessOf(power.steps());
}

double LoudestOf(std::span<const double> steps) {
  constexpr size_t kBlock = 40;
  double sum = 0, most = 0;
  for (size_t i = 0; i < steps.size(); ++i) {
    // A running sum over the last 40 steps. It is divided by 40 even while fewer have come: ten
    // steps of 0.8 alone count as 0.2.
    sum += steps[i] - (i < kBlock ? 0 : steps[i - kBlock]);
    most = std::max(most, sum / kBlock);
  }
  return LoudnessOf(most);
}

double LoudestOf(const Stereo& mix) {
  EarPower power;
  power.Add(mix.left.data(), mix.right.data(), mix.size());
  const std::vector<float> silence(kRate / 100);
  power.Add(silence.data(), silence.data(), silence.size());  // its last, begun step
  return LoudestOf(power.steps());
}

void Level(Stereo& mix, double loudness) {
  constexpr size_t kReach = kRate / 200;  // the limiter closes and opens over this many frames
  // A little lower than allowed: the encoder rounds peaks up.
  const float highest = float(FromDecibels(kHighestPeak - 0.9));
  // The limiter takes some loudness away. The second pass measures what is left, makes up for it
  // and limits again.
  for (int pass = 0; pass < 2; ++pass) {
    float gain = float(FromDecibels(loudness - LoudnessOf(mix)));
    // The factor for frame i stands at i + kReach. The ones on both sides let the windows reach
    // past the ends of the mix.
    std::vector<float> needed(mix.size() + 2 * kReach, 1);
    for (size_t i = 0; i < mix.size(); ++i) {
      float peak = std::max(std::abs(mix.left[i] *= gain), std::abs(mix.right[i] *= gain));
      if (peak > highest) needed[i + kReach] = highest / peak;
    }
    // The lowest of the frames around, then their mean: a smooth curve that never lets a peak through.
    std::deque<size_t> lowest;
    std::vector<float> held(needed.size());
    for (size_t i = 0; i < needed.size(); ++i) {
      while (!lowest.empty() && needed[lowest.back()] >= needed[i]) lowest.pop_back();
      // The queue holds places whose factors rise from front to back, so the front is the lowest
      // of the last kReach + 1. Each place enters and leaves at most once, which keeps this
      // linear.
      lowest.push_back(i);
      if (lowest.front() + kReach < i) lowest.pop_front();
      held[i] = needed[lowest.front()];
    }
    // In double, because rounding errors of a running sum would pile up over a long mix.
    double sum = 0;
    // For frame i the mean covers held[i + kReach] up to held[i + 2 * kReach - 1]. Each of these
    // windows includes the frame's own factor, so their mean can't exceed it. The gain also begins
    // to fall before the peak arrives.
    for (size_t i = 0; i < kReach; ++i) sum += held[i + kReach];
    for (size_t i = 0; i < mix.size(); ++i) {
      float open = float(sum / kReach);
      mix.left[i] *= open;
      mix.right[i] *= open;
      if (i + 2 * kReach < held.size()) sum += double(held[i + 2 * kReach]) - held[i + kReach];
    }
  }
}

// Looks at the samples alone, not at the curve between them.
double PeakOf(const Stereo& mix) {
  float peak = 0;
  for (size_t i = 0; i < mix.size(); ++i)
    peak = std::max({peak, std::abs(mix.left[i]), std::abs(mix.right[i])});
  return ToDecibels(peak);
}

std::string EncodeOgg(const Stereo& mix, float quality) {
  std::string out;
  vorbis_info info;
  vorbis_comment comment;
  vorbis_dsp_state state;
  vorbis_block block;
  ogg_stream_state stream;
  vorbis_info_init(&info);
  if (vorbis_encode_init_vbr(&info, 2, kRate, quality) != 0)
    throw std::runtime_error("the encoder doesn't start");
  vorbis_comment_init(&comment);
  vorbis_analysis_init(&state, &info);
  vorbis_block_init(&state, &block);
  ogg_stream_init(&stream, 1);  // a fixed number, so that equal sounds are equal files

  ogg_page page;
  auto add = [&] {
    // The page points into the stream's own memory, which later calls reuse, so it is copied at
    // once.
    out.append(reinterpret_cast<char*>(page.header), size_t(page.header_len));
    out.append(reinterpret_cast<char*>(page.body), size_t(page.body_len));
  };
  // The three header packets go first and are flushed, because Vorbis in Ogg wants the sound to
  // begin on a fresh page.
  ogg_packet packets[3];
  vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
  for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
  while (ogg_stream_flush(&stream, &page)) add();

  constexpr size_t kChunk = 4096;
  // The end is included so that one round is always short. 8192 frames give rounds of 4096, 4096
  // and 0, and an empty mix gives a single round of 0.
  for (size_t at = 0; at <= mix.size(); at += kChunk) {
    size_t count = std::min(kChunk, mix.size() - at);
    if (count > 0) {
      float** buffer = vorbis_analysis_buffer(&state, int(count));
      std::memcpy(buffer[0], &mix.left[at], count * sizeof(float));
      std::memcpy(buffer[1], &mix.right[at], count * sizeof(float));
      vorbis_analysis_wrote(&state, int(count));
    }
    // Zero frames tell the encoder that the sound is over. It then gives out what it held back and
    // marks the last packet.
    if (count < kChunk) vorbis_analysis_wrote(&state, 0);
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      ogg_packet packet;
      while (vorbis_bitrate_flushpacket(&state, &packet)) {
        ogg_stream_packetin(&stream, &packet);
        while (ogg_stream_pageout(&stream, &page)) add();
      }
    }
  }
  while (ogg_stream_flush(&stream, &page)) add();
  // In the reverse order of the setup, since the later objects refer to the earlier ones.
  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&state);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  return out;
}

Stereo DecodeOgg(const std::string& bytes) {
  struct Source {
    const std::string& bytes;
    sf_count_t at = 0;
  } source{bytes};
  SF_VIRTUAL_IO io;
  // The library takes plain function pointers, so these lambdas capture nothing and get the source
  // through the void pointer.
  io.get_filelen = [](void* s) { return sf_count_t(static_cast<Source*>(s)->bytes.size()); };
  io.seek = [](sf_count_t to, int whence, void* s) {
    auto* source = static_cast<Source*>(s);
    source->at = to + (whence == SEEK_CUR   ? source->at
                       : whence == SEEK_END ? sf_count_t(source->bytes.size())
                                            : 0);
    return source->at;
  };
  io.read = [](void* to, sf_count_t count, void* s) {
    auto* source = static_cast<Source*>(s);
    count = std::min(count, sf_count_t(source->bytes.size()) - source->at);
    std::memcpy(to, source->bytes.data() + source->at, size_t(count));
    source->at += count;
    return count;
  };
  io.write = [](const void*, sf_count_t, void*) { return sf_count_t(0); };
  io.tell = [](void* s) { return static_cast<Source*>(s)->at; };
  SF_INFO info{};
  SNDFILE* file = sf_open_virtual(&io, SFM_READ, &info, &source);
  if (!file || info.channels != 2) throw std::runtime_error("this sound can't be decoded");
  std::vector<float> samples(size_t(info.frames) * 2);
  // The header's count is only a promise; the mix gets the length that could really be read.
  size_t frames = size_t(std::max<sf_count_t>(0, sf_readf_float(file, samples.data(), info.frames)));
  sf_close(file);
  Stereo mix(frames);
  for (size_t i = 0; i < frames; ++i) mix.left[i] = samples[2 * i], mix.right[i] = samples[2 * i + 1];
  return mix;
}

}  // namespace sound
