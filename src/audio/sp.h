#pragma once

#include <functional>
#include <optional>
#include <string>

// The bridge to the song player. It remembers what it sent last, and keeps from the player what repeats that
// or lies out of range. Main thread only.
class SP {
 public:
  struct BeatInfo {
    int bpm = 0;
    float duration = 0;  // seconds
    float firstBeat = 0;
  };

  static void Init(bool verbose = false);
  static void AttachNativeCallback();
  static int GetSDKLevel();
  // The format of the output, where the device tells it.
  static void ReadSampleRateBufferSize();
  static int sampleRate();
  static int bufferSize();

  // A path that is open already, or that has no file, changes nothing. What isn't given stays as it is.
  static void OpenAudio(const std::string& path, std::optional<float> speed = {},
                        std::optional<bool> preservePitch = {});
  static void CloseAudio();
  static bool isOpeningAudio();
  static bool isReadyToPlay();
  static bool isAudioError();

  static float duration();  // seconds; 0 until the file is open
  static float volume();
  static void SetVolume(float volume);  // 0 to 1
  static float playingSpeed();
  static void SetPlayingSpeed(float speed);  // 1 to 4
  static void SetSlowdown(float factor);     // of that speed, up to 1; until the next song opens
  static bool preservePitch();
  static void SetPreservePitch(bool preserve);
  static float playingPosition();
  static void SetPlayingPosition(float seconds);  // before the length is known, always 0
  // Asks the player ten times a second at most, and reckons in between.
  static float smoothPlayingPosition();

  static void Play();
  static void Pause();
  static void TogglePlayPause();
  static void SetPlayPause(bool play);
  static bool isPlaying();
  static void OnPauseChanged(bool paused);

  static std::optional<BeatInfo> GetBeatInfo(const std::string& path);
  static bool Check(bool result, const std::string& /*message*/) { return result; }
};
