#pragma once

#include <list>

#include "content/local_caches.h"
#include "content/log_service.h"
#include "content/rest_api.h"
#include "content/sdk_utils.h"
#include "content/song_overrides.h"
#include "content/trace.h"
#include "engine/time/routine.h"

namespace Music::QRD {

// The session with the content service: signs in with a key, keeps a pair of tokens fresh and sends each
// request once more when they were too old. Every operation answers once, whatever the other end does.
class GameService : public Component {
 public:
  template <class T>
  using Answered = std::function<void(const SdkResponse<T>&)>;

  // A stored number that says how many traces of a kind the service wants.
  enum Sampling {
    Sampling_Init,
    Sampling_Refresh,
    Sampling_Search,
    Sampling_Content,
    Sampling_Artist,
    Sampling_License
  };
  int SamplingValue(Sampling kind) const { return sampling_[kind]; }
  void SetSamplingValue(Sampling kind, int value);

  // ---- The session

  void Init(const std::string& accessKey, Answered<InitResponse> done, const Span& parent = {});
  void Refresh(Answered<RefreshResponse> done, const Span& parent = {});
  // The same with the service's answer in a shared record. An outdated token is renewed on the way, once.
  std::shared_ptr<HttpResponse> ExecuteApi(std::string url, RestType type, Span parent,
                                           std::string json = {});
  void UpdateEndpointAndAccessKey(const std::string& url, const std::string& key,
                                  std::function<void(const std::string&)> error,
                                  std::function<void()> success);
  bool HasAccessKey() const { return !_accessKey.empty(); }

  // ---- Songs and artists

  // A whole playlist that was fetched before, or ships with the game, is found without the service too.
  void GetSearchSong(SearchSongRequest request, Answered<SearchSongResponse> done);
  void GetSong(const std::string& songId, Answered<SingleSongResponse> done,
               const std::string& extraFields = {});
  void SearchArtist(const SearchArtistRequest& request, Answered<ArtistResponse> done);
  // Which of these songs may still be played.
  void CheckLicenseBySongIds(std::vector<std::string> songIds, Answered<LicenseCheckResponse> done);
  // A song for the delivery of its files: one that was asked for lately is remembered.
  Routine GetSongContent(std::string songId, Span download, std::shared_ptr<SingleSongResponse> song);
  // Those that weren't asked for come first.
  static void SortSongsBySongIds(SearchSongResponse& page, const std::vector<std::string>& songIds);

  // ---- What it is set to

  void SetEndpoint(const std::string& url);
  void SetCDNProvider(const std::string& name);
  void SetRegionCode(const std::string& code);
  void SetUseUnityDownloader(bool flag);
  void SetUseLibHoneyDotNET(bool flag);
  void SetMediaBaseUrl(std::string url);
  // Lines of song parameters. They are taken only with a column of content ids, and only whole.
  void SetOverrideData(const std::string& text, Delimiter delimiter);
  void SetSongParams(std::optional<SongOverrides> overrides);  // none: songs keep their own

  const std::string& Endpoint() const { return _endpoint; }
  const std::string& MediaBaseUrl() const { return _mediaBaseUrl; }
  const std::string& GameId() const { return _gameId; }
  const std::string& ProductCode() const { return _productCode; }
  const std::string& CDNProvider() const { return _cdnProvider; }
  const std::string& RegionCode() const { return _regionCode; }
  bool UseUnityDownloader() const { return _useUnityDownloader; }
  bool UseLibHoneyDotNET() const { return _useLibHoneyDotNET; }
  std::string GameName, Language, DeviceUniqueId;

  // ---- For its queries and downloads

  RestAPIHandlerAsync& ApiHandlerCaller() { return api_; }
  CacheSongService& SongFiles() { return *_cacheSongService; }
  void SetTracingHeader(Activity& span);
  void RemoveTracingHeader();
  // The service's clock and its wish for traces, after each success. Answers the new sampling value.
  int GetObservability(const Observability& seen, Activity& root, Activity& call, Activity* request);
  void AddStopWatch(std::shared_ptr<CustomizedStopWatch> watch) { watches_.push_back(std::move(watch)); }
  static int64_t ClockOffset(int64_t clientSent, int64_t serverReceived, int64_t serverSent, int64_t now) {
    return (serverReceived + serverSent - clientSent - now) / 2;
  }

  void OnCreated() override;
  void OnPaused(bool paused) override;

 private:
  // One request, with its spans.
  struct Call {
    Span root, call, request;
    std::string url, path;  // the path without what belongs to one song
    Sampling kind;
    int64_t size = 0;  // of the answer
    int sampling = 0;  // the service's wish; it counts once the answer can be read
  };
  struct Attempt;

  Call Begin(const char* name, const char* path, Sampling kind, const Span& parent);
  void Open(Call& call, RestType type);
  std::shared_ptr<HttpResponse> Send(Call& call, const std::string& json);
  // "" after a success, else what went wrong.
  std::string Receive(Call& call, const HttpResponse& response);
  template <class T>
  Routine Ask(Call call, std::string json, std::function<void(const T&)> take, Answered<T> done);
  Routine Execute(std::string url, RestType type, Span parent, std::string json,
                  std::shared_ptr<HttpResponse> answer);
  // The record's ResponseCode is 1000 exactly when it holds the answer.
  template <class T>
  Routine Fetch(Call& call, RestType type, std::string json, std::shared_ptr<T> record);
  Routine FetchSong(Call& call, const std::string& songId, std::shared_ptr<SingleSongResponse> song);
  template <class T>
  Routine Query(Call call, RestType type, std::string json, const char* failure, Answered<T> done);
  Routine Search(Call call, SearchSongRequest request, Answered<SearchSongResponse> done);
  Routine FindSong(Call call, std::string songId, Answered<SingleSongResponse> done);
  template <class T>
  bool MayAsk(const Call& call, const char* toSpan, const char* toCaller, const Answered<T>& done) const;
  template <class T>
  static void End(const Call& call, std::shared_ptr<T> record, const char* failure, const Answered<T>& done);
  std::shared_ptr<Attempt> RefreshAsync(const Span& parent);
  std::shared_ptr<Attempt> InitAsync(const Span& parent);
  void TakeTokens(const std::string& token, const std::string& refresh, const std::string& media);
  void Keep(std::string& field, const char* key, const std::string& value);
  void TellInit(const std::string& url, const std::string& failure) const;

  RestAPIHandlerAsync api_;
  std::unique_ptr<CacheSongService> _cacheSongService;
  std::list<std::shared_ptr<CustomizedStopWatch>> watches_;
  std::optional<SongOverrides> overrides_;
  std::list<std::shared_ptr<const SingleSongResponse>> _songContentCache;  // the latest at the end
  std::string _accessKey, _endpoint, _gameId, _productCode, _mediaBaseUrl, _cdnProvider, _regionCode;
  bool _useUnityDownloader = false, _useLibHoneyDotNET = true;
  int sampling_[6] = {};
};

}  // namespace Music::QRD
