/*
 * Hands the game's calls on to the static player SP and keeps no state itself, so a volume, speed
 * or position set by one method also holds for the others.
 */
#include "audio/cantrel_native_audio.h"

#include "audio/audio_questions.h"
#include "audio/sp.h"

void CantrelNativeAudio::OnCreated() {
  SP::Init();
}
void CantrelNativeAudio::OnPaused(bool paused) {
  SP::OnPauseChanged(paused);
}

void CantrelNativeAudio::OpenAudio(const std::string& path) {
  SP::OpenAudio(path, 1);
}
void CantrelNativeAudio::CloseAudio() {
  SP::CloseAudio();
}

float CantrelNativeAudio::GetClipLength() {
  // The stored length of an imported song steps in while the player reports none. The tiny last
  // resort can be divided by, unlike 0.
  if (const float length = SP::duration(); length > 0) return length;
  return AskedByAudio().importedSongLength().value_or(1e-15f);
}

float CantrelNativeAudio::GetCurrentVolume() {
  return SP::volume();
}
float CantrelNativeAudio::GetCurrentTimeInClip() {
  return SP::playingPosition();
}
bool CantrelNativeAudio::IsPlay() {
  return SP::isPlaying();
}
void CantrelNativeAudio::SetPlayOrPause(bool play) {
  SP::SetPlayPause(play);
}

// The silence comes from the pause; the volume stays as it was.
void CantrelNativeAudio::PlayMuteAtStart() {
  SP::SetPlayingPosition(0);
  SP::Pause();
}

void CantrelNativeAudio::PlayAtPostion(float second, float volume, float speed) {
  // Speed, volume and position are set before the start, so that nothing is heard with the old
  // ones.
  PlayChangeSpeedAndVolume(volume, speed);
  SP::SetPlayingPosition(second);
  SP::Play();
}

void CantrelNativeAudio::PlayChangeSpeedAndVolume(float volume, float speed) {
  SP::SetPlayingSpeed(speed);
  SP::SetVolume(volume);
}

void CantrelNativeAudio::SetPlayingSpeed(float speed) {
  SP::SetPlayingSpeed(speed);
}
void CantrelNativeAudio::SetChangePitch(bool change) {
  SP::SetPreservePitch(!change);
}
void CantrelNativeAudio::SetVolume(float volume) {
  SP::SetVolume(volume);
}
void CantrelNativeAudio::Seek(float second) {
  SP::SetPlayingPosition(second);
}
