/*
 * Runs the menu music on bgAu and song previews on previewAu; a preview that starts turns the
 * music down to 0 and bars it from starting meanwhile. Delayed starts go through Schedule() to
 * PlayDelayBG(), which settles the song, asks PlaySongPreviewManager for leave and then plays the
 * clip in abtestClip or loads another. BringBack() is the way without a delay. isWanted_ tells
 * whether a clip that arrives late may still be played, and StopBG() clears it together with the
 * waiting start.
 */
#include "audio/audio_effect_manager.h"
#include "audio/audio_questions.h"
#include "audio/play_song_preview_manager.h"
#include "audio/song_sound.h"
#include "base/bus/async.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/play_questions.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"

namespace {

constexpr const char* PLAY_BG_SOUND_ID = "Async_Play_BG_Sound";
constexpr const char* kMusicSwitch = "soundbackground";
constexpr float kMusicVolume = 0.5f;
constexpr float kFadeOut = 1;             // all in seconds
constexpr float kAfterPreview = 2;        // of silence
constexpr float kBeforeNewStart = 0.75f;  // more
constexpr float kAfterForcedStart = 1;
constexpr float kLookAgain = 0.5f;  // while a preview is on its way, or the music before fades out

}  // namespace

bool AudioEffectManager::IsMusicOn() {
  return preferences().GetInt(kMusicSwitch, 1) != 0;
}
void AudioEffectManager::SetMusicOn(bool isOn) {
  preferences().SetInt(kMusicSwitch, isOn ? 1 : 0);
  preferences().Save();
  // The switch is saved before this, because OnMusicSwitch() and the starts of music read it again
  // through IsMusicOn().
  MuteBGSound(!isOn);
  PlaySongPreviewManager::Instance()->OnMusicSwitch();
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
  // The id is what lets KillDelayBG() cancel a start that still waits.
  gc::Async::Call([this, song] { PlayDelayBG(song); }, delay, PLAY_BG_SOUND_ID).SetOwner(this);
}

void AudioEffectManager::KillDelayBG() {
  gc::Async::Kill(PLAY_BG_SOUND_ID);
}

void AudioEffectManager::OnForcePlayBG(Message&) {
  Schedule(nullptr, kAfterForcedStart);
}

void AudioEffectManager::PlayDelayBG(SongRow song) {
  if (!bgAu) return;
  PlaySongPreviewManager& previews = *PlaySongPreviewManager::Instance();
  // What the player taps goes first.
  if (previews.Coming() || fadeOut_.IsRunning()) return PlayBG(song, kLookAgain);
  if (!song) song = AskedByPlay().song();
  // With a song the preview manager must agree here; without one PlayIntro() asks it later, just
  // before it plays.
  if (song && !previews.TakeAsMusic(song)) return;
  isWanted_ = true;
  if (!song) return PlayIntroIn(0);

  abtestSongClipBg = song;
  // The same song plays from the clip in memory, and a load that already runs for this row isn't
  // begun a second time.
  if (abtestClip && clipSong_->Equals(*song)) {
    PlayBGWithSong(abtestClip);
  } else if (!isLoading_ || abtestWantLoading != song) {
    LoadMusic(song);
  }
}

void AudioEffectManager::PlayBGWithSong(const Ref<AudioClip>& clip) {
  // A fade that runs bars the start, since its end may call EndMusic() and stop the new music.
  if (!bgAu || !clip || fadeOut_.IsRunning() || mute || previewAu->IsPlaying() || IsInPlay()) return;
  StopActionPhaseBackgroundIdle();
  // With volumForceMute the music still starts, at volume 0.
  SetMusicVolume(volumForceMute ? 0 : kMusicVolume);
  PutClip(*bgAu, clip);
  bgAu->SetLoop(true);
  if (!bgAu->IsPlaying()) bgAu->Play();
}

// ---- The sound of a song

void AudioEffectManager::LoadMusic(const SongRow& song) {
  // Names the newest request, against which TakeMusic() checks each clip that arrives.
  abtestWantLoading = song;
  isLoading_ = true;
  const auto take = [self = Ref(this), song](const Ref<AudioClip>& clip) {
    if (self) self->TakeMusic(song, clip);
  };
  SongSound::Of(*song).Load({.stallTime = 5, .retries = 2}, take);
}

void AudioEffectManager::TakeMusic(const SongRow& song, const Ref<AudioClip>& clip) {
  // If A is asked for and then B, the clip of A is turned away here and isLoading_ stays true for
  // B.
  if (song != abtestWantLoading) {
    if (clip) LogError("trying to load complete another song: " + song->songName);
    return;
  }
  isLoading_ = false;
  if (clip) {
    FreeClip(std::exchange(abtestClip, clip));
    clipSong_ = song;
    PlayIfWanted(clip);
  } else if (isWanted_) {
    // After a failed load the clip that bgAu had goes on, or else the music of the house.
    BringBack(nullptr);
  }
}

void AudioEffectManager::PlayIfWanted(const Ref<AudioClip>& clip) {
  if (isWanted_) PlayBGWithSong(clip);
}

void AudioEffectManager::ResetBGMusic() {
  if (!bgAu || !bgAu->clip()) return;
  bgAu->SetTime(0);
  PlayDelayBG();
}

void AudioEffectManager::CheckAudioSession() {
  if (NetworkReachability() == Reachability::None) PlayDelayBG();
}

// ---- When it ends, and how loud it is

void AudioEffectManager::StopBG(bool stop, bool fade) {
  KillDelayBG();
  // A load that ends after this still fills abtestClip but doesn't play.
  isWanted_ = false;
  if (!bgAu) return;
  previewAu->Stop();
  if (!fade) return EndMusic();
  KillTweens(*bgAu);
  // With stop false the source isn't stopped after the fade: it runs on at volume 0 and keeps its
  // place in the song.
  fadeOut_ = TweenVolume(*bgAu, 0, kFadeOut).SetRealTime().OnComplete([this, stop] {
    if (stop) EndMusic();
  });
}

void AudioEffectManager::EndMusic() {
  SetMusicVolume(0);
  bgAu->Stop();
}

void AudioEffectManager::MuteBGSound(bool isMuted) {
  // mute takes the new value even when there is no source to act on.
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
  // Doesn't change the volume just set; it makes the next PlayBGWithSong() begin at 0.
  volumForceMute = forceMute;
}

bool AudioEffectManager::IsMusicHeard() const {
  return bgAu && bgAu->IsPlaying() && bgAu->volume() > 0 && !fadeOut_.IsRunning();
}

// Brings music back at once. A null song means the last clip in bgAu, or the music of the house if
// it has none.
void AudioEffectManager::BringBack(const SongRow& song) {
  isWanted_ = true;
  if (!bgAu || InIntro) return;
  // A fade left running would make PlayDelayBG() wait and PlayBGWithSong() return without playing,
  // so it is cut short here.
  if (fadeOut_.IsRunning()) EndMusic();
  KillDelayBG();
  mute = !IsMusicOn();
  if (mute) return;
  if (song) return PlayDelayBG(song);
  const Ref<AudioClip> last = bgAu->clip() ? bgAu->clip() : _bgEffect;
  // Only the clip that was loaded for a song has a row; other music is offered without one.
  const SongRow itsSong = last == abtestClip ? clipSong_ : nullptr;
  if (!PlaySongPreviewManager::Instance()->TakeAsMusic(itsSong)) return;
  abtestSongClipBg = itsSong;
  PlayBGWithSong(last);
}

// Music below a preview goes on unheard, so that it needn't begin anew.
void AudioEffectManager::Silence() {
  if (!bgAu) return;
  if (IsMusicHeard()) return StopBG(true, true);
  KillDelayBG();
  isWanted_ = false;
  previewAu->Stop();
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
  // A preview asked for is at full volume at once; a suggested one rises from 0 to 0.5 within half
  // a second.
  previewAu->SetVolume(isAskedFor ? 1 : 0);
  previewAu->SetLoop(true);
  previewAu->Play();
  if (!isAskedFor) TweenVolume(*previewAu, kMusicVolume, kFadeIn).SetRealTime();
}

void AudioEffectManager::SinkPreview() {
  // Only ever lowers: a preview at 1 sinks to 0.5, while a suggested one that still fades in is
  // left alone.
  if (!IsPreviewPlaying() || previewAu->volume() <= kMusicVolume) return;
  KillTweens(*previewAu);
  TweenVolume(*previewAu, kMusicVolume, 1).SetRealTime();
}

// The clip before is freed, unless somebody else holds it.
void AudioEffectManager::PutClip(AudioSource& source, const Ref<AudioClip>& clip) {
  // Holds the old clip over SetClip(), so that FreeClip() gets it after the source has let go of
  // it.
  const Ref<AudioClip> before = source.clip();
  source.SetClip(clip);
  FreeClip(before);
}

void AudioEffectManager::StopPreviewSong() {
  if (!previewAu || !previewAu->IsPlaying()) return;
  previewAu->Stop();
  // The check comes after the silence, because another preview or a match may have begun in those
  // two seconds.
  gc::Async::Call([this] { WaitForPlayBGSong(); }, kAfterPreview).SetOwner(this);
}

void AudioEffectManager::ForceStopPreviewSong() {
  if (!previewAu || !previewAu->IsPlaying()) return;
  previewAu->Stop();
  if (!PlaySongPreviewManager::LightsCards()) PlayBGwithCache(nullptr, kAfterPreview);
}

void AudioEffectManager::ForgetPreviewSong() {
  // A preview that plays keeps its clip.
  if (previewAu && !previewAu->IsPlaying()) PutClip(*previewAu, nullptr);
}

void AudioEffectManager::WaitForPlayBGSong() {
  if (previewAu->IsPlaying() || IsInPlay()) return;
  // Music that runs on unheard is asked for by its own song. Otherwise a new start waits 0.75
  // seconds more, which after StopPreviewSong() makes 2.75 seconds in all.
  bgAu->IsPlaying() ? PlayBGwithCache(abtestSongClipBg) : PlayBGwithCache(nullptr, kBeforeNewStart);
}
