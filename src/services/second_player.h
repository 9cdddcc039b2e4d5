#pragma once

#include <cstdint>
#include <functional>
#include <string>

// The phone's second player for music, beside the song's own: the functions of its library. Times are in
// milliseconds. Main thread only.
struct SecondPlayer {
  std::function<void(int samplerate, int buffersize)> SuperpoweredExample;  // opens its output
  std::function<void(const std::string& filePath, int fileAoffset, int fileAlength)> onSettingMusicPlayer;
  std::function<void(bool play)> onPlayPause;
  std::function<void(bool onNoChange)> onSetChangePitch;  // whether another speed leaves the pitch as it is
  std::function<void(float pitch)> onChangePitch;
  std::function<void(float seek)> onSeek;
  std::function<void(int64_t location, float volume, float pitch)> onPlayAtPosition;
  std::function<void(float volume)> onChangeVolume;
  std::function<void(float volume, float pitch)> onChangeVolumeAndPitch;
  std::function<bool()> onIsPlay;
  std::function<int()> onClipLength;
  std::function<float()> onCurrentTimeInClip;
  std::function<float()> onGetCurrentVolume;
  std::function<void()> onReleaseData;
  // Effects, which nobody asks for.
  std::function<void(int value)> onCrossfader = [](int) {}, onFxSelect = [](int) {}, onFxValue = [](int) {};
  std::function<void()> onFxOff = [] {};
};

// That of this run.
SecondPlayer& secondPlayer();
