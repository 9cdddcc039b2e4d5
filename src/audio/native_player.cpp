/*
 * Turns plain function calls into calls on one SongVoice, kept in a Player for the run. Commands
 * pass through Tell(), which can log them before they act; queries use song() instead and leave no
 * log line, however often they are asked. DetectBeat() stands apart and decodes a file of its own.
 */
#include "audio/native_player.h"

#include "engine/data/text.h"
#include "engine/sound/mixer.h"
#include "engine/sound/output.h"
#include "engine/sound/song_voice.h"
#include "engine/sound/tempo.h"
#include "game.h"

namespace nativecpp {
namespace {

struct Player {
  SongVoice song{mixer()};
  void (*log)(const char*) = nullptr;
  bool verbose = false;
};

// The player, after a line that tells what it is asked to do.
Player& Tell(const std::string& command) {
  Player& player = PerRun<Player>();
  // Needs both a function and the verbose switch, set in either order. The text lives only during
  // the call, so a function that keeps it must copy it.
  if (player.verbose && player.log) player.log(command.c_str());
  return player;
}
SongVoice& song() {
  return PerRun<Player>().song;
}

}  // namespace

void SetLogFunc(void (*log)(const char*)) {
  PerRun<Player>().log = log;
}
void VerboseLog() {
  PerRun<Player>().verbose = true;
}
void Init2(int sampleRate, int bufferSize) {
  Tell("Init2 " + std::to_string(sampleRate) + " " + std::to_string(bufferSize));
}

void OpenFile(const std::string& path) {
  Tell("OpenFile " + path).song.Open(path);
}
void CloseFile() {
  Tell("CloseFile").song.Close();
}
bool IsFileOpenOK() {
  // This and the next two queries compare the same state, so at most one of them is true.
  return song().state() == SongVoice::State::Ready;
}
bool IsOpeningFile() {
  return song().state() == SongVoice::State::Opening;
}
bool IsOpenFileError() {
  return song().state() == SongVoice::State::Failed;
}

void Play() {
  Tell("Play").song.Play();
}
void Pause() {
  Tell("Pause").song.Pause();
}
void TogglePlayPause() {
  // Goes through Play() or Pause(), so the log shows one of these and not a toggle.
  SetPlayPause(!IsPlaying());
}
void SetPlayPause(bool play) {
  play ? Play() : Pause();
}
bool IsPlaying() {
  return song().IsPlaying();
}

float GetDuration() {
  return float(song().Length());
}
float GetPlayingPosition() {
  return float(song().Position());
}
std::shared_ptr<const SoundData> GetSound() {
  return song().Sound();
}
void Seek(float seconds) {
  Tell("Seek " + ToText(seconds)).song.Seek(seconds);
}

void SetVolume(float volume) {
  Tell("SetVolume " + ToText(volume)).song.SetVolume(volume);
}
void SetPreservePitch(bool preserve) {
  Tell(preserve ? "SetPreservePitch 1" : "SetPreservePitch 0").song.SetKeepsPitch(preserve);
}
void SetPlayingSpeed(float speed) {
  Tell("SetPlayingSpeed " + ToText(speed)).song.SetSpeed(speed);
}

void OnBackground() {
  Tell("OnBackground");
  // Acts on the sound output; the song itself isn't paused here.
  SuspendSound(true);
}
void OnForeground() {
  Tell("OnForeground");
  SuspendSound(false);
}

// Decodes and measures before it returns, so the caller waits. The length loses its fraction:
// 183.9 seconds gives "ok|0|183|0|" and then the tempo.
std::string DetectBeat(const std::string& path) {
  std::string error;
  const std::shared_ptr<const SoundData> sound = DecodeSoundFile(path, error);
  if (!sound) return "error|" + error;
  return "ok|0|" + std::to_string(int(sound->Length())) + "|0|" + std::to_string(MeasureTempo(*sound));
}

}  // namespace nativecpp
