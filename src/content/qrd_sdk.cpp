/*
 * Signs the game in to the content service and passes requests for songs, artists and files on to
 * the components that carry them out. OnCreated takes the settings and adds those components, so
 * it has to run before the methods that use them. Initialize then starts a routine that tries to
 * sign in until CurrentInitState says Successful or it gives up. Song requests go through Tells,
 * which calls the caller's own callback first and then raises the shared event. Remote
 * configuration can later change the provider, the downloader, the logging library and the song
 * parameters.
 */
#include "content/qrd_sdk.h"

#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"
#include "services/remote_source.h"

namespace Music::QRD {
namespace {

constexpr int kTries = 20;
constexpr const char* kFirstInitialized = "key_first_initialized_time_stamp";

// What was set from afar under a key.
const std::string* FromAfar(const char* key) {
  // Null stands both for no active values and for a missing key. The pointer leads into those
  // values, so callers use it at once and do not keep it.
  const auto& values = remoteSource().ActiveValues();
  const std::string* const value = values ? values->Find(key) : nullptr;
  if (!value) QRDDebug::Log("[Firebase] Have no key '" + std::string(key) + "'");
  return value;
}
std::string Word(bool flag) {
  return flag ? "True" : "False";
}
// Enough of a long text to know it again.
std::string Preview(const std::string& text) {
  constexpr size_t kPart = 10;
  // Ten characters or fewer give an empty preview, 11 to 30 give the first ten, and from 31 on the
  // last ten follow as well, so the two parts never overlap.
  if (text.size() <= kPart) return "";
  return text.substr(0, kPart) + (text.size() > 3 * kPart ? "..." + text.substr(text.size() - kPart) : "");
}
bool IsTrue(const std::string& text) {
  // " TRUE " and "1" count as true; anything else, an empty text included, is false.
  return EqualsIgnoreCase(Trim(text), "true") || Trim(text) == "1";
}

}  // namespace

void QRDSDK::OnCreated() {
  // A second instance leaves before it adds any components, so the first one stays the only one
  // that is set up.
  if (IsInitialized() && Instance() != this) {
    LogError("Another instance of Music.QRD.QRDSDK is already exist! Destroying self...");
    return Destroy(object());
  }
  _sessionTime = UnixMilliseconds(Time().UtcNow());
  RefreshSetting(QRDSetting::Shared());
  _gameService = object().Add<GameService>();
  _delivery = object().Add<SongDelivery>();
}

void QRDSDK::RefreshSetting(const QRDSetting& setting) {
  // Settings without a key are ignored as a whole, so the values held so far stay. The flags are
  // only stored here; Initialize puts them into effect.
  if (setting.accessKey.empty()) return;
  _accessKey = setting.accessKey;
  _autoInitialize = setting.autoInitialize;
  _initTimeout = setting.initTimeout;
  _debuggable = setting.debuggable;
  _enableFirebaseAnalytics = setting.enableFirebaseAnalytics;
  _embeddedPlaylistIds = setting.embeddedPlaylistIds;
}

Playback::SessionManager& QRDSDK::GetSessionManager() {
  // Added on first use, so a game that never asks for it has no such component.
  if (!_sessionManager) _sessionManager = object().Add<Playback::SessionManager>();
  return *_sessionManager;
}

void QRDSDK::Describe(TraceData& trace) const {
  trace.qrd_first_initialized_time = _firstInitializedTime;
  trace.qrd_initialized_time = _initializedTime;
  trace.qrd_session_time = _sessionTime;
  trace.firebase_config_fetched = _isFBConfigFetched;
  // Before OnCreated has added the service there are no ids to give, and those fields of the trace
  // stay as they were.
  if (!_gameService) return;
  trace.app_qrd_id = _gameService->GameId();
  trace.app_product_code = trace.app_product_code_full = _gameService->ProductCode();
}

// ---- Signing in

void QRDSDK::Initialize() {
  // Applies the stored flags before the first try, so that its log lines already follow them.
  SetDebuggable(_debuggable);
  SetEnableFirebaseAnalytics(_enableFirebaseAnalytics);
  StartRoutine(AutoLoopCheckInit());
}

Routine QRDSDK::AutoLoopCheckInit() {
  constexpr double kQuick = 0.5, kShortPause = 0.1, kPause = 1, kLongestPause = 30;
  // Shared with the callback, so an answer that arrives after the routine has gone still has
  // somewhere to be written.
  struct Asked {
    std::shared_ptr<SdkResponse<InitResponse>> answer;
    bool isAnswered = false;
    bool IsDone() const { return isAnswered; }
  };
  const double begin = Time().RealTime();
  std::shared_ptr<SdkResponse<InitResponse>> last;
  std::string error;
  double pause = 0;
  // The state decides, not the answer: another request may sign in while this routine waits.
  // Nothing in this routine sets Successful itself.
  const auto isSignedIn = [this] { return CurrentInitState == InitState::Successful; };
  for (int i = 0; i < kTries; ++i) {
    const double tryBegin = Time().RealTime();
    CurrentInitState = InitState::Initializing;
    // Read anew for each try, so a key that is set during a pause counts from the next one. A
    // switched key goes before the configured one.
    const std::string key = switchedKey_.empty() ? _accessKey : switchedKey_;
    if (key.empty()) {
      QRDDebug::Error("Please enter QRD GameKey to Init QRDSDK");
      error = "Invalid access key";
    } else {
      QRDDebug::Log("Trying to initialize, tryCount: " + std::to_string(i + 1));
      const auto asked = std::make_shared<Asked>();
      _gameService->Init(key, [asked](const SdkResponse<InitResponse>& answer) {
        asked->answer = std::make_shared<SdkResponse<InitResponse>>(answer);
        asked->isAnswered = true;
      });
      co_await Until(asked);
      last = asked->answer;
      error = last->ErrorMessage;
      if (!last->IsSuccess()) QRDDebug::ErrorOnce("Qrd Sdk Init failed with reason : " + error);
    }
    if (isSignedIn()) break;
    CurrentInitState = InitState::Failed;
    const double now = Time().RealTime();
    // Gives up after the last try or once the time is over; a limit below 1 means that only the
    // number of tries counts. The time is looked at only after a try, not during a pause.
    if (i + 1 == kTries || (_initTimeout >= 1 && now - begin >= _initTimeout)) break;
    // Each pause doubles the last. Tries that fail within half a second wait 0.1, 0.2, 0.4, 0.8
    // seconds and so on up to 30, while a slower failure waits at least 1 second.
    pause = std::clamp(pause * 2, now - tryBegin < kQuick ? kShortPause : kPause, kLongestPause);
    // Ends the pause early when the state turns to Successful, so nobody waits out up to 30
    // seconds for nothing.
    const auto isOver = [isSignedIn, end = now + pause] { return isSignedIn() || Time().RealTime() >= end; };
    co_await Until(isOver);
    if (!isSignedIn()) continue;
    // Without this, listeners would be handed the refused answer although the sign-in has
    // succeeded.
    last = nullptr;  // a search that was refused has signed in meanwhile
    break;
  }
  const auto tell = [this](const SdkResponse<InitResponse>* answer) { OnResponse_Initialize(answer); };
  // The pointer is good only during the call, as the routine owns the answer. This event comes
  // before the one for success or failure.
  Utils::InvokeCallback(tell, last.get());
  if (isSignedIn()) TellSuccess();
  else Utils::InvokeCallback([this](const std::string& text) { OnInitializationFailure(text); }, error);
}

void QRDSDK::TellSuccess() {
  QRDDebug::Log("QRD SDK init successfully");
  _initializedTime = UnixMilliseconds(Time().UtcNow());
  // A missing entry reads as "0" and an unreadable one becomes 0 too. Both count as a first
  // sign-in, so the current time is stored. Any other number is kept for good.
  const std::optional<int64_t> first = ParseInt(preferences().GetText(kFirstInitialized, "0"));
  QRDDebug::WarningIf(!first, "The time of the first sign-in is no number");
  _firstInitializedTime = first.value_or(0);
  if (_firstInitializedTime == 0) {
    _firstInitializedTime = _initializedTime;
    preferences().SetText(kFirstInitialized, std::to_string(_initializedTime));
    preferences().Save();
  }
  // Raised last, so that listeners already find both times set.
  Utils::InvokeCallback([this] { OnInitializationSuccess(); });
}

void QRDSDK::SubmitSwitching(std::string server, const std::string& key,
                             std::function<void(const std::string&)> error, std::function<void()> success) {
  if (server.empty()) server = QRDConstant::API_BASE_URL();
  // Set before the answer is known, so sign-in tries use this key even if the switch fails, until
  // SetEndpoint clears it. An empty key brings _accessKey back into use.
  switchedKey_ = key;
  _gameService->UpdateEndpointAndAccessKey(
      server, key,
      [this, error = std::move(error)](const std::string& message) {
        // The caller's own callback may be left out; the event is raised either way, and after it.
        if (error) error(message);
        OnSwitchEndpointResult(false, message);
      },
      [this, success = std::move(success)] {
        if (success) success();
        OnSwitchEndpointResult(true, "");
      });
}

void QRDSDK::SetEndpoint(const std::string& url, const std::string& accessKey) {
  _gameService->SetEndpoint(url);
  _accessKey = accessKey;
  // A switched key would otherwise go before the new access key in the next try.
  switchedKey_.clear();
}

// ---- Songs

// The answer comes from a routine of this object, so the event is still there.
template <class T>
GameService::Answered<T> QRDSDK::Tells(const Answer<T>& event, Error error, Success<T> success) {
  // The event is held by reference and the callbacks by value, so only the event has to outlive
  // the request. A failed search calls error with the message alone; OnResponse_SearchSong then
  // brings the code as well.
  return [&event, error = std::move(error), success = std::move(success)](const SdkResponse<T>& answer) {
    if (answer.IsSuccess()) Utils::InvokeCallback(success, answer.Data);
    else Utils::InvokeCallback(error, answer.ErrorMessage);
    event(answer);
  };
}

void QRDSDK::Search(SearchSongRequest request, Error error, Success<SearchSongResponse> success) {
  _gameService->GetSearchSong(std::move(request),
                              Tells(OnResponse_SearchSong, std::move(error), std::move(success)));
}
void QRDSDK::GetSong(const std::string& songId, Error error, Success<SingleSongResponse> success,
                     const std::string& extraFields) {
  _gameService->GetSong(songId, Tells(OnResponse_GetSong, std::move(error), std::move(success)), extraFields);
}
void QRDSDK::DownloadContent(const std::string& slotId, const std::string& songId,
                             const std::string& contentId, Error fail, Success<DownloadInfo> success,
                             SongDelivery::Progress progress) {
  _delivery->DownloadContent(slotId, songId, contentId,
                             Tells(OnResponse_DownloadContent, std::move(fail), std::move(success)),
                             std::move(progress));
}
void QRDSDK::SearchArtist(const SearchArtistRequest& request, Error error, Success<ArtistResponse> success) {
  _gameService->SearchArtist(request, Tells(OnResponse_SearchArtist, std::move(error), std::move(success)));
}
void QRDSDK::DownloadArtistImage(const std::string& contentUrl, Error fail, Success<DownloadInfo> success,
                                 SongDelivery::Progress progress) {
  _delivery->ContentFile_DownloadArtist(
      contentUrl, Tells(OnResponse_DownloadArtistImage, std::move(fail), std::move(success)),
      std::move(progress));
}
void QRDSDK::CheckLicenseByIds(std::vector<std::string> songIds, Error error,
                               Success<LicenseCheckResponse> success) {
  _gameService->CheckLicenseBySongIds(std::move(songIds),
                                      Tells(OnResponse_LicenseCheck, std::move(error), std::move(success)));
}

// ---- Settings

void QRDSDK::SetDebuggable(bool flag) {
  QRDDebug::Log("SetDebuggable: " + Word(flag));
  _debuggable = flag;
  QRDDebug::SetDebuggable(flag);
}
void QRDSDK::SetEnableFirebaseAnalytics(bool flag) {
  QRDDebug::Log("SetEnableFirebaseAnalytics: " + Word(flag));
  _enableFirebaseAnalytics = flag;
  _logService.SetEnable_FirebaseAnalytics(flag);
}
void QRDSDK::SetCDNProvider(const std::string& name) {
  QRDDebug::Log("SetCDNProvider: " + name);
  _gameService->SetCDNProvider(name);
  // In Entry no sign-in has been tried, so there is nothing to refresh. The callback below
  // captures nothing and may therefore come at any time.
  if (CurrentInitState == InitState::Entry) return;
  _gameService->Refresh([](const SdkResponse<RefreshResponse>& answer) {
    QRDDebug::Log("Refresh game service, success: " +
                  (answer.IsSuccess() ? std::string("True") : "False" + answer.ErrorMessage));
  });
}
void QRDSDK::SetUseUnityDownloader(bool flag) {
  QRDDebug::Log("SetUseUnityDownloader: " + Word(flag));
  _gameService->SetUseUnityDownloader(flag);
}
void QRDSDK::SetUseLibHoneyDotNET(bool flag) {
  QRDDebug::Log("SetUseLibHoneyDotNET: " + Word(flag));
  _gameService->SetUseLibHoneyDotNET(flag);
}

void QRDSDK::NotifyFirebaseConfigFetched() {
  _isFBConfigFetched = true;
  // Only these two keys are applied here. ParseConfig_SongParams and ParseConfig_LibHoney have to
  // be called on their own.
  ParseConfig_CDNProvider();
  ParseConfig_DownloadMethod();
}
void QRDSDK::ParseConfig_CDNProvider() {
  const std::string* const value = FromAfar(QRDRemoteConfig::CDN);
  if (!value) return;
  // Only 1 chooses "flex"; 0, 2 and text that is no number all give "aws". An unchanged name is
  // passed over, as SetCDNProvider may send a refresh.
  const std::string name = int32_t(ParseNumber(*value).value_or(0)) == 1 ? "flex" : "aws";
  if (name != _gameService->CDNProvider()) SetCDNProvider(name);
}
void QRDSDK::ParseConfig_DownloadMethod() {
  // A missing key leaves the setting alone, while a value that is present but not true turns it
  // off.
  if (const std::string* const value = FromAfar(QRDRemoteConfig::USE_UNITY_DOWNLOADER))
    SetUseUnityDownloader(IsTrue(*value));
}
void QRDSDK::ParseConfig_SongParams() {
  const std::string* const value = FromAfar(QRDRemoteConfig::OVERRIDE_SONG_DATA);
  if (!value) return;
  if (Trim(*value).empty())
    return QRDDebug::Warning("[Firebase] Content is empty. Key '" +
                             std::string(QRDRemoteConfig::OVERRIDE_SONG_DATA) + "'");
  QRDDebug::Log("[Firebase] Override Song param data: " + Preview(*value));
  const std::optional<std::string> text = FromBase64(*value);
  if (!text) return QRDDebug::Error("[Firebase] Parse Firebase config failed. It is no base64");
  // The first line alone decides: "a,b" means commas for the whole text, and commas further down
  // don't count. Text without a line break is searched to its end.
  const bool hasComma = text->substr(0, text->find('\n')).find(',') != text->npos;
  _gameService->SetOverrideData(*text, hasComma ? Delimiter::Comma : Delimiter::Tab);
}
void QRDSDK::ParseConfig_LibHoney() {
  // The key asks for the legacy library, so its meaning is turned round: "true" switches the .NET
  // one off.
  if (const std::string* const value = FromAfar(QRDRemoteConfig::USE_LIBHONEY_CS_LEGACY))
    SetUseLibHoneyDotNET(!IsTrue(*value));
}

}  // namespace Music::QRD
