#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/sound/limiter.h"
#include "engine/sound/track.h"

namespace engine {

// A sound that begins to be heard or ceases to be.
struct SoundMark {
  bool begins = false;
  const std::string* name = nullptr;
  int64_t frame = 0;  // of all that the mixer made
  float volume = 1, speed = 1;
  double place = 0;  // seconds of the sound
  float fell = -1;   // seconds in which it fell silent; below 0: it came to its end
};

// Adds up all that sounds. Render is called by one thread, the device's or a test's; it never allocates,
// locks or waits. All else is for the main thread.
class Mixer {
 public:
  struct Options {
    int rate = 48000;
    int bufferFrames = 256;
    std::function<double()> now;  // seconds, the same clock as Render's `askedAt`
    bool worksAhead = false;      // has a thread that prepares stretched sound; else call WorkAhead
  };
  explicit Mixer(Options options);
  ~Mixer();

  // The next stereo frames. `askedAt` is when the device asked for them.
  void Render(std::span<float> stereo, double askedAt);
  // Of the last buffer, for who called Render.
  std::span<const SoundMark> marks() const { return marks_; }
  // In place of Render where nobody listens and nothing plays.
  void Skip(int frames, double askedAt);
  bool IsSilent() const { return tracks_.empty(); }
  // Prepares what Render will need of stretched sound.
  void WorkAhead();

  int rate() const { return options_.rate; }
  // What the device asks for at a time.
  int bufferFrames() const { return bufferFrames_; }
  void SetBufferFrames(int frames) { bufferFrames_ = frames; }
  // Frames of output since the start: those made, and those that have been heard by now.
  int64_t MixedFrames() const { return mixed_.load(std::memory_order_acquire); }
  double HeardFrames() const;

  // The next buffer ends in silence, or rises from it.
  void SetSilent(bool silent) { silent_ = silent; }
  bool HasFallenSilent() const { return loudness_ == 0; }
  // Everything stands still, and goes on from there.
  void SetSuspended(bool suspended);
  bool IsSuspended() const { return suspended_; }
  // Another device takes over: its clock is its own.
  void RestartClock() { newClock_ = true; }

  std::shared_ptr<Track> Play(Track::Start start);
  // Ends a track at once. When this returns, the audio thread is out of it.
  void Remove(const std::shared_ptr<Track>& track);
  // Lets go of what is over; the app calls it in each frame.
  void CleanUp();

 private:
  using Tracks = std::vector<std::shared_ptr<Track>>;
  class Worker;

  void Publish();
  void EmptyUnread();
  void FollowClock(double askedAt, int frames);
  void Begin(Track& track);
  void MixTrack(Track& track, std::span<float> stereo);
  void AddWithRamp(Track& track, std::span<const float> samples, float* stereo);
  void MarkChange(Track& track, int64_t start, int frames, double place, float volumeBefore);
  void FadeAll(std::span<float> stereo);
  int ReadPlain(Track& track, int frames, double speed);
  int ReadStretched(Track& track, int frames, double speed);

  const Options options_;
  std::atomic<int> bufferFrames_;
  Limiter limiter_;
  std::vector<float> planes_, buffer_;
  std::vector<SoundMark> marks_;
  std::atomic<bool> silent_ = false;
  std::atomic<float> loudness_ = 1;

  Tracks tracks_;
  // Copies of that list: the one that the audio thread shall read, the one that it is still reading, which it
  // names, and a free one.
  std::array<Tracks, 3> lists_;
  std::atomic<const Tracks*> current_ = &lists_[0], inUse_ = nullptr;

  std::atomic<int64_t> mixed_ = 0;
  std::atomic<bool> suspended_ = false, newClock_ = true;
  std::atomic<double> zeroTime_ = 0;  // when frame 0 would have been heard
  std::atomic<double> standsAt_ = 0;  // frames heard while no clock runs
  std::atomic<bool> clockRuns_ = false;
  double expected_ = 0;  // when the device should ask next
  int64_t clockBuffers_ = 0;

  std::unique_ptr<Worker> worker_;
};

}  // namespace engine
