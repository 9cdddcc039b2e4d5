#pragma once

#include <string>

#include "base/bus/singletons.h"

// How the game speaks to the song player.
class CantrelNativeAudio : public MonoSingleton<CantrelNativeAudio> {
 public:
  void OpenAudio(const std::string& path);
  void CloseAudio();
  float GetClipLength();  // seconds; never 0, and 1e-15 as long as nobody knows
  float GetCurrentVolume();
  float GetCurrentTimeInClip();
  bool IsPlay();

  void SetPlayOrPause(bool play);
  void PlayMuteAtStart();
  void PlayAtPostion(float second, float volume, float speed);
  void PlayChangeSpeedAndVolume(float volume, float speed);
  void SetPlayingSpeed(float speed);
  void SetChangePitch(bool change);  // true: the pitch follows the speed
  void SetVolume(float volume);
  void Seek(float second);

  // Called when the intro starts, and before a file is opened. Nothing needs to be done there.
  void Init() {}
  void OnAVRestart() {}

  void OnCreated() override;
  void OnPaused(bool paused) override;
};
