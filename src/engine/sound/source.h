#pragma once

#include <memory>
#include <vector>

#include "engine/data/described.h"
#include "engine/object/component.h"
#include "engine/sound/clip.h"
#include "engine/sound/group.h"
#include "engine/sound/voice.h"
#include "engine/time/tween.h"

namespace engine {

// Plays clips from an object. Sound follows real time, whatever the game's time does, and stops when the
// object is deactivated.
class AudioSource : public Component {
  DESCRIBED;

 public:
  AudioSource();

  const Ref<AudioClip>& clip() const { return clip_; }
  void SetClip(Ref<AudioClip> clip);  // another one stops the one before
  float volume() const { return volume_; }
  void SetVolume(float volume);  // may be above 1
  float pitch() const { return pitch_; }
  void SetPitch(float pitch);  // the speed; the pitch follows it
  bool loop() const { return voice_.loop(); }
  void SetLoop(bool loop) { voice_.SetLoop(loop); }
  // What is stopped, replaced or turned down to nothing rings out for so many seconds, though for the game it
  // has ended.
  float fadeOut() const { return voice_.fadeOut(); }
  void SetFadeOut(float seconds) { voice_.SetFadeOut(seconds); }
  // Seconds of the clip: what is being heard now.
  float time() const { return float(voice_.Position()); }
  void SetTime(float seconds) { voice_.Seek(seconds); }
  // Until the next SetTime the clip falls silent just before that second, and has ended then.
  void EndBefore(double seconds) { voice_.EndBefore(seconds); }
  AudioGroup* group() const { return group_.Get(); }
  void SetGroup(AudioGroup* group);  // none: straight out
  bool playOnAwake = true;           // each time it becomes active

  // From the start when it is playing or has ended, else from where it stands.
  void Play() { PlayDelayed(0); }
  void PlayDelayed(float seconds);
  void Pause();
  void UnPause();  // goes on after Pause, and only then
  void Stop();     // back to the start; one-shots end too
  // Beside what else it plays, at the source's volume times the scale.
  void PlayOneShot(const Ref<AudioClip>& clip, float volumeScale = 1);
  // One-shots count. False while it is paused.
  bool IsPlaying() const;

  // Rewrites each buffer that is heard of the clip, on the audio thread. Once Stop or Pause has returned, it
  // isn't being called.
  void SetFilter(SoundFilter filter) { voice_.SetFilter(std::move(filter)); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  struct OneShot {
    std::unique_ptr<Voice> voice;
    float scale = 1;
  };
  std::string NameOf(const AudioClip& clip) const;
  OneShot& AddOneShot();
  void ApplySpeed();
  std::string GroupName() const;
  void SetGroupName(const std::string& name);

  Ref<AudioClip> clip_;
  Ref<AudioGroup> group_;
  EventHandle groupChanged_;
  float volume_ = 1, pitch_ = 1;
  bool paused_ = false;
  Voice voice_;
  std::vector<OneShot> oneShots_;
};

Tween TweenVolume(AudioSource& source, float to, float seconds);

}  // namespace engine
