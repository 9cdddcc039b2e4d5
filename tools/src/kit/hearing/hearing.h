#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/sound/mixer.h"

// Listens to a recording of the game, and says what an ear would object to.
namespace hearing {

// One that was heard, as the text beside a recording tells it.
struct Heard {
  std::string name;
  double from = 0, to = 0;  // seconds of the recording
  float volume = 1, lastVolume = 1, speed = 1;
  double place = 0;  // seconds of the clip, where it began
  float fell = -1;   // seconds in which it fell silent; below 0: it came to its end

  enum class Kind { Effect, Loop, Menu, Preview, Song };
  Kind kind() const;
};

struct Recording {
  int rate = 48000;
  int64_t frames = 0;
  std::vector<double> power;  // of each hundredth of a second, as the ear weighs it
  std::vector<Heard> sounds;  // in the order in which they began
  std::function<void(int64_t first, std::span<float> stereo)> read;
};

// What `./play --record` has written; throws std::runtime_error where it can't be read.
Recording ReadRecording(const std::string& wav);
// What a test has recorded.
Recording TakeRecording(std::vector<float> stereo, std::span<const engine::SoundMark> marks);

struct Passage {
  double from, to;
  std::string name;
  double loudness;  // LUFS
};
struct Findings {
  std::vector<Passage> passages;
  std::vector<std::string> faults;  // "12.3 s: what"
};
// `sounds` is where the game's clips and songs lie: build/content.
Findings Listen(const Recording& recording, const std::string& content);

}  // namespace hearing
