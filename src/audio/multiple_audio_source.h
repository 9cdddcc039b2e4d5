#pragma once

#include <vector>

#include "engine/data/described.h"
#include "engine/sound/source.h"
#include "game.h"

// Many short sounds at once, from a fixed number of sources. When all of them play, the one that began first
// gives way.
class MultipleAudioSource : public Component {
  DESCRIBED;

 public:
  void MakeAudioSource();
  void PlayClip(const Ref<AudioClip>& clip) { PlayClipWitdDelay(clip, 0); }
  void PlayClipWitdDelay(const Ref<AudioClip>& clip, float seconds);
  void ReleaseClips();  // stops all

  float Volume() const { return m_Volume; }
  void SetSFXVolume(float volume);
  float Pitch() const { return m_Pitch; }
  void SetSFXPitch(float pitch);
  bool MuteSFX() const { return muteSFX; }
  void SetMuteSFX(bool isMuted);

  void OnCreated() override { MakeAudioSource(); }

 private:
  std::vector<Ref<AudioSource>> sfxPlayers;
  int maxSFXStream = 32;
  float m_Volume = 0.7f, m_Pitch = 1;
  bool muteSFX = false;
  int idxPlaying = -1;  // used last
};
