/*
 * Chooses an intro song once, fetches its clip early and plays it as the first menu music. Online,
 * the clip comes through the content service; offline, it comes from a song on the device. Both
 * ways leave the clip in introSong and keep isIntroComing_ true while they wait. PlayIntro()
 * watches these two each frame and settles for _bgEffect when nothing arrives, and InIntro holds
 * back other menu music until then.
 */
#include "audio/audio_effect_manager.h"
#include "audio/audio_questions.h"
#include "audio/cantrel_native_audio.h"
#include "audio/play_song_preview_manager.h"
#include "audio/song_sound.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/random.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"

void AudioEffectManager::PreloadIntroSong() {
  if (std::exchange(isIntroPreloaded_, true)) return;
  const std::vector<std::string>& ids = ConfigManager::Instance()->configsFrb->introSongIds;
  if (!ids.empty()) introSongId_ = ids[size_t(Dice().Range(0, int(ids.size())))];
  if (NetworkReachability() == Reachability::None) {
    LoadIntro();
    return;
  }

  isIntroComing_ = true;
  const auto take = [self = Ref(this)](const Ref<AudioClip>& clip) {
    if (!self) return;
    self->isIntroComing_ = false;
    self->introSong = clip;
  };
  // A failure leaves introSong null with nothing coming, which makes PlayIntro() turn to
  // LoadIntro().
  const auto fail = [self = Ref(this)](const std::string& error) {
    LogError("xxx preview intro mp3 fail: " + error);
    if (self) self->isIntroComing_ = false;
  };
  AskedByAudio().fetchContentSound(introSongId_, false, take, fail);
}

// From the device, or else the music of the house. Answers whether it is on its way.
bool AudioEffectManager::LoadIntro() {
  const auto songs = ConfigManager::Instance()->configSongData();
  // The chosen song goes before the default one; an id without a row, or whose sound isn't on the
  // device, is passed over.
  for (const std::string& id : {introSongId_, std::string(DEFAULT_INTRO_SONG_ID)}) {
    const SongRow song = songs ? songs->GetSongDataItemById(0, id) : nullptr;
    if (!song) continue;
    const SongSound sound = SongSound::Of(*song);
    if (!sound.isOnDevice) continue;
    LoadIntro(sound);
    return true;
  }
  // The answer is false, but introSong is set, so PlayIntro() can stop waiting and play it.
  introSong = _bgEffect;
  return false;
}

void AudioEffectManager::LoadIntro(const SongSound& sound) {
  isIntroComing_ = true;
  sound.Load({}, [self = Ref(this)](const Ref<AudioClip>& clip) {
    if (!self) return;
    self->isIntroComing_ = false;
    self->introSong = clip ? clip : self->_bgEffect;
  });
}

void AudioEffectManager::PlaySoundIntro() {
  constexpr float kBeforeIntro = 0.5f;  // seconds
  InIntro = isWanted_ = true;
  KillDelayBG();
  CantrelNativeAudio::Instance()->Init();
  PlayIntroIn(kBeforeIntro);
}

void AudioEffectManager::PlayIntroIn(float seconds) {
  StopRoutine(intro_);
  intro_ = StartRoutine(PlayIntro(seconds));
}

Routine AudioEffectManager::PlayIntro(float delay) {
  constexpr double kPatience = 3;  // seconds: then the music of the house plays
  if (delay > 0) co_await RealSeconds(delay);
  // The patience counts from the end of the delay, not from the call.
  const double latest = Time().GameTime() + kPatience;
  while (!introSong && Time().GameTime() < latest) {
    if (!isIntroComing_ && !LoadIntro()) break;
    co_await NextFrame();
  }
  // Cleared before the music is offered, since BringBack() and PlayBG() do nothing while it is
  // set.
  InIntro = false;
  if (PlaySongPreviewManager::Instance()->TakeAsMusic(nullptr))
    PlayIfWanted(introSong ? introSong : _bgEffect);
}

void AudioEffectManager::ResetIntro() {
  InIntro = false;
  StopRoutine(intro_);
  StopBG(true, true);
}
