#pragma once

#include <memory>
#include <string>

#include "engine/sound/sound_data.h"

// The entry points of the song player. There is one player with one open file; a developer tool that wants a
// second makes an engine::SongVoice of its own. Main thread only, every call returns at once.
namespace nativecpp {

// Later log lines of the player go to that function; it must live as long as the run.
void SetLogFunc(void (*log)(const char* line));
// From now on each command is a log line.
void VerboseLog();
// The output that the caller reckons with: the mixer's own is open already.
void Init2(int sampleRate, int bufferSize);

void OpenFile(const std::string& path);
void CloseFile();
bool IsFileOpenOK();
bool IsOpeningFile();
bool IsOpenFileError();

void Play();
void Pause();
void TogglePlayPause();
void SetPlayPause(bool play);
bool IsPlaying();

// Seconds of the song.
float GetDuration();  // 0 until the file is open
float GetPlayingPosition();
std::shared_ptr<const engine::SoundData> GetSound();  // none until the file is open
void Seek(float seconds);

void SetVolume(float volume);
void SetPreservePitch(bool preserve);
void SetPlayingSpeed(float speed);

void OnBackground();
void OnForeground();

// Analyses a file, which takes a moment: "ok|0|" + whole seconds + "|0|" + beats per minute, or "error|" and
// why.
std::string DetectBeat(const std::string& path);

}  // namespace nativecpp
