/*
 * Two ways to play music. OrvNativeAudio wraps the second player and turns most calls away until
 * LoadMusicPlayer has succeeded; OrvSoundControl drives an AudioSource of the engine. The two meet
 * in LoadNativeMusicFromPath: it finds the file in the writable folder, or copies it there out of
 * the app's package, has OrvNativeAudio load it and then tells the callback. Loading doesn't call
 * Init, which sets up the second player once.
 */
#include "devtools/samples/native_audio.h"

#include <filesystem>

#include "base/files/file_utilities.h"
#include "base/net/www.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "services/second_player.h"

using quillet::WebRequest::WWW;
using quillet::WebRequest::WWWType;

DESCRIBE(OrvNativeAudio) {}
DESCRIBE(OrvSoundControl) {
  field("isShowLog", &OrvSoundControl::isShowLog);
  field("audioSource", &OrvSoundControl::audioSource);
}

namespace {

// An exception is logged as an error with its own mark; an assert leaves no line.
void LogAs(const std::string& name, const std::string& log, LogType type) {
  switch (type) {
    case LogType::Error: return LogV2::LogError(name + "->" + log);
    case LogType::Warning: return LogV2::LogWarning(name + "->" + log);
    case LogType::Log: return LogV2::Log(name + "->" + log);
    case LogType::Exception: return LogV2::LogError(name + " Exception->" + log);
    case LogType::Assert: return;
  }
}

std::string NotLoaded(const char* operation) {
  return std::string(operation) + " Not load audio file by Native";
}

}  // namespace

// ---- The second player

void OrvNativeAudio::Init() {
  constexpr int kSampleRate = 44100, kBufferSize = 512;
  // Later calls do nothing, so the second player is set up once for each object.
  if (hasInited) return;
  ShowLog("Init() NativeAudio Android SDK version: " + std::to_string(GetSDKLevel()));
  secondPlayer().SuperpoweredExample(kSampleRate, kBufferSize);
  secondPlayer().onSetChangePitch(false);
  hasInited = true;
}

bool OrvNativeAudio::LoadMusicPlayer(const std::string& filePath) {
  // fullFilePath keeps its value through a failed load, so it only counts together with isLoad.
  if (isLoad && filePath == fullFilePath) {
    ShowLog("LoadMusicPlayer() \nThis file is already loaded: " + filePath);
    return true;
  }
  const std::optional<int64_t> size = FileSize(filePath);
  // A path without a file also ends the use of the one before: until a load succeeds, the calls
  // that check isLoad are turned away.
  isLoad = size.has_value();
  if (!isLoad) {
    ShowLog("LoadMusicPlayer() File Not Exists: " + filePath, LogType::Error);
    return false;
  }
  // The size is passed as an int, so a file must be smaller than 2^31 bytes.
  secondPlayer().onSettingMusicPlayer(filePath, 0, int(*size));
  fullFilePath = filePath;
  ShowLog("LoadMusicPlayer() File Exists to get Native Audio: " + filePath);
  return true;
}

// The guard of the calls below. Its warning appears only while isLog is on, but the refusal holds
// either way.
bool OrvNativeAudio::Has(const char* operation) {
  if (!isLoad) ShowLog(NotLoaded(operation), LogType::Warning);
  return isLoad;
}

void OrvNativeAudio::PlayAtPostion(int64_t timeMS, float volume, float pitch) {
  if (!Has("PlayAtPostion")) return;
  secondPlayer().onPlayAtPosition(timeMS, volume, pitch);
  LogV2::Log("timeMS: " + std::to_string(timeMS) + "\tvolume: " + ToText(volume) +
             "\tpitch: " + ToText(pitch));
  ChangeVolume(volume);
}
void OrvNativeAudio::PlayMuteAtStart() {
  if (!Has("PlayMuteAtStart")) return;
  LogV2::Log("PlayMuteAtStart");
  // From the start, at volume 0 and normal pitch: it runs unheard until a volume is set.
  secondPlayer().onPlayAtPosition(0, 0, 1);
}
void OrvNativeAudio::SetPlayOrPause(bool isPlay) {
  if (Has("SetPlayOrPause")) secondPlayer().onPlayPause(isPlay);
}
void OrvNativeAudio::PlayChangePitchAndVolume(float volume, float pitch) {
  if (Has("PlayChangePitchAndVolume")) secondPlayer().onChangeVolumeAndPitch(volume, pitch);
}
void OrvNativeAudio::ChangePitch(float pitch) {
  if (Has("ChangePitch")) secondPlayer().onChangePitch(pitch);
}
void OrvNativeAudio::SetOnChangePitch(bool onNoChange) {
  if (Has("SetOnChangePitch")) secondPlayer().onSetChangePitch(onNoChange);
}
// These two warn whether or not the log is on.
void OrvNativeAudio::ChangeVolume(float volume) {
  isLoad ? secondPlayer().onChangeVolume(volume) : LogV2::LogWarning(NotLoaded("ChangeVolume"));
}
void OrvNativeAudio::Seek(float seekToMS) {
  isLoad ? secondPlayer().onSeek(seekToMS) : LogV2::LogWarning(NotLoaded("Seek"));
}

float OrvNativeAudio::GetClipLength() {
  // From milliseconds to seconds: 183500 gives 183.5, as the cast comes before the division.
  // Without a file it is 1 and not 0, so a caller can divide by it.
  return Has("GetClipLength()") ? float(secondPlayer().onClipLength()) / 1000 : 1;
}
float OrvNativeAudio::GetCurrentTimeInClip() {
  return Has("GetCurrentTimeInClip()") ? secondPlayer().onCurrentTimeInClip() / 1000 : 0;
}
float OrvNativeAudio::GetCurrentVolume() {
  return Has("GetCurrentVolume()") ? secondPlayer().onGetCurrentVolume() : 1;
}
bool OrvNativeAudio::IsPlay() {
  return Has("IsPlay()") && secondPlayer().onIsPlay();
}
void OrvNativeAudio::ReleaseOldData() {
  secondPlayer().onReleaseData();
}

void OrvNativeAudio::ShowLog(const std::string& log, LogType logType) {
  if (isLog) LogAs("OrvNativeAudio", log, logType);
}

// ---- The engine's own

void OrvSoundControl::OnCreated() {
  // A source that was set beforehand is kept.
  if (!audioSource) audioSource = object().Add<AudioSource>();
}

void OrvSoundControl::LoadAudioClip(Ref<AudioClip> clip) {
  // Set first, because SetupInfo reads it.
  mainClip = std::move(clip);
  SetupInfo();
  SetupForReduceLatency();
}
void OrvSoundControl::SetupInfo() {
  audioSource->SetClip(mainClip);
  // Without a clip the length counts as 1, as in GetClipLength.
  timeClip = mainClip ? mainClip->length() : 1;
}
// The output runs before the first note is wanted.
void OrvSoundControl::SetupForReduceLatency() {
  // The volume goes down before the start, so nothing is heard of it.
  audioSource->SetVolume(0);
  audioSource->Play();
}

void OrvSoundControl::PlaySound(float fromTime, float speed, float volume) {
  audioStatus = OrvSoundStatus::PLAYING;
  audioSource->SetPitch(speed);
  audioSource->SetTime(fromTime);
  // Raised after the jump to fromTime; the other way round, a bit of the old place could be heard.
  audioSource->SetVolume(volume);
  // After SetupForReduceLatency or StopSound the source usually still runs, unheard. Only one that
  // was paused or has ended needs a start.
  if (!audioSource->IsPlaying()) audioSource->Play();
}
void OrvSoundControl::StopSound() {
  audioStatus = OrvSoundStatus::STOP;
  // Only muted: the source runs on, so the next PlaySound can begin without starting it.
  audioSource->SetVolume(0);
}
void OrvSoundControl::SetPause(bool isPause) {
  // Acts only on a change: a pause while it plays, or a resume while it doesn't. Asking twice for
  // the same does nothing.
  if (isPause == IsPlaying()) isPause ? audioSource->Pause() : audioSource->Play();
}

void OrvSoundControl::LoadNativeFromPersistentPath(const std::string& path, const Loaded& callback) {
  // On failure the status stays as it was, which is UNKNOWN when LoadNativeMusicFromPath led here.
  const bool isLoaded = OrvNativeAudio::Instance()->LoadMusicPlayer(path);
  if (isLoaded) {
    audioStatus = OrvSoundStatus::READY;
    SetupInfo();
    SetupForReduceLatency();
  }
  // Comes last, so a callback that asks for the status after a success finds READY.
  if (callback) callback(isLoaded);
}

void OrvSoundControl::LoadNativeMusicFromPath(const std::string& path, Loaded callback) {
  audioStatus = OrvSoundStatus::UNKNOWN;
  // Of the path only the file name is used from here on, so songs in different folders need
  // different names.
  const std::string name = std::filesystem::path(path).filename();
  // Such a path points into an Android package, which can't be opened like a plain file. With
  // other paths the file is expected in the writable folder under its name: "/a/b/song.mp3" is
  // looked up as "song.mp3".
  if (path.find("jar:file://") == path.npos)
    return LoadNativeFromPersistentPath(FileUtilities::GetWritablePath(name), callback);
  const std::string cached = FileUtilities::GetWritablePath("Orv_Native_" + name);
  // A copy from an earlier call spares the second reading.
  if (FileExists(cached)) return LoadNativeFromPersistentPath(cached, callback);
  StartRoutine(CacheFromStreammingAssetToPersistent(path, cached, std::move(callback)));
}

// The parameters are values because the routine goes on after its caller has returned; references
// would dangle after the first co_await.
Routine OrvSoundControl::CacheFromStreammingAssetToPersistent(std::string path, std::string cached,
                                                              Loaded callback) {
  const WWW www(path, WWWType::Bytes);
  co_await www;
  // Nothing is written after a failed request, so an error never leaves a file that later calls
  // would take for the song.
  const bool isSaved = www.error().empty() && WriteFile(cached, www.bytes());
  co_await RealSeconds(0.1);
  if (isSaved) {
    ShowLog("LoadNativeMusicFromPath From Persistent Path:" + cached);
    LoadNativeFromPersistentPath(cached, callback);
  } else if (callback) {
    // The other branch leaves the callback to LoadNativeFromPersistentPath, so it is called once
    // either way.
    callback(false);
  }
}

void OrvSoundControl::ShowLog(const std::string& log, LogType logType) {
  if (isShowLog) LogAs("OrvSoundControl", log, logType);
}
