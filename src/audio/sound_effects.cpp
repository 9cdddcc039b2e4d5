#include "audio/audio_effect_manager.h"
#include "config/framework/game_config_manager.h"

using namespace Norq::GameConfig;

// ---- Sources

AudioSource& AudioEffectManager::AddSource() {
  return *_audioSourcesPool.emplace_back(object().Add<AudioSource>());
}

// The first idle one, or the last; where all play, there is one more from now on.
AudioSource& AudioEffectManager::TakeSource(bool lastIdle) {
  std::erase_if(_audioSourcesPool, [](const Ref<AudioSource>& source) { return !source; });
  AudioSource* idle = nullptr;
  for (const Ref<AudioSource>& source : _audioSourcesPool) {
    if (source->IsPlaying()) continue;
    idle = source.Get();
    if (!lastIdle) break;
  }
  if (!idle) idle = &AddSource();
  KillTweens(*idle);  // of the effect before
  idle->playOnAwake = false;
  return *idle;
}

void AudioEffectManager::PlaySound(const Ref<AudioClip>& clip, float volume, bool loop) {
  if (clip) Play(TakeSource(), clip, forceEffect ? forceEffectVolume : volume, loop);
}

void AudioEffectManager::PlaySound2(const Ref<AudioClip>& clip, float volume) {
  if (clip) Play(TakeSource(true), clip, volume, false);
}

void AudioEffectManager::Play(AudioSource& source, const Ref<AudioClip>& clip, float volume, bool loop) {
  source.SetVolume(volume);
  source.SetClip(clip);
  source.SetPitch(1);
  source.SetLoop(loop);
  source.Play();
}

void AudioEffectManager::PlaySoundOneShot(const Ref<AudioClip>& clip, float volume, float pitch,
                                          std::optional<FadeAudioData> fade) {
  if (!clip) return;
  AudioSource& source = TakeSource();
  source.SetVolume(1);
  source.SetClip(clip);
  source.SetPitch(pitch);
  source.SetLoop(false);
  source.PlayOneShot(clip, volume);
  if (!fade) return;
  TweenVolume(source, fade->FadeFinalValue, std::max(clip->length() - fade->FadeStartTime, 0.0f))
      .SetDelay(fade->FadeStartTime)
      .SetRealTime()
      .OnComplete([&source] { source.SetVolume(1); });
}

void AudioEffectManager::SetVolumeOfPlaying(float volume) {
  for (const Ref<AudioSource>& source : _audioSourcesPool) {
    if (source && source->IsPlaying()) source->SetVolume(volume);
  }
}

void AudioEffectManager::SetVolumeEffect(float volume, bool force) {
  SetVolumeOfPlaying(volume);
  forceEffectVolume = volume;
  forceEffect = force;
}

template <class Do>
void AudioEffectManager::ForEachPlaying(const Ref<AudioClip>& clip, Do change) {
  if (!clip) return;
  for (const Ref<AudioSource>& source : _audioSourcesPool) {
    if (source && source->clip() == clip && source->IsPlaying()) change(*source);
  }
}

void AudioEffectManager::Stop(const Ref<AudioClip>& clip) {
  ForEachPlaying(clip, [](AudioSource& source) { source.Stop(); });
}

void AudioEffectManager::FadeActionPhaseBackgroundIdle(float volume) {
  ForEachPlaying(actionPhaseBackgroundIdle, [volume](AudioSource& source) {
    KillTweens(source);
    TweenVolume(source, volume, 0.2f).SetRealTime();
  });
}

void AudioEffectManager::UpdateReviveCountDownPitch(float pitch) {
  ForEachPlaying(_reviveCountDownSound, [pitch](AudioSource& source) { source.SetPitch(pitch); });
}

// ---- By index

Ref<AudioClip> AudioEffectManager::At(const Clips& clips, int index) {
  return index >= 0 && index < int(clips.size()) ? clips[index] : nullptr;
}

void AudioEffectManager::PlayOpenChestSongPackReward(int index) {
  PlaySound(At(listChestOpenSongPackReward, std::min(index, int(listChestOpenSongPackReward.size()) - 1)), 1);
}

// ---- The sound set

bool AudioEffectManager::IsOn(Switch isOn) {
  const auto& feature = GameConfigManager::Shared().FeatureConfig->ActionPhaseSound;
  return feature.IsEnabled() && (*feature.Config()).*isOn;
}

Ref<AudioClip> AudioEffectManager::OfSoundSet(SetClip clip) {
  const auto& sounds = GameConfigManager::Shared().ActionPhraseSoundSO;
  return sounds ? sounds->SFXSound.*clip : nullptr;
}

void AudioEffectManager::PlayOfSoundSet(Switch isOn, SetClip clip, Ref<AudioClip>& kept, float volume) {
  if (!IsOn(isOn)) return;
  if (!kept) kept = OfSoundSet(clip);
  PlaySound(kept, volume);
}

void AudioEffectManager::PlayStartBtnSound() {
  PlayOfSoundSet(&ActionPhaseSoundConfig::EnableSfxStartBtn, &SFXSoundClass::StartBtnSound, _startBtnSound,
                 0.8f);
}
void AudioEffectManager::PlayEndlessCountDownSound() {
  PlayOfSoundSet(&ActionPhaseSoundConfig::EnableSfxEndlessCountDown, &SFXSoundClass::EndlessCountDownSound,
                 _endlessCountDownSound, 1);
}
void AudioEffectManager::PlayReviveCountDownSound() {
  PlayOfSoundSet(&ActionPhaseSoundConfig::EnableSfxReviveCountDown, &SFXSoundClass::ReviveCountDownSound,
                 _reviveCountDownSound, 1);
}
void AudioEffectManager::PlaySongFinishSound() {
  PlayOfSoundSet(&ActionPhaseSoundConfig::EnableSfxSongFinish, &SFXSoundClass::SongFinishSound,
                 _songFinishSound, 1);
}
void AudioEffectManager::PlayMoodChangeSound(Message& message) {
  if (message.data.Or(0) == 0) return;
  PlayOfSoundSet(&ActionPhaseSoundConfig::EnableSfxMoodChange, &SFXSoundClass::MoodChangeOccurSound,
                 _moodChangeSound, 1);
}
void AudioEffectManager::PlayTabChange() {
  if (!IsOn(&ActionPhaseSoundConfig::EnableSfxBottomTap)) return;
  const Ref<AudioClip> sound = OfSoundSet(&SFXSoundClass::BottomTapSound);
  PlaySound(sound ? sound : changeTab, 1);
}
void AudioEffectManager::PlayButtonClickSound() {
  if (IsOn(&ActionPhaseSoundConfig::EnableSfxScreenTap))
    PlaySound(OfSoundSet(&SFXSoundClass::ScreenTapSound), 1);
}
