#pragma once

#include "content/game_service.h"
#include "content/playback.h"
#include "content/search_action.h"
#include "content/song_delivery.h"

namespace Music::QRD {

// The client of the content service, as the rest of the game knows it.
class QRDSDK : public MonoSingleton<QRDSDK> {
 public:
  static constexpr const char* kPackage = "brasswick";
  static bool IsInitialized() { return IsInstanceValid(); }  // there is one; it may not have signed in

  InitState CurrentInitState = InitState::Entry;
  Event<bool> OnApplicationPaused;
  // None where another request signed in, or nothing was sent.
  Event<const SdkResponse<InitResponse>*> OnResponse_Initialize;
  Event<> OnInitializationSuccess;
  Event<std::string> OnInitializationFailure;
  Event<bool, std::string> OnSwitchEndpointResult;

  // Signs in, again and again with longer and longer pauses, until somebody has or its time is over.
  void Initialize();
  // At the service's own address where none is given. The key is not kept for later tries.
  void SubmitSwitching(std::string server, const std::string& key,
                       std::function<void(const std::string&)> error, std::function<void()> success);
  void SetEndpoint(const std::string& url, const std::string& accessKey);
  void RefreshSetting(const QRDSetting& setting);

  // ---- Songs: `success` or `error` is called once, then the event is raised with the whole answer.

  using Error = std::function<void(const std::string&)>;
  template <class T>
  using Success = std::function<void(const T&)>;
  template <class T>
  using Answer = Event<const SdkResponse<T>&>;

  Answer<SearchSongResponse> OnResponse_SearchSong;
  Answer<SingleSongResponse> OnResponse_GetSong;
  Answer<DownloadInfo> OnResponse_DownloadContent, OnResponse_DownloadArtistImage;
  Answer<ArtistResponse> OnResponse_SearchArtist;
  Answer<LicenseCheckResponse> OnResponse_LicenseCheck;

  void Search(SearchSongRequest request, Error error, Success<SearchSongResponse> success);
  void GetSong(const std::string& songId, Error error, Success<SingleSongResponse> success,
               const std::string& extraFields = {});
  void DownloadContent(const std::string& slotId, const std::string& songId, const std::string& contentId,
                       Error fail, Success<DownloadInfo> success, SongDelivery::Progress progress);
  void SearchArtist(const SearchArtistRequest& request, Error error, Success<ArtistResponse> success);
  void DownloadArtistImage(const std::string& contentUrl, Error fail, Success<DownloadInfo> success,
                           SongDelivery::Progress progress);
  void CheckLicenseByIds(std::vector<std::string> songIds, Error error,
                         Success<LicenseCheckResponse> success);

  // Searches to go on with and to run.
  QRDSearchAction SearchSong(std::string keyword, std::string type = {}) {  // one of QRDSearchType
    return {*this, {.keyword = std::move(keyword), .type = std::move(type)}};
  }
  QRDSearchAction SearchPlaylist(std::string playlist) {
    return {*this, {.playlistId = std::move(playlist)}};
  }
  QRDSearchAction SearchSong_ByIds(std::vector<std::string> ids) {
    return {*this, {.songIds = std::move(ids)}};
  }
  QRDSearchAction SearchSong_ByName(std::string words) {
    return SearchSong(std::move(words), QRDSearchType::NAME);
  }
  QRDSearchAction SearchSong_ByGenre(std::string name) {
    return SearchSong(std::move(name), QRDSearchType::GENRE);
  }
  QRDSearchAction SearchSong_ByMood(std::string name) {
    return SearchSong(std::move(name), QRDSearchType::MOOD);
  }
  QRDSearchAction SearchSong_ByInstrument(std::string name) {
    return SearchSong(std::move(name), QRDSearchType::INSTRUMENT);
  }
  QRDSearchAction SearchSong_ByTag(std::string tag) { return SearchSong(std::move(tag), QRDSearchType::TAG); }
  QRDSearchAction SearchSong_ByArtistId(std::string id) {
    return SearchSong(std::move(id), QRDSearchType::ARTIST_ID);
  }
  QRDSearchAction SearchSong_ByArtistName(std::string name) {
    return SearchSong(std::move(name), QRDSearchType::ARTIST_NAME);
  }
  QRDSearchAction SearchSong_ByParam(std::string key, std::string value) {
    return {*this, {.songParamKey = std::move(key), .songParamValue = std::move(value)}};
  }
  QRDSearchAction SearchSong_ByPageToken(std::string token) {
    return {*this, {.pageToken = std::move(token)}};
  }
  QRDSearchAction SearchSong_ByWhere(std::string condition) {
    return {*this, {.where = std::move(condition)}};
  }

  void SetDebuggable(bool flag);
  void SetEnableFirebaseAnalytics(bool flag);
  void SetCDNProvider(const std::string& name);  // with fresh tokens, once it has signed in
  void SetUseUnityDownloader(bool flag);
  void SetUseLibHoneyDotNET(bool flag);

  // What can be set from afar: each reads its key, if it is there.
  void NotifyFirebaseConfigFetched();
  void ParseConfig_CDNProvider();
  void ParseConfig_DownloadMethod();
  void ParseConfig_SongParams();
  void ParseConfig_LibHoney();

  GameService& GetGameService() { return *_gameService; }
  LogService& GetLogService() { return _logService; }
  CacheSongService& GetCacheSongData() { return _gameService->SongFiles(); }
  Playback::SessionManager& GetSessionManager();

  const std::string& AccessKey() const { return _accessKey; }
  bool IsAutoInitialize() const { return _autoInitialize; }
  bool IsFirebaseConfigFetched() const { return _isFBConfigFetched; }
  const std::vector<std::string>& EmbeddedPlaylistIds() const { return _embeddedPlaylistIds; }
  std::string ProductCodeFull() const { return _gameService->ProductCode(); }  // phones add a letter
  // Milliseconds since 1970: this run, its sign-in, and the first one on this device.
  int64_t SessionTime() const { return _sessionTime; }
  int64_t InitializedTime() const { return _initializedTime; }
  int64_t FirstInitializedTime() const { return _firstInitializedTime; }
  void Describe(TraceData& trace) const;

  void OnCreated() override;
  void OnPaused(bool paused) override { OnApplicationPaused(paused); }

 private:
  Routine AutoLoopCheckInit();
  template <class T>
  static GameService::Answered<T> Tells(const Answer<T>& event, Error error, Success<T> success);
  void TellSuccess();

  LogService _logService;
  Ref<GameService> _gameService;
  Ref<SongDelivery> _delivery;
  Ref<Playback::SessionManager> _sessionManager;
  std::string _accessKey;
  std::string switchedKey_;  // in place of it, since a switch
  std::vector<std::string> _embeddedPlaylistIds;
  bool _autoInitialize = true, _debuggable = true, _enableFirebaseAnalytics = true,
       _isFBConfigFetched = false;
  int _initTimeout = 30;
  int64_t _firstInitializedTime = 0, _initializedTime = 0, _sessionTime = 0;
};

}  // namespace Music::QRD
