/*
 * Drives the native song player and keeps, once per run, a copy of what was sent to it. Setters
 * bring a value into range, compare it with the copy and pass on only real changes; volume, speed
 * and pitch setting are answered from the copy, while the state of the file and of playback is
 * asked of the player. OpenAudio and CloseAudio reset what belongs to one song, and volume and
 * speed outlast it.
 */
#include "audio/sp.h"

#include "audio/native_player.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/time/clock.h"
#include "game.h"
#include "services/device.h"
#include "services/sound_devices.h"

namespace {

constexpr double PP_INTERVAL = 0.1;  // seconds for which a reckoned position is trusted
// Compared with the value last sent, so small steps add up: from 0.5, a volume of 0.5004 is
// dropped but 0.5011 goes through.
constexpr float kLeastChange = 0.001f;
constexpr int kFirstLevelWithProperties = 17;

// The rate and buffer size here hold where the device gives none. `playingPosition` and
// `ppTimeStamp` belong together: the position was true at that moment, and smoothPlayingPosition
// reckons on from it.
struct SongSoundState {
  int sampleRate = 44100, bufferSize = 512;
  std::string mp3Path;
  float duration = 0, volume = 1, speed = 1, slowdown = 1;
  bool preservePitch = false;
  float playingPosition = 0;
  double ppTimeStamp = 0;
};
SongSoundState& state() {
  return PerRun<SongSoundState>();
}

// The player knows one speed only, the product: speed 2 with a slowdown of 0.5 plays at 1. Hence a
// change of either sends both.
void SendSpeed() {
  nativecpp::SetPlayingSpeed(state().speed * state().slowdown);
}

void SPLog(const char* line) {
  LogInfo(line);
}

}  // namespace

void SP::Init(bool verbose) {
  if (verbose) {
    AttachNativeCallback();
    nativecpp::VerboseLog();
  }
  // Has to precede Init2, which is given the values read here.
  ReadSampleRateBufferSize();
  nativecpp::Init2(state().sampleRate, state().bufferSize);
}

void SP::AttachNativeCallback() {
  nativecpp::SetLogFunc(SPLog);
}
int SP::GetSDKLevel() {
  return device().sdkLevel;
}

void SP::ReadSampleRateBufferSize() {
  if (GetSDKLevel() < kFirstLevelWithProperties) return;
  const auto read = [](std::string_view property, int& value) {
    // An answer that is no number leaves the default in place.
    if (const auto answer = ParseInt(soundDevices().getProperty(property))) value = int(*answer);
  };
  read("android.media.property.OUTPUT_SAMPLE_RATE", state().sampleRate);
  read("android.media.property.OUTPUT_FRAMES_PER_BUFFER", state().bufferSize);
}

int SP::sampleRate() {
  return state().sampleRate;
}
int SP::bufferSize() {
  return state().bufferSize;
}

void SP::OpenAudio(const std::string& path, std::optional<float> speed, std::optional<bool> preservePitch) {
  SongSoundState& s = state();
  // A failed one isn't open: downloaded anew, it opens under the same path.
  if (isAudioError()) s.mp3Path.clear();
  // For a path already open this returns before `speed` and `preservePitch` are looked at, so they
  // have no effect then.
  if (path.empty() || path == s.mp3Path || !FileExists(path)) return;
  s.mp3Path = path;
  s.duration = s.playingPosition = 0;
  // A stamp this old makes smoothPlayingPosition ask the player, not reckon on from the song
  // before.
  s.ppTimeStamp = 0;
  if (speed) s.speed = *speed;
  // Reset before SendSpeed, or the new song would begin with the slowdown of the last.
  s.slowdown = 1;
  if (preservePitch) s.preservePitch = *preservePitch;
  nativecpp::SetPreservePitch(s.preservePitch);
  SendSpeed();
  nativecpp::OpenFile(path);
}

void SP::CloseAudio() {
  SongSoundState& s = state();
  if (s.mp3Path.empty()) return;
  // Without this OpenAudio would take the same path for open and not load it again.
  s.mp3Path.clear();
  s.duration = s.playingPosition = 0;
  s.ppTimeStamp = 0;
  nativecpp::CloseFile();
}

bool SP::isOpeningAudio() {
  return nativecpp::IsOpeningFile();
}
bool SP::isReadyToPlay() {
  return nativecpp::IsFileOpenOK();
}
bool SP::isAudioError() {
  return nativecpp::IsOpenFileError();
}

float SP::duration() {
  // Asked again on each call until the player gives a length above 0, then kept until another file
  // opens or this one closes.
  if (state().duration <= 0) state().duration = nativecpp::GetDuration();
  return state().duration;
}

float SP::volume() {
  return state().volume;
}
void SP::SetVolume(float volume) {
  // Clamped before comparing, so 1.3 at full volume sends nothing.
  volume = Clamp01(volume);
  if (std::abs(volume - state().volume) < kLeastChange) return;
  nativecpp::SetVolume(state().volume = volume);
}

float SP::playingSpeed() {
  return state().speed;
}
void SP::SetPlayingSpeed(float speed) {
  speed = std::clamp(speed, 1.0f, 4.0f);
  if (std::abs(speed - state().speed) < kLeastChange) return;
  state().speed = speed;
  SendSpeed();
}
void SP::SetSlowdown(float factor) {
  factor = Clamp01(factor);
  if (std::abs(factor - state().slowdown) < kLeastChange) return;
  state().slowdown = factor;
  SendSpeed();
}

bool SP::preservePitch() {
  return state().preservePitch;
}
void SP::SetPreservePitch(bool preserve) {
  if (preserve == state().preservePitch) return;
  nativecpp::SetPreservePitch(state().preservePitch = preserve);
}

float SP::playingPosition() {
  return nativecpp::GetPlayingPosition();
}
void SP::SetPlayingPosition(float seconds) {
  SongSoundState& s = state();
  s.playingPosition = std::clamp(seconds, 0.0f, duration());
  // The target becomes the new base for reckoning, so for the next 0.1 seconds
  // smoothPlayingPosition counts from there without asking the player. A seek to 90 in a song of
  // 60 seconds goes to 60.
  s.ppTimeStamp = Time().RealTime();
  nativecpp::Seek(s.playingPosition);
}

float SP::smoothPlayingPosition() {
  SongSoundState& s = state();
  const double now = Time().RealTime();
  // If the player said 10 and 0.05 seconds have passed at speed 2 without slowdown, the answer is
  // 10.1. The base stays as it is, so reckoning errors don't pile up.
  if (now - s.ppTimeStamp < PP_INTERVAL)
    return float(s.playingPosition + (now - s.ppTimeStamp) * s.speed * s.slowdown);
  s.ppTimeStamp = now;
  return s.playingPosition = nativecpp::GetPlayingPosition();
}

void SP::Play() {
  nativecpp::Play();
}
void SP::Pause() {
  nativecpp::Pause();
}
void SP::TogglePlayPause() {
  nativecpp::TogglePlayPause();
}
void SP::SetPlayPause(bool play) {
  nativecpp::SetPlayPause(play);
}
bool SP::isPlaying() {
  return nativecpp::IsPlaying();
}
void SP::OnPauseChanged(bool paused) {
  paused ? nativecpp::OnBackground() : nativecpp::OnForeground();
}

std::optional<SP::BeatInfo> SP::GetBeatInfo(const std::string& path) {
  const std::vector<std::string> fields = Split(nativecpp::DetectBeat(path), '|');
  // The third field is read as the duration and the fifth as the tempo, so "ok|a|180|b|128" gives
  // 180 seconds at 128. An error, too few fields or a value that is no number gives none.
  if (fields.size() < 5 || fields[0] == "error") return {};
  const auto bpm = ParseInt(fields[4]), duration = ParseInt(fields[2]);
  if (!bpm || !duration) return {};
  return BeatInfo{int(*bpm), float(*duration), 0};
}
