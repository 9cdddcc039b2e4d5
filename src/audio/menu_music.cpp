#include "audio/audio_effect_manager.h"
#include "audio/audio_questions.h"
#include "audio/play_song_preview_manager.h"
#include "audio/song_sound.h"
#include "base/bus/async.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/play_questions.h"
#include "config/abtest/abtest_controller.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"

namespace {

constexpr const char* PLAY_BG_SOUND_ID = "Async_Play_BG_Sound";
constexpr const char* kMusicSwitch = "soundbackground";
constexpr const char* kVideo = "video";
constexpr const char* ABTEST_DATA_PREVIEW = "preview";
constexpr float kFadeOut = 1;             // all in seconds
constexpr float kAfterPreview = 2;        // of silence
constexpr float kBeforeNewStart = 0.75f;  // more
constexpr float kAfterForcedStart = 1;
constexpr float kLookAgain = 0.5f;  // while a preview is on its way

}  // namespace

bool AudioEffectManager::IsMusicOn() {
  return preferences().GetInt(kMusicSwitch, 1) != 0;
}
void AudioEffectManager::SetMusicOn(bool isOn) {
  preferences().SetInt(kMusicSwitch, isOn ? 1 : 0);
  preferences().Save();
  if (!isOn) PlaySongPreviewManager::Instance()->StopPreview();
  MuteBGSound(!isOn);
}
bool AudioEffectManager::IsInPlay() {
  return AskedByAudio().isFieldOpen();
}

// ---- When it starts

void AudioEffectManager::PlayBGwithCache(const SongRow& song, float delay) {
  if (InIntro) return;
  mute = !IsMusicOn();
  if (!mute) PlayBG(song, delay);
}

void AudioEffectManager::PlayBG(const SongRow& song, float delay) {
  if (!InIntro && !IsInPlay()) Schedule(song, delay);
}

void AudioEffectManager::Schedule(const SongRow& song, float delay) {
  isFaded_ = false;
  gc::Async::Call([this, song] { PlayDelayBG(song); }, delay, PLAY_BG_SOUND_ID).SetOwner(this);
}

void AudioEffectManager::KillDelayBG() {
  gc::Async::Kill(PLAY_BG_SOUND_ID);
}

void AudioEffectManager::OnForcePlayBG(Message&) {
  Schedule(nullptr, kAfterForcedStart);
}

void AudioEffectManager::PlayDelayBG(SongRow song) {
  if (!bgAu || previewAu->IsPlaying()) return;
  if (PlaySongPreviewManager::LightsCards() && AskedByAudio().openScreen() == "ResultUI") return;
  // What the player taps goes first.
  if (const SongRow& coming = PlaySongPreviewManager::Coming(); coming && coming != abtestWantLoading)
    return PlayBG(song, kLookAgain);
  isWanted_ = true;
  if (!song) song = AskedByPlay().song();
  if (!song) return PlayIntroIn(0);

  abtestSongClipBg = song;
  if (abtestClip && abtestClip->name == song->songName) {
    PlayBGWithSong(abtestClip);
  } else if (!isLoading_ || abtestWantLoading != song) {
    LoadMusic(song);
  }
  PlaySongPreviewManager::Instance()->TakeAsMusic(song);
}

void AudioEffectManager::PlayBGWithSong(const Ref<AudioClip>& clip) {
  if (!bgAu || !clip || fadeOut_.IsRunning() || mute || previewAu->IsPlaying() || IsInPlay()) return;
  StopActionPhaseBackgroundIdle();
  SetMusicVolume(volumForceMute || isFaded_ ? 0 : forceVolume);
  PutClip(*bgAu, clip);
  bgAu->SetLoop(true);
  if (!bgAu->IsPlaying()) bgAu->Play();
}

// ---- The sound of a song

void AudioEffectManager::LoadMusic(const SongRow& song) {
  abtestWantLoading = song;
  isLoading_ = true;
  const bool isPreview =
      AbtestController::Instance()->GetDataOptionAb(ABName::AB_REPLACE_BG_MUSIC) == ABTEST_DATA_PREVIEW &&
      !song->urlPreview.empty();
  if (!isPreview) return LoadFullSong(song);
  const auto take = [self = Ref(this)](const SongRow& song, const Ref<AudioClip>& clip) {
    if (self) self->TakeMusic(song, clip);
  };
  const auto fail = [self = Ref(this), song](const SongRow& failed) {
    if (!self || self->abtestWantLoading != song) return;
    if (failed) return self->LoadFullSong(song);
    self->abtestWantLoading = nullptr;  // a play has begun
    FreeClip(std::exchange(self->abtestClip, nullptr));
  };
  PlaySongPreviewManager::Instance()->PlayPreview(song, take, fail);
}

void AudioEffectManager::LoadFullSong(const SongRow& song) {
  const auto take = [self = Ref(this), song](const Ref<AudioClip>& clip) {
    if (self) self->TakeMusic(song, clip);
  };
  SongSound::Of(*song).Load({.stallTime = 5, .retries = 2}, take);
}

void AudioEffectManager::TakeMusic(const SongRow& song, const Ref<AudioClip>& clip) {
  if (song != abtestWantLoading) {
    if (clip) LogError("trying to load complete another song: " + song->songName);
    return;
  }
  isLoading_ = false;
  if (clip) FreeClip(std::exchange(abtestClip, clip));
  // Without it the music that there was goes on, or comes back.
  PlayIfWanted(clip ? clip : bgAu->clip() ? bgAu->clip() : _bgEffect);
}

void AudioEffectManager::PlayIfWanted(const Ref<AudioClip>& clip) {
  if (isWanted_) PlayBGWithSong(clip);
}

void AudioEffectManager::ResetBGMusic() {
  if (!bgAu || !bgAu->clip()) return;
  if (!abtestWantLoading || abtestWantLoading != AskedByPlay().song()) return PlayDelayBG();
  bgAu->SetTime(0);
  PlayBGWithSong(bgAu->clip());
}

void AudioEffectManager::CheckAudioSession() {
  if (NetworkReachability() == Reachability::None) PlayDelayBG();
}

// ---- When it ends, and how loud it is

void AudioEffectManager::StopBG(bool stop, bool fade) {
  KillDelayBG();
  isWanted_ = false;
  if (!bgAu) return;
  previewAu->Stop();
  if (!fade) return EndMusic();
  KillTweens(*bgAu);
  fadeOut_ = TweenVolume(*bgAu, 0, kFadeOut).SetRealTime().OnComplete([this, stop] {
    if (stop) EndMusic();
  });
}

void AudioEffectManager::EndMusic() {
  SetMusicVolume(0);
  bgAu->Stop();
}

void AudioEffectManager::MuteBGSound(bool isMuted) {
  if (std::exchange(mute, isMuted) == isMuted || !bgAu) return;
  KillTweens(*bgAu, true);
  if (mute) {
    StopBG(true, true);
  } else {
    PlayBG();
  }
}

// Whoever sets it ends the fade that runs.
void AudioEffectManager::SetMusicVolume(float volume) {
  KillTweens(*bgAu);
  bgAu->SetVolume(volume);
}

void AudioEffectManager::SetVolumBGmusic(float volume, bool forceMute) {
  if (!bgAu) return;
  if (mute || IsInPlay()) volume = 0;
  SetMusicVolume(volume);
  previewAu->SetVolume(volume);
  volumForceMute = forceMute;
  isFaded_ = false;
}

void AudioEffectManager::FadeVolumeBGMusic(float volume, float seconds, bool forceMute, float musicVolume) {
  if (!bgAu || IsInPlay()) return;
  previewAu->SetVolume(volume);
  if (mute) return;
  KillTweens(*bgAu);
  TweenVolume(*bgAu, IsPreviewPlaying() ? 0 : volume, seconds).SetRealTime();
  SetVolumeOfPlaying(volume);
  volumForceMute = forceMute;
  forceVolume = musicVolume;
  isFaded_ = volume == 0;
}

void AudioEffectManager::BringBack(const SongRow& song) {
  if (fadeOut_.IsRunning()) EndMusic();  // else none would start
  PlayBGwithCache(song);
}

// ---- Around a video

void AudioEffectManager::StopForVideo() {
  PlaySongPreviewManager::Instance()->Enter(kVideo);
  PlaySongPreviewManager::Instance()->StopPreview();
}

void AudioEffectManager::GoOnAfterVideo() {
  PlaySongPreviewManager::Instance()->Leave(kVideo);
}

// ---- Previews

void AudioEffectManager::PlayPreviewSong(const Ref<AudioClip>& clip, bool isAskedFor) {
  constexpr float kFadeIn = 0.5f;
  if (!previewAu) return;
  StopActionPhaseBackgroundIdle();
  previewAu->Stop();
  SetMusicVolume(0);
  PutClip(*previewAu, clip);
  KillTweens(*previewAu);
  previewAu->SetVolume(isAskedFor ? 1 : 0);
  previewAu->SetLoop(true);
  previewAu->Play();
  if (!isAskedFor) TweenVolume(*previewAu, forceVolume, kFadeIn).SetRealTime();
}

void AudioEffectManager::SinkPreview() {
  if (!IsPreviewPlaying() || previewAu->volume() <= forceVolume) return;
  KillTweens(*previewAu);
  TweenVolume(*previewAu, forceVolume, 1).SetRealTime();
}

// The clip before is freed, unless somebody else holds it.
void AudioEffectManager::PutClip(AudioSource& source, const Ref<AudioClip>& clip) {
  const Ref<AudioClip> before = source.clip();
  source.SetClip(clip);
  FreeClip(before);
}

void AudioEffectManager::StopPreviewSong() {
  if (!previewAu || !previewAu->IsPlaying()) return;
  previewAu->Stop();
  gc::Async::Call([this] { WaitForPlayBGSong(); }, kAfterPreview).SetOwner(this);
}

void AudioEffectManager::ForceStopPreviewSong() {
  if (!previewAu || !previewAu->IsPlaying()) return;
  previewAu->Stop();
  if (!PlaySongPreviewManager::LightsCards()) PlayBGwithCache(nullptr, kAfterPreview);
}

void AudioEffectManager::ForgetPreviewSong() {
  if (previewAu && !previewAu->IsPlaying()) PutClip(*previewAu, nullptr);
}

void AudioEffectManager::WaitForPlayBGSong() {
  if (mute || previewAu->IsPlaying() || IsInPlay()) return;
  SetMusicVolume(volumForceMute ? 0 : forceVolume);
  if (!bgAu->IsPlaying()) PlayBGwithCache(nullptr, kBeforeNewStart);
}
