/*
 * Keeps a slow disk from holding up the audio thread. Take copies a buffer and its marks into two
 * rings, and a thread of the recorder's own empties them about every 50 ms into a 16-bit WAV file
 * and a text. In each ring Take alone moves `written` and the writer alone moves `read`, so no
 * lock is needed. The header is written anew after each turn, so that it fits the samples so far.
 */
#include "engine/sound/recorder.h"

#include <chrono>
#include <cmath>
#include <stdexcept>

namespace engine {
namespace {

constexpr int kRoomSeconds = 4;
constexpr size_t kWaitingMarks = 4096;
constexpr auto kPause = std::chrono::milliseconds(50);

std::FILE* Open(const std::string& path) {
  std::FILE* const file = std::fopen(path.c_str(), "wb");
  if (!file) throw std::runtime_error(path + " can't be written");
  return file;
}
std::string WithoutEnding(const std::string& path) {
  return path.ends_with(".wav") ? path.substr(0, path.size() - 4) : path;
}

}  // namespace

// At 48000 Hz the ring holds 384,000 floats, which are four seconds of stereo.
SoundRecorder::SoundRecorder(const std::string& path, int rate)
    : rate_(rate), samples_(size_t(2 * rate * kRoomSeconds)), marks_(kWaitingMarks) {
  sound_ = Open(path);
  text_ = Open(WithoutEnding(path) + ".txt");
  WriteHeader();
  // Last, because the thread writes to both files at once.
  writer_ = std::thread([this] { Run(); });
}

// Run takes one more turn after it has seen `quit_`, so the files may be closed only after the
// join.
SoundRecorder::~SoundRecorder() {
  quit_ = true;
  writer_.join();
  std::fclose(sound_);
  std::fclose(text_);
}

// ---- The audio thread

void SoundRecorder::Take(std::span<const float> stereo, std::span<const SoundMark> marks, int64_t end) {
  const int64_t frames = int64_t(stereo.size() / 2);
  // A buffer and its marks are left out together. `taken_` doesn't grow then, so later marks still
  // fit the samples in the file.
  if (samples_.Room() < stereo.size() || marks_.Room() < marks.size()) {
    lost_ += frames;
    return;
  }
  for (SoundMark mark : marks) {
    // With 1000 frames taken, a buffer of 256 and `end` at 9256, a mark at 9100 becomes 1100.
    mark.frame += taken_ + frames - end;  // as the file counts them
    marks_.Put(mark);
    ++marks_.written;
  }
  taken_ += frames;
  const size_t first = samples_.written;
  for (size_t i = 0; i < stereo.size(); ++i) samples_.items[(first + i) % samples_.items.size()] = stereo[i];
  // Moved only after all samples are in place: the writer reads up to here.
  samples_.written = first + stereo.size();
}

// ---- The writer's

void SoundRecorder::Run() {
  while (!quit_) {
    WriteWhatCame();
    std::this_thread::sleep_for(kPause);
  }
  WriteWhatCame();
}

std::string SoundRecorder::Line(double time, const SoundMark& mark) {
  char line[300];
  int length = std::snprintf(line, sizeof line, "%.3f %s %.200s volume %.3g speed %.4g at %.3f", time,
                             mark.begins ? "begins" : "ends", mark.name ? mark.name->c_str() : "?",
                             mark.volume, mark.speed, mark.place);
  if (mark.fell >= 0)
    length += std::snprintf(line + length, sizeof line - size_t(length), " fell %.3f", mark.fell);
  return std::string(line, size_t(length));
}

void SoundRecorder::WriteWhatCame() {
  for (; marks_.read != marks_.written; ++marks_.read) {
    const SoundMark& mark = marks_.items[marks_.read % marks_.items.size()];
    std::fprintf(text_, "%s\n", Line(double(mark.frame) / rate_, mark).c_str());
  }
  // Read once, so that what is told and what is remembered agree even if more is lost meanwhile.
  if (const int64_t lost = lost_; lost != toldLost_) {
    std::fprintf(text_, "# %lld frames are missing here: the disk was slow\n", (long long)(lost - toldLost_));
    toldLost_ = lost;
  }
  std::fflush(text_);

  int16_t part[4096];
  while (samples_.read != samples_.written) {
    const size_t count = std::min(samples_.written - samples_.read, std::size(part));
    for (size_t i = 0; i < count; ++i) {
      const float sample = samples_.items[(samples_.read + i) % samples_.items.size()];
      // Without the clamp a sample of 1.5 would become about 49150, which doesn't fit into 16
      // bits.
      part[i] = int16_t(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767));
    }
    std::fwrite(part, sizeof *part, count, sound_);
    samples_.read += count;
    frames_ += int64_t(count / 2);
  }
  WriteHeader();
}

void SoundRecorder::WriteHeader() {
  struct {
    char riff[4] = {'R', 'I', 'F', 'F'};
    uint32_t size;
    char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    uint32_t formatSize = 16;
    uint16_t pcm = 1, channels = 2;
    uint32_t rate, bytesPerSecond;
    uint16_t frameSize = 4, bits = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    uint32_t dataSize;
  } header;
  static_assert(sizeof header == 44);
  // The format has 32 bits for a size. The limit leaves room for the 36 added below; at 48000 Hz
  // it is reached after some 6.2 hours.
  header.dataSize = uint32_t(std::min<int64_t>(frames_ * 4, UINT32_MAX - 36));
  header.size = header.dataSize + 36;
  header.rate = uint32_t(rate_);
  header.bytesPerSecond = header.rate * 4;
  std::fseek(sound_, 0, SEEK_SET);
  std::fwrite(&header, sizeof header, 1, sound_);
  // Back to the end, or the next samples would overwrite the first ones.
  std::fseek(sound_, 0, SEEK_END);
  std::fflush(sound_);
}

}  // namespace engine
