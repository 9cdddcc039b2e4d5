#include "engine/sound/mp3_gaps.h"

#include <algorithm>
#include <cstdint>
#include <vector>

namespace engine {
namespace {

constexpr int64_t kMostLost = 50'000;  // frames, some 20 minutes: what a file says of itself may be wrong

uint32_t NumberAt(std::string_view bytes, size_t at) {
  uint32_t number = 0;
  for (size_t i = 0; i < 4; ++i) number = number << 8 | (at + i < bytes.size() ? uint8_t(bytes[at + i]) : 0);
  return number;
}

// The head of a frame, some 26 ms of sound.
struct Mp3Frame {
  uint32_t head = 0;
  size_t size = 0;  // 0: there is none

  Mp3Frame() = default;
  explicit Mp3Frame(uint32_t head) : head(head) {
    constexpr int kRates[2][15] = {{0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},
                                   {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320}};
    constexpr int kFrequencies[] = {44100, 48000, 32000};
    const uint32_t version = head >> 19 & 3, layer = head >> 17 & 3, rate = head >> 12 & 15,
                   frequency = head >> 10 & 3;
    if (head >> 21 != 0x7ff || version == 1 || layer != 1 || rate == 0 || rate == 15 || frequency == 3)
      return;
    const int hertz = kFrequencies[frequency] >> (version == 3 ? 0 : version == 2 ? 1 : 2);
    size = size_t((IsFirstVersion() ? 144'000 : 72'000) * kRates[IsFirstVersion()][rate] / hertz) +
           (head >> 9 & 1);
  }

  bool IsFirstVersion() const { return (head >> 19 & 3) == 3; }
  bool IsMono() const { return (head >> 6 & 3) == 3; }
  // All frames of a file have the same version, layer, frequency and number of channels.
  bool IsLike(const Mp3Frame& other) const {
    return size && ((head ^ other.head) & 0xfffe0c00) == 0 && IsMono() == other.IsMono();
  }
  // Behind the head, and a checksum, it says how its sound is packed.
  size_t PlanAt() const { return head >> 16 & 1 ? 4 : 6; }
  size_t PlanSize() const { return IsFirstVersion() ? (IsMono() ? 17 : 32) : IsMono() ? 9 : 17; }
  // One with an empty plan, and no checksum. It is as large as the others: some readers tell the length by
  // that.
  std::string Silence() const {
    const Mp3Frame silent((head & ~0x200u) | 0x10000);
    std::string bytes(silent.size, '\0');
    for (size_t i = 0; i < 4; ++i) bytes[i] = char(silent.head >> (24 - 8 * i));
    return bytes;
  }
};

Mp3Frame FrameAt(std::string_view bytes, size_t at) {
  return Mp3Frame(NumberAt(bytes, at));
}

// Notes about the song, which may stand between two parts of it.
size_t SkipNotes(std::string_view bytes, size_t at) {
  for (;;) {
    const std::string_view left = bytes.substr(std::min(at, bytes.size()));
    if (left.starts_with("ID3") && left.size() > 10) {
      const uint32_t size = NumberAt(left, 6);
      at +=
          10 + ((size >> 24 & 127) << 21 | (size >> 16 & 127) << 14 | (size >> 8 & 127) << 7 | (size & 127));
    } else if (left.starts_with("TAG")) {
      at += 128;
    } else {
      return at;
    }
  }
}

// Frames that follow one another.
struct Run {
  size_t begin = 0, last = 0, end = 0;
  int64_t frames = 0;
};

// Frames behind a gap also take sound from those before it: they are silent, too.
void AddBehindGap(std::string& out, std::string_view bytes, const Run& run) {
  size_t room = 0;  // so many bytes of packed sound lie between the gap and this frame
  for (size_t at = run.begin; at < run.end;) {
    const Mp3Frame frame = FrameAt(bytes, at);
    if (!frame.size) return void(out += bytes.substr(at, run.end - at));  // notes between them
    const size_t plan = frame.PlanAt();
    const uint32_t packed = NumberAt(bytes, at + plan);
    const size_t reachesBack = frame.IsFirstVersion() ? packed >> 23 : packed >> 24;
    if (reachesBack <= room) return void(out += bytes.substr(at, run.end - at));
    std::string silent(bytes.substr(at, frame.size));
    std::fill_n(silent.begin() + ptrdiff_t(plan), std::min(frame.PlanSize(), silent.size() - plan), '\0');
    out += silent;
    room += frame.size - std::min(frame.size, plan + frame.PlanSize());
    at += frame.size;
  }
}

}  // namespace

std::string FillMp3Gaps(std::string_view bytes) {
  std::vector<Run> runs;
  Mp3Frame first;
  bool isCut = false;  // in its last frame
  for (size_t at = SkipNotes(bytes, 0); at + 4 < bytes.size();) {
    // By chance a frame can seem to begin anywhere, but not two in a row.
    Mp3Frame frame = FrameAt(bytes, at);
    const Mp3Frame& kind = first.size ? first : frame;
    if (!frame.IsLike(kind) || !FrameAt(bytes, at + frame.size).IsLike(kind)) {
      ++at;
      continue;
    }
    if (!first.size) first = frame;
    Run run{.begin = at};
    for (; frame.IsLike(first); frame = FrameAt(bytes, at)) {
      isCut = at + frame.size > bytes.size();
      if (isCut) break;
      run.last = at;
      run.end = at + frame.size;
      at = SkipNotes(bytes, run.end);
      ++run.frames;
    }
    runs.push_back(run);
    if (isCut) break;
  }
  if (runs.size() < 2) return "";

  // The last frame before a gap has lost its end.
  int64_t frames = 0;
  size_t kept = 0, lost = 0;
  for (size_t i = 0; i < runs.size(); ++i) {
    if (i + 1 < runs.size()) {
      runs[i].end = runs[i].last;
      --runs[i].frames;
      lost += runs[i + 1].begin - runs[i].end;
    }
    frames += runs[i].frames;
    kept += runs[i].end - runs[i].begin;
  }
  // Most files say in a frame of its own how many there are.
  double lostFrames = frames > 0 ? double(lost) * double(frames) / double(kept) : 0;
  const size_t info = runs[0].begin + first.PlanAt() + first.PlanSize();
  const std::string_view mark = bytes.substr(std::min(info, bytes.size()), 4);
  if ((mark == "Xing" || mark == "Info") && NumberAt(bytes, info + 4) & 1 && !isCut) {
    const int64_t all = int64_t(NumberAt(bytes, info + 8)) + 1;
    if (all > frames && all - frames < kMostLost) lostFrames = double(all - frames);
  }

  std::string filled(bytes.substr(0, runs[0].end));
  const std::string silence = first.Silence();
  double due = 0;
  for (size_t i = 1; i < runs.size(); ++i) {
    due += lostFrames * double(runs[i].begin - runs[i - 1].end) / double(lost);
    for (; due >= 0.5; due -= 1) filled += silence;
    AddBehindGap(filled, bytes, runs[i]);
  }
  return filled;
}

}  // namespace engine
