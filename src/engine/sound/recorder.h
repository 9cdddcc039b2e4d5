#pragma once

#include <atomic>
#include <cstdio>
#include <span>
#include <string>
#include <thread>
#include <vector>

#include "engine/sound/mixer.h"

namespace engine {

// Writes into a WAV file what the sound device gets, and into a text beside it what begins to sound and ends.
// Both can be read at any time, also after a crash.
class SoundRecorder {
 public:
  // Throws std::runtime_error where the files can't be written.
  SoundRecorder(const std::string& path, int rate);
  ~SoundRecorder();

  // One buffer and what happened in it; the last of its frames is the mixer's frame before `end`. For the
  // audio thread. What finds no room, because the disk is slow, is left out, and the text says so.
  void Take(std::span<const float> stereo, std::span<const SoundMark> marks, int64_t end);

  // "12.345 begins sounds/badge volume 1 speed 1 at 0.000"
  static std::string Line(double time, const SoundMark& mark);

 private:
  // One thread puts in, another takes out.
  template <class T>
  struct Ring {
    explicit Ring(size_t size) : items(size) {}
    size_t Room() const { return items.size() - (written.load() - read.load()); }
    void Put(const T& item) { items[written % items.size()] = item; }
    std::vector<T> items;
    std::atomic<size_t> written = 0, read = 0;
  };
  void Run();
  void WriteWhatCame();
  void WriteHeader();

  const int rate_;
  std::FILE *sound_ = nullptr, *text_ = nullptr;
  Ring<float> samples_;
  Ring<SoundMark> marks_;
  std::atomic<int64_t> lost_ = 0;  // frames
  int64_t toldLost_ = 0, frames_ = 0;
  int64_t taken_ = 0;  // the audio thread's own count
  std::atomic<bool> quit_ = false;
  std::thread writer_;
};

}  // namespace engine
