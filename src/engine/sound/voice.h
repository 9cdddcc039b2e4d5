#pragma once

#include <memory>

#include "engine/sound/track.h"

namespace engine {

class Mixer;

// One thing that can sound, and where it stands, playing or not. Main thread only.
class Voice {
 public:
  explicit Voice(Mixer& mixer) : mixer_(mixer) {}
  ~Voice();
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  // Another sound, standing at its start; or none.
  void SetSound(std::shared_ptr<const SoundData> sound);
  void SetName(std::string_view name);  // in recordings
  const std::shared_ptr<const SoundData>& sound() const { return sound_; }
  double Length() const { return sound_ ? sound_->Length() : 0; }

  // From where it stands, which is heard with the next buffer. At its end nothing happens.
  void Play(double delaySeconds = 0);
  // Keeps the place.
  void Pause();
  bool IsPlaying() const { return track_ && !track_->over; }
  bool IsAtEnd() const;

  // The second that is being heard now. Playing, it never runs backwards; paused, it stands.
  double Position() const;
  void Seek(double seconds);
  // Until the next Seek it falls silent just before that second, and has ended then.
  void EndBefore(double seconds) { until_ = seconds; }

  // All of these are heard with the next buffer. What isn't finite counts as 1.
  void SetVolume(float volume);
  // The speed turns the pitch with it, and `pitch` turns it once more, without touching the time.
  void SetSpeed(float speed, float pitch = 1);
  // What is stopped, replaced or turned down to nothing rings out for so many seconds.
  void SetFadeOut(float seconds);
  float fadeOut() const { return fadeOut_; }
  bool loop() const { return loop_; }
  void SetLoop(bool loop);
  // Once this, Pause or the end of the voice has returned, the filter before isn't being called.
  void SetFilter(SoundFilter filter);

 private:
  void Begin(double seconds, double delaySeconds, bool goesOn);
  void Drop();
  int FadeFrames() const;

  Mixer& mixer_;
  std::shared_ptr<const SoundData> sound_;
  std::shared_ptr<const SoundFilter> filter_;
  std::shared_ptr<Track> track_;  // none while it is paused
  double position_ = 0;           // of a paused one
  bool moved_ = true;             // since it last sounded: the next start is no going on
  float volume_ = 1, speed_ = 1, pitch_ = 1;
  bool loop_ = false;
  float fadeOut_ = 0;
  double until_ = Track::kNever;
  const std::string* name_ = nullptr;
  mutable double heard_ = 0;  // the latest answer, counted on over loops
};

}  // namespace engine
