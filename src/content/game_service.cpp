/*
 * Signs the game in to its music service, keeps the tokens and settings between starts, and sends
 * requests that renew their tokens when the service refuses them. Init and Refresh both run
 * through Ask, which sends the call, reads the answer and puts its tokens in force before it tells
 * the caller. Other requests go through ExecuteApi; a 401 there leads to Refresh, then if need be
 * to Init, and then to one repetition. They all share api_, whose headers carry the token and the
 * trace, so headers have to be set before a call is sent. Each sign-in is traced by nested spans
 * whose sampling comes from the last accepted answer of its kind.
 */
#include "content/game_service.h"

#include "content/qrd_sdk.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"

namespace Music::QRD {
namespace {

// Values are found again at the next start only under these exact names; a renamed key reads as
// one that was never set.
constexpr const char *kToken = "@Qrd_cached_token@", *kRefreshToken = "@Qrd_cached_refresh_token@",
                     *kMedia = "@Qrd_cached_base_url@", *kGameId = "key_game_id",
                     *kProductCode = "key_product_code", *kCdn = "key_qrd_cdn_provider",
                     *kDownloader = "key_qrd_cdn_unity_downloader",
                     *kTraceLibrary = "key_qrd_libhoney_dotnet";
// Indexed by Sampling, just as sampling_ is, so the order here has to follow that enum.
constexpr const char* kSamplingKeys[] = {"key_sampling_value_init",   "key_sampling_value_refresh",
                                         "key_sampling_value_search", "key_sampling_value_content",
                                         "key_sampling_value_artist", "key_sampling_value_license"};
constexpr double kPatience = 15;  // seconds for new tokens in the middle of a request
constexpr int kUnauthorized = 401;

int64_t NowMilliseconds() {
  return UnixMilliseconds(Time().UtcNow());
}

}  // namespace

// New tokens that somebody waits for, but not for ever.
struct GameService::Attempt {
  int status = 0;  // 1: they are there, -1: they won't come
  // The time runs from the creation of the attempt, which is before its request is sent.
  double end = Time().GameTime() + kPatience;
  // Running out of time counts as done too, so whoever waited has to ask Succeeded() afterwards.
  bool IsDone() const { return status != 0 || Time().GameTime() >= end; }
  bool Succeeded() const { return status == 1; }
};

// ---- Life

void GameService::OnCreated() {
  _cacheSongService = std::make_unique<CacheSongService>();
  DeviceUniqueId = DeviceService().DeviceUniqueId();
  _endpoint = QRDConstant::API_BASE_URL();
  const Preferences& kept = preferences();
  _gameId = kept.GetText(kGameId);
  _productCode = kept.GetText(kProductCode);
  _mediaBaseUrl = kept.GetText(kMedia);
  // Without a kept value the provider is "aws", the frame-wise downloader is off and the trace
  // library is on.
  _cdnProvider = kept.GetText(kCdn, "aws");
  _useUnityDownloader = kept.GetInt(kDownloader) > 0;
  _useLibHoneyDotNET = kept.GetInt(kTraceLibrary, 1) > 0;
  for (size_t i = 0; i < std::size(kSamplingKeys); ++i) sampling_[i] = kept.GetInt(kSamplingKeys[i]);
  // The token of the last run goes into the header at once, so requests can leave before a new
  // Init has answered. If it is too old, the 401 makes Execute renew it.
  api_.SetHeader(APIHeader::VERSION, QRDVersion::VERSION)
      .SetHeader(APIHeader::AUTHORIZATION, kept.GetText(kToken))
      .SetHeader(APIHeader::COOKIE, "bundleID=" + std::string(QRDSDK::kPackage))
      .SetHeader(APIHeader::ACCEPT_ENCODING, "gzip,deflate");
  QRDDebug::Log("CDN Provider: " + _cdnProvider);
  Language = AppFacts::Get().locale;
  QRDDebug::Log("Locale: " + Language);
}

// Downloads don't take longer because the game was in the background.
void GameService::OnPaused(bool paused) {
  QRDDebug::Log(paused ? "Application pause , let's pause all stopwatches"
                       : "Application resume , let's start all stopwatches");
  using enum CustomizedStopWatch::EnumWatchState;
  // Ended watches are dropped before the loop, so neither this pause nor the next resume touches
  // them again.
  if (paused) watches_.remove_if([](const auto& watch) { return watch->WatchState == EndLifeCycle; });
  for (const auto& watch : watches_) paused ? watch->Stop() : watch->Start();
}

// ---- Signing in

GameService::Call GameService::Begin(const char* name, const char* path, Sampling kind, const Span& parent) {
  // With a parent the call becomes a part of that trace; without one it starts a trace of its own.
  Call call{.root = parent ? parent->CreateChild(name) : Activity::Begin(name),
            .url = _endpoint + path,
            .path = path,
            .kind = kind};
  // Only a new trace is sampled here, with the value that the last accepted answer of this kind
  // brought. That is why OnCreated reads these values back.
  if (!parent) call.root->PresamplingWithValue(sampling_[kind]);
  call.root->SetCDNName(_cdnProvider);
  call.root->Trace().region_code = _regionCode;
  return call;
}

// Builds three levels: root for the whole task, call for the exchange with the service, and
// request for the way there. The header names the middle one, so it must exist before the tracing
// header is set, and both must be done before the request is sent.
void GameService::Open(Call& call, RestType type) {
  call.root->SetRequestData(type, call.path);
  call.call = call.root->CreateChild(HoneycombEvents::QRD_CALL_API);
  call.call->Trace().endpoint = call.url;
  call.request = call.call->CreateChild(HoneycombEvents::QRD_API_REQUEST);
  SetTracingHeader(*call.call);
}

std::shared_ptr<HttpResponse> GameService::Send(Call& call, const std::string& json) {
  Open(call, RestType::POST);
  // Set anew for each call, since SetCDNProvider may have changed it after the last one.
  api_.SetHeader(APIHeader::CDN_PROVIDER, _cdnProvider);
  return api_.AsyncCallApi(call.url, RestType::POST, json);
}

// Answers the failure as text, where an empty text means success.
std::string GameService::Receive(Call& call, const HttpResponse& response) {
  call.size = response.Size;
  call.root->Trace().download_cdn = Utils::GetCDNInformation(_mediaBaseUrl);
  call.call->SetContentData(response.Size, response.ContentEncoding).SetStatusCode(response.StatusCode);
  if (!response.HasError) {
    call.sampling = GetObservability(response.observability, *call.root, *call.call, call.request.get());
    return "";
  }
  call.root->Trace().response_code = response.ResponseCode;
  call.root->SetResultCode(ResultCode::HttpResponseError);
  call.call->SetResponseCode(response.ResponseCode, response.ErrorMessage, response.ErrorDetail);
  // An error without a message still needs some text, or Ask would take it for a success.
  return response.ErrorMessage.empty() ? "Server Unknown Error" : response.ErrorMessage;
}

void GameService::Init(const std::string& accessKey, Answered<InitResponse> done, const Span& parent) {
  // Every sign-in drops the cached song contents, also the one that Execute starts after a 401.
  _songContentCache.clear();
  Call call = Begin(HoneycombEvents::QRD_INIT, API::INIT, Sampling_Init, parent);
  // An empty key fails without a request and leaves the earlier _accessKey in place. The span is
  // begun before this check so that the failure shows in the trace too.
  if (accessKey.empty()) {
    QRDDebug::Error("Init SDK error: Empty access key");
    call.root->SetResultCode(ResultCode::InvalidAccessKey).FinishSpan("Empty or null access key");
    return Utils::InvokeCallback(
        done, Failed<InitResponse>(ResultCode::InvalidAccessKey, "Empty or null acccess key"));
  }
  // Has to be set before Ask starts, which remembers it to compare later. InitAsync signs in with
  // it again.
  _accessKey = accessKey;
  InitRequest request;
  request.access_key = accessKey;
  request.device_id = DeviceUniqueId;
  request.region = _regionCode;
  // Runs only for an accepted answer and before tell, so TellInit already reports the new ids.
  const auto take = [this](const InitResponse& said) {
    GameName = said.game;
    Keep(_gameId, kGameId, said.game_id);
    Keep(_productCode, kProductCode, said.product_code);
  };
  // The address is copied into the lambda here because the call itself is moved into Ask below.
  const auto tell = [this, url = call.url, done = std::move(done)](const SdkResponse<InitResponse>& answer) {
    if (answer.IsSuccess()) QRDSDK::Instance()->CurrentInitState = InitState::Successful;
    else QRDDebug::ErrorOnce("Init task has exception: " + answer.ErrorMessage);
    TellInit(url, answer.ErrorMessage);
    Utils::InvokeCallback(done, answer);
  };
  StartRoutine(Ask<InitResponse>(std::move(call), WriteJson(request).Dump(), take, tell));
}

// Both kinds of answers bring new tokens.
template <class T>
Routine GameService::Ask(Call call, std::string json, std::function<void(const T&)> take, Answered<T> done) {
  // Address and key as they are at the start. Should either change while the answer is on its way,
  // the answer is refused: if Init with key A is waiting and Init with key B is called, A's tokens
  // never come into force.
  const auto signIn = std::make_pair(_endpoint, _accessKey);
  // Compared after the waiting: if the kept refresh token is another by then, newer tokens are in
  // force and those of this Refresh are left aside.
  const std::string before = preferences().GetText(kRefreshToken);
  const std::shared_ptr<HttpResponse> response = Send(call, json);
  co_await Until(response);
  SdkResponse<T> answer;
  std::string failure = Receive(call, *response);
  if (failure.empty()) {
    const auto record = std::make_shared<T>();
    co_await ReadAnswer(response, record);
    // HasError is looked at a second time because reading the answer comes after the check in
    // Receive. Token and media address are required, a refresh token is not.
    if (response->HasError || record->token.empty() || record->media.empty()) failure = "Invalid answer";
    answer.Data = std::move(*record);
  }
  // The songs of another key are another catalogue.
  if (failure.empty() && signIn != std::make_pair(_endpoint, _accessKey))
    failure = "Signed in with another key since";
  if (failure.empty()) {
    SetSamplingValue(call.kind, call.sampling);
    // Renewed are those that it was sent for: another sign-in may have brought newer ones.
    if (!std::is_same_v<T, RefreshResponse> || preferences().GetText(kRefreshToken) == before)
      TakeTokens(answer.Data.token, answer.Data.refresh_token, answer.Data.media);
    // A Refresh that was overtaken by newer tokens gets here as well and counts as a success,
    // since there are tokens to go on with.
    take(answer.Data);
  } else {
    // Replaces the whole answer, so data that was read but refused doesn't reach the caller.
    answer = Failed<T>(ResultCode::ExceptionFlow, failure);
  }
  // Receive has set this already, but TakeTokens may have changed the media address since.
  call.root->Trace().download_cdn = Utils::GetCDNInformation(_mediaBaseUrl);
  call.root->SetResultCode(answer.code).FinishSpan(failure);
  // Called without a check for empty: Init and Refresh both pass lambdas of their own, and these
  // deal with the caller's callback.
  done(answer);
}

// Sent after success and failure alike, with an empty reason for success. The other values are the
// current fields, so after a failure they are those from before.
void GameService::TellInit(const std::string& url, const std::string& failure) const {
  QRDSDK::Instance()->GetLogService().SendEvent_Init({.honeycomb_version = Activity::LibraryVersion,
                                                      .endpoint_path = url,
                                                      .endpoint_hostname = Utils::GetHost(url),
                                                      .game_id = _gameId,
                                                      .game_name = GameName,
                                                      .product_code = _productCode,
                                                      .media_base_url = _mediaBaseUrl,
                                                      .cdn_provider = _cdnProvider,
                                                      .use_unity_downloader = _useUnityDownloader,
                                                      .failure_reason = failure});
}

void GameService::Refresh(Answered<RefreshResponse> done, const Span& parent) {
  QRDDebug::Log("Refresh token");
  RefreshRequest request;
  request.refresh_token = preferences().GetText(kRefreshToken);
  const auto tell = [done = std::move(done)](const SdkResponse<RefreshResponse>& answer) {
    QRDDebug::WarningIf(!answer.IsSuccess(), "Refresh token has exception: " + answer.ErrorMessage);
    Utils::InvokeCallback(done, answer);
  };
  StartRoutine(Ask<RefreshResponse>(
      Begin(HoneycombEvents::QRD_REFRESH, API::REFRESH, Sampling_Refresh, parent), WriteJson(request).Dump(),
      [](const RefreshResponse&) {}, tell));
}

// The tokens are set ahead of the media address because the only Save on this way is the one in
// Keep, which SetMediaBaseUrl reaches. The header comes last, and requests sent from then on carry
// the new token.
void GameService::TakeTokens(const std::string& token, const std::string& refresh, const std::string& media) {
  preferences().SetText(kToken, token);
  preferences().SetText(kRefreshToken, refresh);
  SetMediaBaseUrl(media);
  api_.SetHeader(APIHeader::AUTHORIZATION, token);
}

// ---- Requests that may find the token too old

std::shared_ptr<HttpResponse> GameService::ExecuteApi(std::string url, RestType type, Span parent,
                                                      std::string json) {
  // Handed out at once and still empty. Execute copies the final response into it at its end, so
  // whoever waits for it doesn't see a first 401 that is being dealt with.
  const auto answer = std::make_shared<HttpResponse>();
  StartRoutine(Execute(std::move(url), type, std::move(parent), std::move(json), answer));
  return answer;
}

Routine GameService::Execute(std::string url, RestType type, Span parent, std::string json,
                             std::shared_ptr<HttpResponse> answer) {
  // The address and the text are not moved away, as the same request may be sent again below.
  std::shared_ptr<HttpResponse> response = api_.AsyncCallApi(url, type, json);
  co_await Until(response);
  // Other errors go to the caller as they are; only a 401 is worth new tokens and a second
  // request.
  if (response->HasError && response->StatusCode == kUnauthorized) {
    const std::shared_ptr<Attempt> refreshed = RefreshAsync(parent);
    co_await Until(refreshed);
    // Signing in again is the second resort, when Refresh failed or took longer than kPatience.
    // Both waits together last about 30 seconds at most.
    if (!refreshed->Succeeded()) co_await Until(InitAsync(parent));
    // Sent whether or not the sign-in succeeded, and only this once: a second 401 is passed on to
    // the caller instead of starting another round.
    response = api_.AsyncCallApi(url, type, json);
    co_await Until(response);
  }
  *answer = *response;
}

std::shared_ptr<GameService::Attempt> GameService::RefreshAsync(const Span& parent) {
  // Shared with the callback, so an answer that comes after the patience has run out still has a
  // place to write its status. Its tokens are taken all the same and serve later requests.
  const auto attempt = std::make_shared<Attempt>();
  Refresh(
      [attempt](const SdkResponse<RefreshResponse>& answer) {
        if (answer.IsSuccess()) QRDDebug::Log("Got Unauthorized and refresh token successfully");
        else QRDDebug::Warning("Calling Refresh Token Failed");
        attempt->status = answer.IsSuccess() ? 1 : -1;
      },
      parent);
  return attempt;
}

std::shared_ptr<GameService::Attempt> GameService::InitAsync(const Span& parent) {
  const auto attempt = std::make_shared<Attempt>();
  // If no key has been given yet, Init refuses the empty one without asking the service.
  Init(
      _accessKey,
      [attempt](const SdkResponse<InitResponse>& answer) {
        if (answer.IsSuccess())
          QRDDebug::Log("Got Unauthorized because of expired tokens and reInit successfully");
        else QRDDebug::Warning("Tokens are expired. Error message: " + answer.ErrorMessage);
        attempt->status = answer.IsSuccess() ? 1 : -1;
      },
      parent);
  return attempt;
}

void GameService::UpdateEndpointAndAccessKey(const std::string& url, const std::string& key,
                                             std::function<void(const std::string&)> error,
                                             std::function<void()> success) {
  // Must come before Init, which builds its address from the endpoint. A sign-in still waiting at
  // the old endpoint then fails the comparison in Ask.
  SetEndpoint(url);
  Init(key,
       [error = std::move(error), success = std::move(success)](const SdkResponse<InitResponse>& answer) {
         // One of the two callbacks is told, depending on the answer, and either may be left
         // empty.
         if (answer.IsSuccess() && success) success();
         if (!answer.IsSuccess() && error) error(answer.ErrorMessage);
       });
}

// ---- What it is set to

void GameService::Keep(std::string& field, const char* key, const std::string& value) {
  // The field and the kept value change together, so a restart finds what was last in force.
  field = value;
  QRDDebug::Log("Set variable and save to Prefs, key: " + std::string(key) + ", value: " + value);
  preferences().SetText(key, value);
  preferences().Save();
}
// Counts from the next trace of this kind on; the one that brought the value has been presampled
// already.
void GameService::SetSamplingValue(Sampling kind, int value) {
  sampling_[kind] = value;
  preferences().SetInt(kSamplingKeys[kind], value);
  preferences().Save();
}
// Not kept: after a restart OnCreated begins with the built-in address again.
void GameService::SetEndpoint(const std::string& url) {
  _endpoint = url;
  QRDDebug::Log("Set endpoint: " + url);
}
void GameService::SetCDNProvider(const std::string& name) {
  Keep(_cdnProvider, kCdn, name);
  QRDDebug::Log("Set CDNProvider: " + name);
}
// Not kept either. It goes into the traces and sign-in requests that begin after this.
void GameService::SetRegionCode(const std::string& code) {
  _regionCode = code;
  QRDDebug::Log("Set regionCode: " + code);
}
void GameService::SetUseUnityDownloader(bool flag) {
  _useUnityDownloader = flag;
  preferences().SetInt(kDownloader, flag);
  preferences().Save();
  QRDDebug::Log(std::string("Set UseUnityDownloader: ") + (flag ? "True" : "False"));
}
void GameService::SetUseLibHoneyDotNET(bool flag) {
  _useLibHoneyDotNET = flag;
  preferences().SetInt(kTraceLibrary, flag);
  preferences().Save();
  QRDDebug::Log(std::string("Set UseLibHoneyDotNET: ") + (flag ? "True" : "False"));
}
void GameService::SetMediaBaseUrl(std::string url) {
  if (!url.ends_with('/') && !url.ends_with('\\')) url += '/';
  if (!url.starts_with("http://") && !url.starts_with("https://")) url = "https://" + url;
  QRDDebug::Log("Media Url: " + url);
  Keep(_mediaBaseUrl, kMedia, url);
}

// Replaces the overrides only when the whole text could be read. Each earlier return leaves those
// in place that were set before.
void GameService::SetOverrideData(const std::string& text, Delimiter delimiter) {
  const Span span = Activity::Begin(HoneycombEvents::QRD_SET_OVERRIDE_DATA);
  span->PresamplingWithValue(sampling_[Sampling_Init]);
  if (Trim(text).empty()) return span->FinishSpan("Data is empty");
  const std::vector<std::string> lines = Split(text, '\n');
  if (delimiter == Delimiter::Auto) delimiter = Utils::GetDelimiter(lines);
  const std::string delimiterName = delimiter == Delimiter::Comma ? "Comma" : "Tab";
  QRDDebug::Log("CSV delimiter: " + delimiterName);
  TraceData& told = span->Trace();
  // Hash and size describe the text as it was given, not trimmed; the size counts UTF-16 units, so
  // it can be smaller than the number of bytes.
  told.override_data_hash = Utils::GetHashSHA(text);
  told.override_data_size = int(LengthUtf16(text));
  // The first line serves as the header. It is noted before the check for the id column, so a
  // refused text can be recognised in the trace.
  told.override_data_header = lines[0];
  const std::string column =
      Utils::FindQrdIdHeader(Split(Trim(lines[0]), delimiter == Delimiter::Comma ? ',' : '\t'));
  if (column.empty()) {
    constexpr const char* kNoIds = "Invalid CSV format or invalid qrdId header";
    QRDDebug::Error(kNoIds);
    return span->FinishSpan(kNoIds);
  }
  QRDDebug::Log("CSV format with delimiter: " + delimiterName + ", qrdId header: " + column);
  std::optional<SongOverrides> read = SongOverrides::ReadFromText(text, delimiter, column);
  if (!read) {
    constexpr const char* kShortLine = "Exception: A line ends before its id";
    QRDDebug::Error(kShortLine);
    return span->FinishSpan(kShortLine);
  }
  // Counted before the next line moves the overrides away.
  told.override_song_count = int(read->SongCount());
  SetSongParams(std::move(read));
  span->FinishSpan();
}
void GameService::SetSongParams(std::optional<SongOverrides> overrides) {
  if (overrides)
    QRDDebug::Log("Set override song params, song count: " + std::to_string(overrides->SongCount()));
  // Without a value this removes the overrides that were set.
  overrides_ = std::move(overrides);
}

// ---- Traces and clocks

void GameService::SetTracingHeader(Activity& span) {
  // Removed first, so a finished span doesn't leave the ids of an earlier call in the header.
  api_.RemoveHeader(APIHeader::TRACE);
  if (span.IsFinished()) return;
  const TraceData& trace = span.Trace();
  // The span's own id is sent as the parent, so what the service records hangs below this span.
  api_.SetHeader(APIHeader::TRACE, "1;trace_id=" + trace.trace_id + ",parent_id=" + trace.span_id)
      .SetHeader(APIHeader::CLIENT_SENT, std::to_string(NowMilliseconds()))
      .SetHeader(APIHeader::TRACE_PARENT, "00-" + trace.trace_id + "-" + trace.span_id)
      .SetHeader(APIHeader::TRACE_STATE, "");
}
void GameService::RemoveTracingHeader() {
  api_.RemoveHeader(APIHeader::TRACE);
  api_.RemoveHeader(APIHeader::TIMESTAMP);
}

// Returns the sampling rate on every path, even when the times are missing or unreadable, because
// Ask keeps it for the next trace. The times only serve to add spans.
int GameService::GetObservability(const Observability& seen, Activity& root, Activity& call,
                                  Activity* request) {
  const int rate = seen.x_honeycomb_sampling_value;
  if (seen.client_sent_time.empty() || seen.server_receive_time.empty() || seen.server_sent_time.empty())
    return rate;
  // A call inside another trace leaves the sampling to that trace's root.
  if (root.Trace().parent_id.empty()) root.SetRootSampling(seen.x_honeycomb_sampling_status, rate);
  const auto sent = ParseInt(seen.client_sent_time), received = ParseInt(seen.server_receive_time),
             answered = ParseInt(seen.server_sent_time);
  if (!sent || !received || !answered) return QRDDebug::Log("The service's times are no numbers"), rate;
  // The offset turns this device's time into the service's: with an offset of 500, a now of 1100
  // is 1600 there.
  const int64_t now = NowMilliseconds(), offset = ClockOffset(*sent, *received, *answered, now);
  // The way back, from the service's answer until now. Its start is in the service's time, so its
  // end needs the offset to fit.
  call.CreateChild(HoneycombEvents::QRD_API_RESPONSE, *answered)->FinishSpan({}, now + offset);
  call.CreateChild(HoneycombEvents::QRD_RESPONSE_HANDLER);
  root.SetDeltaTime(offset);
  // The request ends when the service received it, which leaves the way there as its length.
  if (request) request->FinishSpan({}, *received);
  return rate;
}

}  // namespace Music::QRD
