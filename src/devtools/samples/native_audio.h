#pragma once

#include "base/bus/singletons.h"
#include "base/logging/log_v2.h"
#include "engine/sound/source.h"

// Hands a file to the second player and plays it there. Times are in seconds but where a name says otherwise.
class OrvNativeAudio : public MonoSingleton<OrvNativeAudio> {
 public:
  void Init();  // once, before anything plays
  // False where there is no such file; then nothing is loaded.
  bool LoadMusicPlayer(const std::string& filePath);
  bool IsLoadedSP() const { return isLoad; }

  // Without a file these warn and do nothing.
  void PlayAtPostion(int64_t timeMS, float volume, float pitch);
  void PlayMuteAtStart();
  void SetPlayOrPause(bool isPlay);
  void PlayChangePitchAndVolume(float volume, float pitch);
  void ChangePitch(float pitch);
  void ChangeVolume(float volume);
  void SetOnChangePitch(bool onNoChange);
  void Seek(float seekToMS);
  float GetClipLength();  // 1 without a file
  float GetCurrentTimeInClip();
  float GetCurrentVolume();  // the same
  bool IsPlay();
  void ReleaseOldData();

  void SetActiveLog(bool isLog) { this->isLog = isLog; }
  static int GetSDKLevel() { return 0; }  // a computer has none
  void ShowLog(const std::string& log, LogType logType = LogType::Log);

 private:
  bool Has(const char* operation);
  std::string fullFilePath;
  bool isLoad = false, hasInited = false, isLog = true;
};

enum class OrvSoundStatus : int32_t {
  NOT_READY = 1,
  READY = 2,
  PLAYING = 3,
  PAUSE = 4,
  PAUSE_BY_BACKGROUND = 5,
  STOP = 6,
  UNKNOWN = 7
};

// Plays a clip by the engine's own source, and can hand a file to the second player.
class OrvSoundControl : public MonoSingleton<OrvSoundControl> {
 public:
  using Loaded = std::function<void(bool)>;
  bool isShowLog = false;
  Ref<AudioSource> audioSource;
  Ref<AudioClip> mainClip;

  void OnCreated() override;
  void LoadAudioClip(Ref<AudioClip> clip);
  void PlaySound(float fromTime, float speed, float volume);
  void StopSound();  // it runs on, unheard
  void SetPause(bool isPause);
  bool IsPlaying() const { return audioSource->IsPlaying(); }
  float GetTimeInPlayNow() const { return audioSource->time(); }
  float GetCurrentClipLength() const { return timeClip; }
  OrvSoundStatus GetStatus() const { return audioStatus; }

  void LoadNativeFromPersistentPath(const std::string& path, const Loaded& callback);
  // A file of the game is copied to the player's folder first.
  void LoadNativeMusicFromPath(const std::string& path, Loaded callback);

 private:
  void SetupInfo();
  void SetupForReduceLatency();
  Routine CacheFromStreammingAssetToPersistent(std::string path, std::string cached, Loaded callback);
  void ShowLog(const std::string& log, LogType logType = LogType::Log);

  OrvSoundStatus audioStatus = OrvSoundStatus::UNKNOWN;
  float timeClip = 1;
};
