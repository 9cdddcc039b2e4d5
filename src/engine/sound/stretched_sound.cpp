/*
 * Stretches a sound and resamples it into a ring that another thread empties. Fill calls Make
 * until enough lies ready; Make reads from a window of stretched frames, which Stretch refills
 * from the sound. The threads share the ring through two counters: made_ is written only by the
 * filling side, taken_ only by Take.
 */
#include "engine/sound/stretched_sound.h"

#include "engine/sound/resample.h"

namespace engine {
namespace {
constexpr int kBlock = 512;     // frames read, stretched and made at a time
constexpr int kWindow = 16384;  // frames: room for a step of 32
}  // namespace

// The window starts with kFramesBefore silent frames, so the resampler can look behind the first
// one. With the step held to 30, a Make of 256 frames spans 255 * 30 = 7650 window frames, which
// fits beside the undropped half.
StretchedSound::StretchedSound(std::shared_ptr<const SoundData> sound, Plan plan, int room)
    : sound_(std::move(sound)),
      stretcher_(sound_->channels(), sound_->frequency(), plan.tempo),
      step_(std::min(plan.step, 30.0)),
      loop_(plan.loop),
      next_(int64_t(plan.from)),
      window_(size_t(kWindow) * sound_->channels()),
      block_(size_t(kBlock) * sound_->channels()),
      windowFrames_(kFramesBefore),
      at_(kFramesBefore),
      ring_(size_t(room) * sound_->channels()),
      room_(room) {}

bool StretchedSound::Stretch() {
  const int channels = sound_->channels();
  // Drop what has been read, so that there is room.
  const int drop = std::min(int(at_) - kFramesBefore, windowFrames_);
  // The last kFramesBefore frames before at_ stay for the resampler. Waiting for half a window
  // keeps the moves rare.
  if (drop >= kWindow / 2) {
    for (int c = 0; c < channels; ++c) {
      float* plane = window_.data() + size_t(c) * kWindow;
      std::copy(plane + drop, plane + windowFrames_, plane);
    }
    windowFrames_ -= drop;
    at_ -= drop;
  }
  while (stretcher_.Ready() == 0) {
    if (finished_) return false;
    if (!loop_ && next_ >= sound_->frames()) {
      stretcher_.Finish();
      finished_ = true;
      continue;
    }
    // Blocks are cut at the sound's end: at 900 of 1000 frames, 100 are read, and a loop then goes
    // on at 0.
    const int64_t place = loop_ ? next_ % sound_->frames() : next_;
    const int count = int(std::min<int64_t>(kBlock, sound_->frames() - place));
    sound_->Read(place, {block_.data(), size_t(count) * channels});
    stretcher_.Put(block_.data(), count);
    next_ = place + count;
  }
  const int got = stretcher_.Take(block_.data(), std::min(kBlock, kWindow - windowFrames_));
  for (int c = 0; c < channels; ++c) {
    float* plane = window_.data() + size_t(c) * kWindow + windowFrames_;
    for (int i = 0; i < got; ++i) plane[i] = block_[i * channels + c];
  }
  windowFrames_ += got;
  return true;
}

void StretchedSound::Make(int frames) {
  const int channels = sound_->channels();
  const int64_t made = made_.load(std::memory_order_relaxed);
  const int start = int(made % room_);
  // One run never wraps: with room for 1000 and 2900 made, it starts at 900 and makes at most 100;
  // Fill asks for the rest.
  frames = std::min(frames, room_ - start);
  float* out = ring_.data() + size_t(start) * channels;
  const bool untouched = std::abs(step_ - 1) < 1e-6;
  const int needed = kFramesAfter + 1;
  while (int(at_ + (frames - 1) * step_) + needed > windowFrames_) {
    if (Stretch()) continue;
    // The last frames, with silence after them.
    frames = std::min(frames, int(std::ceil((windowFrames_ - at_) / step_)));
    // With 25 frames left and a step of 2, ceil(12.5) = 13 frames still come.
    if (frames <= 0) {
      ended_.store(true, std::memory_order_release);
      return;
    }
    // windowFrames_ isn't raised, so this silence never counts as sound.
    for (int c = 0; c < channels; ++c) {
      std::fill_n(window_.data() + size_t(c) * kWindow + windowFrames_,
                  std::min(needed, kWindow - windowFrames_), 0.0f);
    }
    break;
  }
  if (untouched) {
    for (int i = 0; i < frames; ++i) {
      for (int c = 0; c < channels; ++c) *out++ = window_[size_t(c) * kWindow + int(at_) + i];
    }
    at_ += frames;
  } else {
    Resample(window_.data(), kWindow, channels, at_, step_, out, frames);
    at_ += frames * step_;
  }
  // Published only after the samples are written, so Take can't read unfinished ones.
  made_.store(made + frames, std::memory_order_release);
}

void StretchedSound::Fill(int wanted) {
  wanted = std::min(wanted, room_);
  while (!ended_.load(std::memory_order_relaxed)) {
    const int missing = wanted - Ready();
    if (missing <= 0) return;
    Make(std::min(missing, kBlock / 2));
  }
}

int StretchedSound::Ready() const {
  return int(made_.load(std::memory_order_acquire) - taken_.load(std::memory_order_acquire));
}

// The copy takes two parts where the ring wraps. Without `out`, frames are skipped but still count
// as taken.
int StretchedSound::Take(float* out, int most) {
  const int channels = sound_->channels();
  const int count = std::min(most, Ready());
  const int64_t taken = taken_.load(std::memory_order_relaxed);
  for (int done = 0; out && done < count;) {
    const int place = int((taken + done) % room_);
    const int part = std::min(count - done, room_ - place);
    out = std::copy_n(ring_.data() + size_t(place) * channels, size_t(part) * channels, out);
    done += part;
  }
  taken_.store(taken + count, std::memory_order_release);
  return count;
}

}  // namespace engine
