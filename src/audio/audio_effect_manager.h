#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/bus/message_bus.h"
#include "config/framework/feature_configs.h"
#include "config/framework/sound_assets.h"
#include "engine/data/described.h"
#include "engine/sound/source.h"
#include "engine/time/routine.h"

// Lets one effect fade while it plays.
struct FadeAudioData {
  float FadeStartTime = 0;  // seconds after its start
  float FadeFinalValue = 0;
};

class ConfigSongDataItem;
struct SongSound;

// Plays all that sounds outside of a song: a short sound for what the player does and wins, and music in the
// menus. What has no clip is silent.
class AudioEffectManager : public MonoSingleton<AudioEffectManager> {
  DESCRIBED;

 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;

  // ---- Music in the menus (menu_music.cpp). It is silent in a play and below a preview.

  // What screens call, also to have it back: after the delay that song plays, else the one chosen last, else
  // the intro; unless the player has switched the music off.
  void PlayBGwithCache(const SongRow& song = nullptr, float delay = 0);
  void PlayBG(const SongRow& song = nullptr, float delay = 0);
  void PlayDelayBG(SongRow song = nullptr);
  void PlayBGWithSong(const Ref<AudioClip>& clip);  // looped; the one that plays already goes on
  // At once, or within a second; without `stop` it then goes on in silence.
  void StopBG(bool stop, bool fade);
  void MuteBGSound(bool mute);
  // The player's choice, which lasts.
  static bool IsMusicOn();
  void SetMusicOn(bool isOn);
  // For PlaySongPreviewManager, which knows what is to be heard: at once, also while another fades out; or
  // nothing.
  void BringBack(const SongRow& song);  // none: what was there last
  void Silence();
  void ResetBGMusic();       // from its beginning
  void CheckAudioSession();  // starts it anew where there is no network
  void SetVolumBGmusic(float volume, bool forceMute);
  SongRow abtestSongClipBg;  // whose sound it is, or will be
  bool IsMusicHeard() const;

  // ---- The intro: a song for players who have chosen none yet (intro_song.cpp)

  void PreloadIntroSong();  // once, when the game is ready
  void PlaySoundIntro();
  void SetInIntro(bool isIn) { InIntro = isIn; }
  void ResetIntro();     // ends it
  bool InIntro = false;  // it is on its way; no other music starts

  // ---- A preview of a song, over silent music

  // Looped. What nobody asked for plays as low as the music, and fades in.
  void PlayPreviewSong(const Ref<AudioClip>& clip, bool isAskedFor = true);
  void SinkPreview();  // to the music's volume
  // Both bring the music back after two seconds: where it went on below, or from the start of a song.
  void StopPreviewSong();
  void ForceStopPreviewSong();
  void ForgetPreviewSong();  // nobody hears it during a play
  void WaitForPlayBGSong();
  bool IsPreviewPlaying() const { return previewAu && previewAu->IsPlaying(); }
  Ref<AudioSource> previewAu;

  // ---- Any clip

  void PlaySound(const Ref<AudioClip>& clip, float volume, bool loop = false);
  // Whatever volume is forced.
  void PlaySound2(const Ref<AudioClip>& clip, float volume);
  void PlaySoundOneShot(const Ref<AudioClip>& clip, float volume, float pitch,
                        std::optional<FadeAudioData> fade = {});
  // A sound in C, in the key of the song over which it rings.
  void PlayInKey(const Ref<AudioClip>& clip, float volume, std::optional<FadeAudioData> fade = {});
  bool HasEffects() const;  // one sounds; loops don't count
  // For what plays now; forced, for all that follows too.
  void SetVolumeEffect(float volume, bool force);

  // ---- In a run

  void PlayGoToGame();  // who asks for a song and the way there both call it: it sounds once
  void PlayMissNote() { PlaySound(missNote, 0.4f); }
  void PlayBreakNote() { PlaySound(breakNote, 0.4f); }
  void PlayStarCrownShow() { PlayInKey(starCrownShow, 1); }
  void PlayTutorialTile() { PlaySound(tutorialTile, 1); }
  void PlayEndLess() { PlayInKey(effectEndless, 1); }
  void PlayEffectAddAvatar() { PlayInKey(effectAddFriend, 0.5f); }
  void PlayOnlineWin() { PlayInKey(onlineWin, 1); }
  void PlayOnlineWinResult() { PlaySound2(onlineWinResult, 0.5f); }
  void PlayOnlineDeath() { PlayInKey(onlineDeath, 0.65f); }

  // ---- Before its start

  // It fades out, and any music that begins ends it.
  static constexpr float kIdleVolume = 0.7f;
  void PlayActionPhaseBackgroundIdle();
  // The same, faded in, where a song has ended or one is loading. Who has switched the music off doesn't hear
  // it.
  void PlayBetweenSongs();
  void FadeActionPhaseBackgroundIdle(float volume);
  void StopActionPhaseBackgroundIdle(float fadeOut = 0.5f);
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
  void StopEndlessCountDownSound() { Stop(_endlessCountDownSound); }
  void PlayReviveCountDownSound();
  void StopReviveCountDownSound() { Stop(_reviveCountDownSound); }
  void UpdateReviveCountDownPitch(float pitch);
  void PlaySongFinishSound();
  void PlayMoodChangeSound(Message& message);  // carries the mood; 0 is none
  void PlayTabChange();
  void PlayButtonClickSound();

  Ref<AudioClip> playGame;  // an event may bring its own

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  static bool IsInPlay();
  void OnForcePlayBG(Message& message);
  void Schedule(const SongRow& song, float delay);
  void KillDelayBG();  // what was to start later doesn't
  void LoadMusic(const SongRow& song);
  void TakeMusic(const SongRow& song, const Ref<AudioClip>& clip);  // or none
  void PlayIfWanted(const Ref<AudioClip>& clip);
  void SetMusicVolume(float volume);
  void EndMusic();
  static void PutClip(AudioSource& source, const Ref<AudioClip>& clip);

  Ref<AudioSource> bgAu;
  Ref<AudioClip> _bgEffect;     // the music of the house
  Ref<AudioClip> abtestClip;    // of the song loaded last ...
  SongRow clipSong_;            // ... which is this
  SongRow abtestWantLoading;    // the song that is to be heard ...
  bool isLoading_ = false;      // ... and is on its way
  bool isWanted_ = true;        // nobody has stopped the music since it was last asked for
  bool mute = false;            // the player has switched it off
  bool volumForceMute = false;  // it starts in silence
  Tween fadeOut_;               // while it runs no music starts

  bool LoadIntro();
  void LoadIntro(const SongSound& sound);
  void PlayIntroIn(float seconds);
  Routine PlayIntro(float delay);

  Ref<AudioClip> introSong;
  static constexpr const char* DEFAULT_INTRO_SONG_ID = "9bc83367-7f25-45b2-9602-a186ea17f7b9";
  std::string introSongId_ = DEFAULT_INTRO_SONG_ID;
  bool isIntroPreloaded_ = false, isIntroComing_ = false;
  RoutineHandle intro_;

  using Clips = std::vector<Ref<AudioClip>>;
  using Switch = bool Norq::GameConfig::ActionPhaseSoundConfig::*;
  using SetClip = Ref<AudioClip> Norq::GameConfig::SFXSoundClass::*;

  static Ref<AudioClip> At(const Clips& clips, int index);
  AudioSource& AddSource();
  AudioSource& TakeSource(bool lastIdle = false);
  void Play(AudioSource& source, const Ref<AudioClip>& clip, float volume, bool loop);
  template <class Do>
  void ForEachPlaying(const Ref<AudioClip>& clip, Do change);
  void Stop(const Ref<AudioClip>& clip);
  bool IsPlaying(const Ref<AudioClip>& clip) const;
  void SetVolumeOfPlaying(float volume);

  static bool IsOn(Switch isOn);
  static Ref<AudioClip> OfSoundSet(SetClip clip);
  // The clip stays the one that it was at first.
  void PlayOfSoundSet(Switch isOn, SetClip clip, Ref<AudioClip>& kept, float volume);

  static constexpr int kUsualSources = 8;  // more are made when all of them sound
  std::vector<Ref<AudioSource>> _audioSourcesPool;
  float forceEffectVolume = 1;
  bool forceEffect = false;
  struct Beginning {
    Ref<AudioSource> source;
    Ref<AudioClip> clip;
    double time;
  };
  std::vector<Beginning> begun_;  // in this moment
  bool HasJustBegun(const Ref<AudioClip>& clip);

  Ref<AudioClip> missNote, breakNote, newBestScore, changeTab, rubyEffect, levelPopUp, effectEndless,
      onlineWin, onlineDeath, onlineWinResult, openBox, chestTapEffect, effectAddFriend, starCrownShow,
      tutorialTile, demographicClick, demographicUnClick, fsProgressionIncreaseSound, badge, newRecord,
      scoreCount, actionPhaseBackgroundIdle, actionPhaseHandHint, actionPhaseScoreCounter,
      actionPhaseSongDiscReveal, actionPhaseExplosionBuildup, actionPhaseExplosionExplode;
  Clips listChestOpenSongPackReward, chestSoundEffect, starAndCrowEffect, actionPhaseStarsCrowns;
  Ref<AudioClip> _startBtnSound, _endlessCountDownSound, _reviveCountDownSound, _songFinishSound,
      _moodChangeSound;
};
