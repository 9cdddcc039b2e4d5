#pragma once

#include <memory>
#include <string>

#include "engine/object/ref.h"
#include "engine/sound/voice.h"

namespace engine {

// Plays a song from a file, faster if need be, with its pitch kept or not, exact to the sample. Main thread
// only; the file is decoded on a worker.
class SongVoice : public Tracked {
 public:
  explicit SongVoice(Mixer& mixer) : voice_(mixer) {}

  enum class State { Closed, Opening, Ready, Failed };

  // Opens a file in place of the one before. It ends in Ready, from when on the length is known, or in
  // Failed. What was set, sought and begun meanwhile holds for the new song.
  void Open(const std::string& path);
  void Close();
  State state() const { return state_; }
  double Length() const { return voice_.Length(); }  // seconds; 0 until it is ready
  const std::shared_ptr<const SoundData>& Sound() const { return voice_.sound(); }

  // At the end of the song it stops. From there only a Seek lets it play again.
  void Play();
  void Pause();
  bool IsPlaying() const { return voice_.IsPlaying(); }

  // Seconds of the song: what is being heard now.
  double Position() const;
  void Seek(double seconds);

  void SetVolume(float volume) { voice_.SetVolume(volume); }
  void SetSpeed(float speed);
  void SetKeepsPitch(bool keep);

 private:
  void ApplySpeed();

  Voice voice_;
  std::shared_ptr<const SoundData> last_;  // of the song before: it may be the next one, too
  State state_ = State::Closed;
  uint64_t opening_ = 0;  // counts the files, so that only the latest one arrives
  double sought_ = 0;     // while it opens
  bool wantsToPlay_ = false;
  float speed_ = 1;
  bool keepsPitch_ = false;
};

}  // namespace engine
