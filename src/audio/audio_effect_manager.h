#pragma once

#include <optional>
#include <vector>

#include "config/framework/feature_configs.h"
#include "config/framework/sound_assets.h"
#include "core/bus/message_bus.h"
#include "engine/data/described.h"
#include "engine/sound/source.h"

// Lets one effect fade while it plays.
struct FadeAudioData {
  float FadeStartTime = 0;  // seconds after its start
  float FadeFinalValue = 0;
};

// Plays all that sounds outside of a song: a short sound for what the player does and wins. What has no clip
// is silent.
class AudioEffectManager : public MonoSingleton<AudioEffectManager> {
  DESCRIBED;

 public:
  // ---- Any clip

  void PlaySound(const Ref<AudioClip>& clip, float volume, bool loop = false);
  // Whatever volume is forced.
  void PlaySound2(const Ref<AudioClip>& clip, float volume);
  void PlaySoundOneShot(const Ref<AudioClip>& clip, float volume, float pitch,
                        std::optional<FadeAudioData> fade = {});
  // For what plays now; forced, for all that follows too.
  void SetVolumeEffect(float volume, bool force);

  // ---- In a run

  void PlayGoToGame() { PlaySound(playGame, 1); }
  void PlayMissNote() { PlaySound(missNote, 0.4f); }
  void PlayBreakNote() { PlaySound(breakNote, 0.4f); }
  void PlayStarCrownShow() { PlaySound(starCrownShow, 1); }
  void PlayTutorialTile() { PlaySound(tutorialTile, 1); }
  void PlayEndLess() { PlaySound(effectEndless, 1); }
  void PlayEffectAddAvatar() { PlaySound(effectAddFriend, 0.5f); }
  void PlayOnlineWin() { PlaySound(onlineWin, 1); }
  void PlayOnlineWinResult() { PlaySound2(onlineWinResult, 0.5f); }
  void PlayOnlineDeath() { PlaySound2(onlineDeath, 0.65f); }

  // ---- Before its start

  void PlayActionPhaseBackgroundIdle() { PlaySound(actionPhaseBackgroundIdle, 0.7f, true); }
  void FadeActionPhaseBackgroundIdle(float volume);
  void StopActionPhaseBackgroundIdle() { Stop(actionPhaseBackgroundIdle); }
  void PlayActionPhaseHandHint() { PlaySound(actionPhaseHandHint, 0.9f); }
  void PlayActionPhaseScoreCounter() { PlaySound(actionPhaseScoreCounter, 1); }
  void StopActionPhaseScoreCounter() { Stop(actionPhaseScoreCounter); }
  void PlayActionPhaseSongDiscReveal() { PlaySound(actionPhaseSongDiscReveal, 0.88f); }
  void PlayActionPhaseExplosionBuildup() { PlaySound(actionPhaseExplosionBuildup, 1); }
  void PlayActionPhaseExplosionExplode() { PlaySound(actionPhaseExplosionExplode, 1); }
  void PlayActionPhaseStarsCrowns(int index) { PlaySound(At(actionPhaseStarsCrowns, index), 1); }
  void StopActionPhaseStarsCrowns(int index) { Stop(At(actionPhaseStarsCrowns, index)); }

  // ---- Results and rewards

  void PlayNewBestScore() { PlaySound(newBestScore, 1); }
  void PlayStarAndCrowSound(int index) { PlaySound(At(starAndCrowEffect, index), 1); }
  void PlayBadgeSound() { PlaySound(badge, 1); }
  void PlayNewRecordSound() { PlaySound(newRecord, 1); }
  void PlayScoreCountSound() { PlaySound(scoreCount, 1); }
  void PlayLevelPopup() { PlaySound(levelPopUp, 1); }
  void PlayRubyEffect() { PlaySound(rubyEffect, 1); }
  void PlayOpenBoxEffect() { PlaySound(openBox, 1); }
  void PlayOpenChestEffect() { PlaySound(onlineWinResult, 1); }
  void PlayOpenChestTap() { PlaySound(chestTapEffect, 1); }
  // Beyond the last one it stays at that.
  void PlayOpenChestSongPackReward(int index);
  void PlayChestSoundEffect(int index) { PlaySound(At(chestSoundEffect, index), 1); }
  void PlayFSProgressionSound() { PlaySound(fsProgressionIncreaseSound, 0.8f); }
  void PlayDemographicClicked() { PlaySound(demographicClick, 0.35f); }
  void PlayDemographicUnClicked() { PlaySound(demographicUnClick, 0.25f); }

  // ---- Of the sound set. Each has a switch of its own in the feature ActionPhaseSound.

  void PlayStartBtnSound();
  void PlayEndlessCountDownSound();
  void PlayReviveCountDownSound();
  void StopReviveCountDownSound() { Stop(_reviveCountDownSound); }
  void UpdateReviveCountDownPitch(float pitch);
  void PlaySongFinishSound();
  void PlayMoodChangeSound(Message& message);  // carries the mood; 0 is none
  void PlayTabChange();
  void PlayButtonClickSound();

  Ref<AudioClip> playGame;  // an event may bring its own

  void OnFirstFrame() override;

 private:
  using Clips = std::vector<Ref<AudioClip>>;
  using Switch = bool Norq::GameConfig::ActionPhaseSoundConfig::*;
  using SetClip = Ref<AudioClip> Norq::GameConfig::SFXSoundClass::*;

  static Ref<AudioClip> At(const Clips& clips, int index);
  AudioSource& TakeSource(bool lastIdle = false);
  static void Play(AudioSource& source, const Ref<AudioClip>& clip, float volume, bool loop);
  template <class Do>
  void ForEachPlaying(const Ref<AudioClip>& clip, Do change);
  void Stop(const Ref<AudioClip>& clip);

  static bool IsOn(Switch isOn);
  static Ref<AudioClip> OfSoundSet(SetClip clip);
  // The clip stays the one that it was at first.
  void PlayOfSoundSet(Switch isOn, SetClip clip, Ref<AudioClip>& kept, float volume);

  std::vector<Ref<AudioSource>> _audioSourcesPool;
  float forceEffectVolume = 1;
  bool forceEffect = false;

  Ref<AudioClip> missNote, breakNote, newBestScore, changeTab, rubyEffect, levelPopUp, effectEndless,
      onlineWin, onlineDeath, onlineWinResult, openBox, chestTapEffect, effectAddFriend, starCrownShow,
      tutorialTile, demographicClick, demographicUnClick, fsProgressionIncreaseSound, badge, newRecord,
      scoreCount, actionPhaseBackgroundIdle, actionPhaseHandHint, actionPhaseScoreCounter,
      actionPhaseSongDiscReveal, actionPhaseExplosionBuildup, actionPhaseExplosionExplode;
  Clips listChestOpenSongPackReward, chestSoundEffect, starAndCrowEffect, actionPhaseStarsCrowns;
  Ref<AudioClip> _startBtnSound, _endlessCountDownSound, _reviveCountDownSound, _songFinishSound,
      _moodChangeSound;
};
