/*
 * Plays effects through a pool of audio sources on one object. Each start takes an idle source,
 * ends its old tweens and sets it up anew; stopping, fading and changes of pitch find the sources
 * again by the clip they hold. The sounds of the configurable set first pass their switch and then
 * go the same way through PlaySound, which ignores a missing clip.
 */
#include "audio/audio_effect_manager.h"
#include "charts/midi_generator_new.h"
#include "config/framework/game_config_manager.h"

#include "engine/time/clock.h"

using namespace Norq::GameConfig;

namespace {
constexpr double kSameMoment = 0.05;  // seconds in which a second one of a clip would only be louder
constexpr float kIdleFadesIn = 1.5f, kEffectFadesOut = 0.1f;
}  // namespace

// ---- Sources

AudioSource& AudioEffectManager::AddSource() {
  return *_audioSourcesPool.emplace_back(object().Add<AudioSource>());
}

// The first idle one, or the last; where all play, there is one more from now on.
AudioSource& AudioEffectManager::TakeSource(bool lastIdle) {
  // Sources that are gone must leave first, since the loop below uses each one unchecked.
  std::erase_if(_audioSourcesPool, [](const Ref<AudioSource>& source) { return !source; });
  AudioSource* idle = nullptr;
  for (const Ref<AudioSource>& source : _audioSourcesPool) {
    if (source->IsPlaying()) continue;
    idle = source.Get();
    // With sources idle, playing, idle, the first request gets the first of them and a `lastIdle`
    // request the third.
    if (!lastIdle) break;
  }
  if (!idle) idle = &AddSource();
  // A fade from PlaySoundOneShot may still be waiting or running, and would go on changing the
  // volume of the new effect.
  KillTweens(*idle);  // of the effect before
  idle->playOnAwake = false;
  return *idle;
}

// A forced volume replaces the one asked for here, while PlaySound2 keeps its own.
void AudioEffectManager::PlaySound(const Ref<AudioClip>& clip, float volume, bool loop) {
  if (clip && !HasJustBegun(clip)) Play(TakeSource(), clip, forceEffect ? forceEffectVolume : volume, loop);
}

void AudioEffectManager::PlaySound2(const Ref<AudioClip>& clip, float volume) {
  if (clip && !HasJustBegun(clip)) Play(TakeSource(true), clip, volume, false);
}

// A clip begun at 10.00 is refused at 10.03 and plays again at 10.06. Once its source has stopped,
// it may begin again at once.
bool AudioEffectManager::HasJustBegun(const Ref<AudioClip>& clip) {
  const double now = Time().RealTime();
  std::erase_if(begun_, [now](const Beginning& one) {
    return now - one.time >= kSameMoment || !one.source || !one.source->IsPlaying();
  });
  return std::ranges::any_of(begun_, [&clip](const Beginning& one) { return one.clip == clip; });
}

// A source keeps what its last effect set, such as a shifted pitch or a longer fade-out, so
// everything is set again before it plays.
void AudioEffectManager::Play(AudioSource& source, const Ref<AudioClip>& clip, float volume, bool loop) {
  source.SetVolume(volume);
  source.SetClip(clip);
  source.SetPitch(1);
  source.SetLoop(loop);
  source.SetFadeOut(kEffectFadesOut);
  source.Play();
  begun_.push_back({source, clip, Time().RealTime()});
}

void AudioEffectManager::PlaySoundOneShot(const Ref<AudioClip>& clip, float volume, float pitch,
                                          std::optional<FadeAudioData> fade) {
  if (!clip) return;
  AudioSource& source = TakeSource();
  // The source stays at full volume and the effect's own volume goes along with the one-shot. The
  // clip is set as well, so that Stop and IsPlaying can find the source by it.
  source.SetVolume(1);
  source.SetClip(clip);
  source.SetPitch(pitch);
  source.SetLoop(false);
  source.PlayOneShot(clip, volume);
  if (!fade) return;
  // Pitch changes how long the clip lasts: 3 seconds at pitch 1.5 take 2, so a fade that starts at
  // 0.5 runs for 1.5 and ends with the sound. A start beyond the end gives a fade of 0 seconds.
  TweenVolume(source, fade->FadeFinalValue, std::max(clip->length() / pitch - fade->FadeStartTime, 0.0f))
      .SetDelay(fade->FadeStartTime)
      .SetRealTime()
      .OnComplete([&source] { source.SetVolume(1); });
}

void AudioEffectManager::PlayInKey(const Ref<AudioClip>& clip, float volume,
                                   std::optional<FadeAudioData> fade) {
  PlaySoundOneShot(clip, volume, IsInPlay() ? MidiGeneratorNew::played().pitchFromC : 1, fade);
}

// Loops don't count, so the idle background alone answers false.
bool AudioEffectManager::HasEffects() const {
  return std::ranges::any_of(_audioSourcesPool, [](const Ref<AudioSource>& source) {
    return source && !source->loop() && source->IsPlaying();
  });
}

void AudioEffectManager::SetVolumeOfPlaying(float volume) {
  for (const Ref<AudioSource>& source : _audioSourcesPool) {
    if (source && source->IsPlaying()) source->SetVolume(volume);
  }
}

// What sounds now changes at once, loops included. The volume is stored either way, but PlaySound
// takes it only while `force` was given.
void AudioEffectManager::SetVolumeEffect(float volume, bool force) {
  SetVolumeOfPlaying(volume);
  forceEffectVolume = volume;
  forceEffect = force;
}

template <class Do>
void AudioEffectManager::ForEachPlaying(const Ref<AudioClip>& clip, Do change) {
  // Lets callers pass a clip that was never loaded, such as the revive countdown before it first
  // played.
  if (!clip) return;
  for (const Ref<AudioSource>& source : _audioSourcesPool) {
    if (source && source->clip() == clip && source->IsPlaying()) change(*source);
  }
}

void AudioEffectManager::Stop(const Ref<AudioClip>& clip) {
  ForEachPlaying(clip, [](AudioSource& source) { source.Stop(); });
}

bool AudioEffectManager::IsPlaying(const Ref<AudioClip>& clip) const {
  return std::ranges::any_of(_audioSourcesPool, [&clip](const Ref<AudioSource>& source) {
    return source && source->clip() == clip && source->IsPlaying();
  });
}

// The check holds for as long as the clip sounds, whereas PlaySound alone refuses a second start
// for 0.05 seconds only.
void AudioEffectManager::PlayGoToGame() {
  if (!IsPlaying(playGame)) PlaySound(playGame, 1);
}

void AudioEffectManager::PlayActionPhaseBackgroundIdle() {
  if (!IsPlaying(actionPhaseBackgroundIdle)) PlaySound(actionPhaseBackgroundIdle, kIdleVolume, true);
}

void AudioEffectManager::StopActionPhaseBackgroundIdle(float fadeOut) {
  ForEachPlaying(actionPhaseBackgroundIdle, [fadeOut](AudioSource& source) {
    // Must come before Stop to shape this ending. The next Play on the source sets the short
    // fade-out again.
    source.SetFadeOut(fadeOut);
    source.Stop();
  });
}

// Starts the idle loop if it isn't there. A loop that has just begun still stands at time 0; it is
// silenced and rises to its volume over 1.5 seconds, while one already under way keeps its volume.
void AudioEffectManager::PlayBetweenSongs() {
  if (mute) return;
  PlayActionPhaseBackgroundIdle();
  ForEachPlaying(actionPhaseBackgroundIdle, [](AudioSource& source) {
    if (source.time() > 0) return;  // it goes on
    source.SetVolume(0);
    TweenVolume(source, kIdleVolume, kIdleFadesIn).SetRealTime();
  });
}

void AudioEffectManager::FadeActionPhaseBackgroundIdle(float volume) {
  ForEachPlaying(actionPhaseBackgroundIdle, [volume](AudioSource& source) {
    // Otherwise the fade-in from PlayBetweenSongs could still be running and pull the volume its
    // own way.
    KillTweens(source);
    TweenVolume(source, volume, 0.2f).SetRealTime();
  });
}

// Reaches only a countdown that sounds now; the next one starts at pitch 1 again.
void AudioEffectManager::UpdateReviveCountDownPitch(float pitch) {
  ForEachPlaying(_reviveCountDownSound, [pitch](AudioSource& source) { source.SetPitch(pitch); });
}

// ---- By index

Ref<AudioClip> AudioEffectManager::At(const Clips& clips, int index) {
  return index >= 0 && index < int(clips.size()) ? clips[index] : nullptr;
}

// Past the end the last clip is used: of three clips, index 5 gives the one at 2. An empty list
// makes the index -1, for which At answers none and nothing plays.
void AudioEffectManager::PlayOpenChestSongPackReward(int index) {
  PlaySound(At(listChestOpenSongPackReward, std::min(index, int(listChestOpenSongPackReward.size()) - 1)), 1);
}

// ---- The sound set

bool AudioEffectManager::IsOn(Switch isOn) {
  const auto& feature = GameConfigManager::Shared().FeatureConfig->ActionPhaseSound;
  // The config is only read once the feature is known to be enabled.
  return feature.IsEnabled() && (*feature.Config()).*isOn;
}

Ref<AudioClip> AudioEffectManager::OfSoundSet(SetClip clip) {
  const auto& sounds = GameConfigManager::Shared().ActionPhraseSoundSO;
  return sounds ? sounds->SFXSound.*clip : nullptr;
}

// The clip is looked up at first use and kept in the caller's field, by which
// UpdateReviveCountDownPitch later finds its source. While the set has no such clip the field
// stays empty, and each call looks again.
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
  // A message without data counts as 0 and stays silent too.
  if (message.data.Or(0) == 0) return;
  PlayOfSoundSet(&ActionPhaseSoundConfig::EnableSfxMoodChange, &SFXSoundClass::MoodChangeOccurSound,
                 _moodChangeSound, 1);
}
void AudioEffectManager::PlayTabChange() {
  if (!IsOn(&ActionPhaseSoundConfig::EnableSfxBottomTap)) return;
  const Ref<AudioClip> sound = OfSoundSet(&SFXSoundClass::BottomTapSound);
  // The switch silences both sounds; `changeTab` stands in only where the set has no clip of its
  // own.
  PlaySound(sound ? sound : changeTab, 1);
}
void AudioEffectManager::PlayButtonClickSound() {
  if (IsOn(&ActionPhaseSoundConfig::EnableSfxScreenTap))
    PlaySound(OfSoundSet(&SFXSoundClass::ScreenTapSound), 1);
}
