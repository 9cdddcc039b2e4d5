/*
 * Plays short clips on a pool of sources used in rotation. MakeAudioSource() fills the pool, and
 * each play searches it from the source after idxPlaying. Volume, pitch and mute are kept here and
 * written to the whole pool when they change.
 */
#include "audio/multiple_audio_source.h"

#include "engine/data/describe.h"

DESCRIBE(MultipleAudioSource) {
  using Sources = MultipleAudioSource;
  field("maxSFXStream", &Sources::maxSFXStream);
  property("Volume", &Sources::Volume, &Sources::SetSFXVolume);
  property("Pitch", &Sources::Pitch, &Sources::SetSFXPitch);
  property("MuteSFX", &Sources::MuteSFX, &Sources::SetMuteSFX);
}

void MultipleAudioSource::MakeAudioSource() {
  // Adds only what is missing, so a second call doesn't double the pool; the settings then reach
  // the new sources too.
  while (int(sfxPlayers.size()) < maxSFXStream) {
    AudioSource& source = object().Add<AudioSource>();
    source.playOnAwake = false;
    sfxPlayers.emplace_back(&source);
  }
  SetSFXVolume(m_Volume);
  SetSFXPitch(m_Pitch);
}

void MultipleAudioSource::PlayClipWitdDelay(const Ref<AudioClip>& clip, float seconds) {
  const int count = int(sfxPlayers.size());
  if (count == 0) return;
  const int next = (idxPlaying + 1) % count;
  idxPlaying = next;
  // With 4 sources and idxPlaying at 1 the search goes 2, 3, 0, 1. If all of them play, idxPlaying
  // stays at 2 and that source is cut off.
  for (int i = 0; i < count; ++i) {
    if (sfxPlayers[size_t((next + i) % count)]->IsPlaying()) continue;
    idxPlaying = (next + i) % count;
    break;
  }
  AudioSource& source = *sfxPlayers[size_t(idxPlaying)];
  source.Stop();
  source.SetClip(clip);
  source.PlayDelayed(seconds);
}

void MultipleAudioSource::ReleaseClips() {
  for (const Ref<AudioSource>& source : sfxPlayers) {
    source->Stop();
    source->SetClip(nullptr);
  }
}

void MultipleAudioSource::SetSFXVolume(float volume) {
  m_Volume = volume;
  // The wanted volume is kept while muted, so unmuting restores it.
  for (const Ref<AudioSource>& source : sfxPlayers) source->SetVolume(muteSFX ? 0 : volume);
}
void MultipleAudioSource::SetSFXPitch(float pitch) {
  m_Pitch = pitch;
  for (const Ref<AudioSource>& source : sfxPlayers) source->SetPitch(pitch);
}
void MultipleAudioSource::SetMuteSFX(bool isMuted) {
  muteSFX = isMuted;
  SetSFXVolume(m_Volume);
}
