// A song in the engine's own player and in the second one, side by side.

#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "base/net/www.h"
#include "devtools/samples/native_audio.h"
#include "devtools/samples/sample_desk.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "services/second_player.h"

using quillet::WebRequest::WWW;
using quillet::WebRequest::WWWType;

enum class LoadingAudioStatus : int32_t {
  Load_StreamingAsset = 1,
  Load_FromInternet = 2,
  Load_Success = 3,
  Load_Fail = 4,
  None = 5
};
DESCRIBE_ENUM(LoadingAudioStatus) {
  value("Load_StreamingAsset", LoadingAudioStatus::Load_StreamingAsset);
  value("Load_FromInternet", LoadingAudioStatus::Load_FromInternet);
  value("Load_Success", LoadingAudioStatus::Load_Success);
  value("Load_Fail", LoadingAudioStatus::Load_Fail);
  value("None", LoadingAudioStatus::None);
}

// Two paths end in SetStatus: the loads into the engine's player go through DownloadAndCacheFile
// and Take, and LoadNative goes through the callback of OrvSoundControl. SetStatus alone writes
// `status`, so the text and the group of buttons change together with it.
class NativeAudioSamples : public Component {
 public:
  Ref<Label> textInfo;
  std::vector<Ref<SceneObject>> groupUIControl;  // is there while something is loaded

  void SetStatus(LoadingAudioStatus value);
  void LoadFileFromAssetSteam();
  void LoadFileFromInternet();
  void LoadNative(const std::string& url);
  void LoadNativeAudio();
  void GetInfo();
  void Play() { OrvSoundControl::Instance()->PlaySound(0, 1, 1); }
  void Stop() { OrvSoundControl::Instance()->StopSound(); }
  void Pause() { OrvSoundControl::Instance()->SetPause(isPause = !isPause); }
  void Seek10() { OrvSoundControl::Instance()->PlaySound(10, 1, 1); }
  void OnDestroyed() override;

 private:
  using Fetched = std::function<void(const WWW*)>;
  // The name comes from the url alone. DownloadAndCacheFile and LoadNative both ask here, so for
  // the same url they look at the same file.
  static std::string CacheFile(const std::string& url) {
    return FileUtilities::GetWritablePath(KeptDownloads::NameOf(url));
  }
  Routine DownloadAndCacheFile(std::string url, bool isUseCache, Fetched callback);
  void Take(const WWW* www);

  LoadingAudioStatus status = LoadingAudioStatus::None;
  // Pause flips this and passes on the new value. Both song loads set it back to false, so the
  // first press after a load pauses.
  bool isPause = false;
};
DESCRIBE(NativeAudioSamples) {}

namespace {

// Warns by itself when the setting is missing and returns the empty text, so callers have only to
// stop on an empty result.
std::string WebSong() {
  std::string url = Setting("sampleSongUrl");
  if (url.empty())
    SampleLog("No sampleSongUrl is set: tools/library gives its player one.", LogLevel::Warning);
  return url;
}

}  // namespace

// The group is shown for Load_Success and hidden for the other four values. Starting a load
// therefore hides the buttons of the former song until the new one has come.
void NativeAudioSamples::SetStatus(LoadingAudioStatus value) {
  status = value;
  textInfo->SetText(EnumName(status));
  for (const Ref<SceneObject>& control : groupUIControl)
    control->SetActive(status == LoadingAudioStatus::Load_Success);
}

void NativeAudioSamples::LoadFileFromAssetSteam() {
  const std::string path = "jar:Firstsnow.mp3";
  isPause = false;
  LogV2::LogWarning("LoadFileFromAssetSteam:" + path);
  SetStatus(LoadingAudioStatus::Load_StreamingAsset);
  // Caching is off here because the song already lies with the game. Nothing is kept or dropped
  // for it.
  StartRoutine(DownloadAndCacheFile(path, false, [this](const WWW* www) { Take(www); }));
}

void NativeAudioSamples::LoadFileFromInternet() {
  const std::string url = WebSong();
  // Leaving before any state changes keeps the former song, its status and its buttons as they
  // were.
  if (url.empty()) return;
  isPause = false;
  SetStatus(LoadingAudioStatus::Load_FromInternet);
  LogV2::LogWarning("LoadFileFromInternet:" + url);
  StartRoutine(DownloadAndCacheFile(url, true, [this](const WWW* www) { Take(www); }));
}

// Fetches a clip, from the kept copy if there is one, and calls `callback` once on either way out.
// The parameters are taken by value because the routine goes on after its caller has returned; a
// reference to the caller's text would dangle after the first wait.
Routine NativeAudioSamples::DownloadAndCacheFile(std::string url, bool isUseCache, Fetched callback) {
  // `url` may be turned into a file address below, while Keep and Drop need the address the song
  // came from.
  const std::string address = url;
  // Looked up once, before the request, so that the choices after the wait agree with the address
  // that was really asked for.
  const bool isKept = isUseCache && FileExists(CacheFile(url));
  if (isKept) url = "file://" + CacheFile(url);
  const WWW www(url, WWWType::AudioClip);
  co_await www;
  LogV2::Log("Finish www:" + url);
  const std::string error = www.error();
  if (!error.empty()) {
    LogV2::LogError(error);
    callback(nullptr);
    co_return;
  }
  // A request can end without an error and still bring no sound, for example a page of text in
  // place of a song. So the clip is checked apart from the error.
  const bool isSound = bool(www.GetAudioClip());
  // Only bytes that gave a clip are kept, and not those just read from the kept copy itself.
  if (isUseCache && isSound && !isKept) KeptDownloads::Keep(address, www.bytes());
  // A kept file that gives no clip would fail again on each press. Dropping it makes the next
  // press fetch the song from the web.
  if (isKept && !isSound) KeptDownloads::Drop(address);
  // `www` lives in this routine, so the pointer holds during the call. A callback that needs the
  // answer later must take what it wants out of it at once.
  callback(&www);
}

// A failed request (null) and an answer without a clip both end as Load_Fail. The engine's player
// isn't touched then, so its former clip stays there behind hidden buttons.
void NativeAudioSamples::Take(const WWW* www) {
  const Ref<AudioClip> clip = www ? www->GetAudioClip() : nullptr;
  if (clip) OrvSoundControl::Instance()->LoadAudioClip(clip);
  SetStatus(clip ? LoadingAudioStatus::Load_Success : LoadingAudioStatus::Load_Fail);
}

// Downloads nothing itself. It points to the place where "Song from the web" keeps the same url,
// so that button has to have worked before.
void NativeAudioSamples::LoadNative(const std::string& url) {
  const std::string path = CacheFile(url);
  LogV2::LogError("AAA:" + path);
  OrvSoundControl::Instance()->LoadNativeFromPersistentPath(path, [this](bool isLoaded) {
    SetStatus(isLoaded ? LoadingAudioStatus::Load_Success : LoadingAudioStatus::Load_Fail);
  });
}

void NativeAudioSamples::LoadNativeAudio() {
  const std::string path = FileUtilities::GetWritablePath("test.mp3");
  LogV2::LogError("Path:" + path);
  OrvNativeAudio::Instance()->LoadMusicPlayer(path);
}

// Straight from the player, loaded or not.
void NativeAudioSamples::GetInfo() {
  const SecondPlayer& player = secondPlayer();
  const std::string info = "Info:" + ToText(player.onCurrentTimeInClip()) + "," +
                           ToText(player.onGetCurrentVolume()) + "," + (player.onIsPlay() ? "True" : "False");
  LogV2::LogError(info);
  textInfo->SetText(info);
}

// Both players outlast the page.
void NativeAudioSamples::OnDestroyed() {
  if (!IsPlaying()) return;
  Stop();
  // Goes to the player itself, since OrvNativeAudio would warn on leaving the page whenever no
  // file was loaded.
  secondPlayer().onPlayPause(false);
}

// The actions below run long after this function has returned. Their captures hold because
// `sample` and `second` refer to the component and the singleton, not to locals of this function.
void LaySecondPlayer(SampleDesk& desk) {
  NativeAudioSamples& sample = desk.Add<NativeAudioSamples>();
  OrvNativeAudio& second = *OrvNativeAudio::Instance();
  second.Init();

  desk.Press("Song of the game", [&] { sample.LoadFileFromAssetSteam(); });
  desk.Press("Song from the web", [&] { sample.LoadFileFromInternet(); });
  desk.Press("Game song to 2", [] {
    OrvSoundControl::Instance()->LoadNativeMusicFromPath(
        "jar:file://game!/assets/Firstsnow.mp3", [](bool isLoaded) {
          SampleLog(isLoaded ? "Loaded" : "Not loaded", isLoaded ? LogLevel::Info : LogLevel::Error);
        });
  });
  desk.Press("Web song to 2", [&] {
    if (const std::string url = WebSong(); !url.empty()) sample.LoadNative(url);
  });
  desk.Press("2: info", [&] { sample.GetInfo(); });
  sample.textInfo = desk.Say("");
  // Makes a button for a method and adds it to the group that SetStatus shows and hides. `action`
  // is copied into the press, as it is a parameter that ends with this call.
  const auto control = [&](const char* name, void (NativeAudioSamples::*action)()) {
    sample.groupUIControl.emplace_back(desk.Press(name, [&sample, action] { (sample.*action)(); }).object());
  };
  control("Play", &NativeAudioSamples::Play);
  control("Pause", &NativeAudioSamples::Pause);
  control("From 10 s", &NativeAudioSamples::Seek10);
  control("Stop", &NativeAudioSamples::Stop);
  // Has to follow textInfo and the four controls: it writes into the one and hides the others
  // until a song is loaded.
  sample.SetStatus(LoadingAudioStatus::None);

  desk.Press("2: play", [&] { second.PlayAtPostion(0, 1, 1); });
  desk.Press("2: play, muted", [&] { second.PlayMuteAtStart(); });
  desk.Press("2: pause", [&] { second.SetPlayOrPause(false); });
  desk.Press("2: go on", [&] { second.SetPlayOrPause(true); });
  // This player takes milliseconds here, so 10'000 is the same place as the 10 seconds that Seek10
  // gives the engine's player.
  desk.Press("2: to 10 s", [&] { second.Seek(10'000); });
  desk.Press("2: half as loud", [&] { second.ChangeVolume(0.5f); });
  desk.Press("2: a fifth faster", [&] { second.ChangePitch(1.2f); });
  desk.Press("2: as at first", [&] { second.PlayChangePitchAndVolume(1, 1); });
  desk.Press("2: keep the pitch", [&] { second.SetOnChangePitch(true); });
  desk.Press("2: turn the pitch", [&] { second.SetOnChangePitch(false); });
  desk.Press("2: what it says", [&] {
    SampleLog(ToText(second.GetCurrentTimeInClip(), 1) + " of " + ToText(second.GetClipLength(), 1) +
              " s, volume " + ToText(second.GetCurrentVolume()) +
              (second.IsPlay() ? ", playing" : ", silent"));
  });
  desk.Press("2: let go of it", [&] { second.ReleaseOldData(); });
  desk.Press("test.mp3 to 2", [&] { sample.LoadNativeAudio(); });
}
