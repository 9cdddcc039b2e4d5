// What the session asks the service about songs and artists.

#include "content/qrd_sdk.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"

namespace Music::QRD {
namespace {

constexpr size_t kMostSongs = 40, kOldSongs = 10;  // remembered; forgotten at once when there are so many
constexpr const char *kKeyIsEmpty = "AccessKey is empty", *kNoKey = "No AccessKey to calling API";

bool IsBlank(std::string_view text) {
  return Trim(text).empty();
}

// Whether a search is for a playlist and nothing else.
bool IsWholePlaylist(const SearchSongRequest& request) {
  // Only the answer to such a search is kept in a file and taken from there when the call fails.
  // With a keyword or a page token it would be a part of the playlist and could later pass for the
  // whole.
  return !IsBlank(request.playlistId) && IsBlank(request.keyword) && IsBlank(request.type) &&
         IsBlank(request.songParamKey) && IsBlank(request.pageToken) && request.songIds.empty();
}

std::string WithQueries(std::string url, std::initializer_list<std::pair<const char*, std::string>> queries) {
  for (const auto& [key, value] : queries) url = QRDExtensionMethods::AddQuery(url, key, value);
  return url;
}
std::string Joined(const std::vector<std::string>& ids) {
  return Utils::ArrayToString(ids, ',', false);
}

}  // namespace

// ---- What all of them do

template <class T>
Routine GameService::Fetch(Call& call, RestType type, std::string json, std::shared_ptr<T> record) {
  // call is a reference, so the calling routine must hold it until this one ends, and its url must
  // be complete by now. A failed request is left in the record's ResponseCode and ErrorMessage,
  // which the caller has to look at.
  Open(call, type);
  const std::shared_ptr<HttpResponse> response = ExecuteApi(call.url, type, call.call, std::move(json));
  co_await Until(response);
  Receive(call, *response);
  if (response->StatusCode == 401)
    call.root->SetResultCode(ResultCode::HttpIsUnauthorized).FinishSpan("Http is unauthorized");
  // For these two types an empty body is logged and not parsed, and the record keeps its default
  // values beside the response's code. Other types hand an empty body to ReadAnswer.
  constexpr bool kMayBeEmpty = std::is_same_v<T, ArtistResponse> || std::is_same_v<T, LicenseCheckResponse>;
  if (kMayBeEmpty && !response->HasError && response->Data.empty()) {
    QRDDebug::Error("Json return should not be null or empty, please double check API params.");
  } else if (!response->HasError) {
    // Reading can fail as well and then sets HasError, which is why it is tested again. The
    // sampling value is taken over only after an answer that could be read.
    co_await ReadAnswer(response, record);
    if (response->HasError)
      QRDDebug::Error("Can't read the answer of " + call.path + ": " + response->ErrorMessage);
    else SetSamplingValue(call.kind, call.sampling);
  }
  // Copied last, so that a failure in reading reaches the record too and nothing read from the
  // body remains in these two fields.
  record->ResponseCode = response->ResponseCode;
  record->ErrorMessage = response->ErrorMessage;
}

// False means that the span is finished and done has been called with InvalidAccessKey, so the
// caller must just stop. Calling done again would answer twice.
template <class T>
bool GameService::MayAsk(const Call& call, const char* toSpan, const char* toCaller,
                         const Answered<T>& done) const {
  if (HasAccessKey()) return true;
  call.root->SetResultCode(ResultCode::InvalidAccessKey).FinishSpan(toSpan);
  Utils::InvokeCallback(done, Failed<T>(ResultCode::InvalidAccessKey, toCaller));
  return false;
}

// Without a text for its failure the answer's own is told.
template <class T>
void GameService::End(const Call& call, std::shared_ptr<T> record, const char* failure,
                      const Answered<T>& done) {
  SdkResponse<T> answer;
  // Copied before the record is moved from below. The span gets this text even when the caller is
  // told the fixed one.
  const std::string error = record->ErrorMessage;
  call.root->Trace().response_code = record->ResponseCode;
  // The record is moved out, so its contents may not be relied on after End. Every failure reaches
  // the caller as NullResponseData, while the response's own code stands in the trace.
  if (record->ResponseCode == int(ResultCode::Success)) answer.Data = std::move(*record);
  else answer = Failed<T>(ResultCode::NullResponseData, failure ? failure : error);
  call.root->SetResultCode(answer.code).FinishSpan(error);
  Utils::InvokeCallback(done, answer);
}

// The whole way of a call that needs no steps of its own between Fetch and End. call is taken by
// value so that it lives in this routine while Fetch works on it by reference.
template <class T>
Routine GameService::Query(Call call, RestType type, std::string json, const char* failure,
                           Answered<T> done) {
  if (!MayAsk(call, kKeyIsEmpty, "AccessKey is empty.", done)) co_return;
  const auto record = std::make_shared<T>();
  co_await Fetch(call, type, std::move(json), record);
  End(call, record, failure, done);
}

// ---- Songs

void GameService::GetSearchSong(SearchSongRequest request, Answered<SearchSongResponse> done) {
  Call call = Begin("qrd_get_search_song", API::SEARCH, Sampling_Search, {});
  const std::string direction(request.sortType == Sort_Type::None ? "" : EnumName(request.sortType));
  call.url = WithQueries(call.url, {{APIQueryKey::KEYWORD, request.keyword},
                                    {APIQueryKey::PLAYLIST, request.playlistId},
                                    {APIQueryKey::TYPE, request.type},
                                    {APIQueryKey::SONG_PARAMS_KEY, request.songParamKey},
                                    {APIQueryKey::SONG_PARAMS_VALUE, request.songParamValue},
                                    {APIQueryKey::PAGE_TOKEN, request.pageToken},
                                    {APIQueryKey::SORT_BY, request.sortBy},
                                    {APIQueryKey::SORT_TYPE, direction},
                                    {APIQueryKey::ONLY_PLAYLIST, request.isOnlyPlaylist ? "true" : "false"},
                                    {APIQueryKey::ID_LIST, Joined(request.songIds)},
                                    {APIQueryKey::INCLUDE_CONTENTS, Joined(request.contentIds)},
                                    {APIQueryKey::LANGUAGE, Language},
                                    {APIQueryKey::LIMIT, std::to_string(request.limit)},
                                    {APIQueryKey::WHERE, request.where},
                                    {APIQueryKey::ORDER_BY, request.orderBy},
                                    {APIQueryKey::EXTRA_FIELDS, request.extraFields}});
  TraceData& told = call.root->Trace();
  told.endpoint = call.url;
  told.keyword = request.keyword;
  told.playlist = request.playlistId;
  told.type = request.type;
  told.sortBy = request.sortBy;
  told.sortType = EnumName(request.sortType);
  told.limit = std::to_string(request.limit);
  told.where = request.where;
  told.orderBy = request.orderBy;
  // Search does not test the key itself, so it has to be started from behind this test. The trace
  // is filled before, so that a refused search is described too.
  if (MayAsk(call, kNoKey, kNoKey, done))
    StartRoutine(Search(std::move(call), std::move(request), std::move(done)));
}

Routine GameService::Search(Call call, SearchSongRequest request, Answered<SearchSongResponse> done) {
  auto page = std::make_shared<SearchSongResponse>();
  std::string noBody;
  co_await Fetch(call, RestType::GET, std::move(noBody), page);
  TraceData& told = call.root->Trace();
  // Noted now, because page may be exchanged below for the kept one, whose code is then set to
  // Success. Only a page from the network goes through the saving and sorting further down.
  const bool isFetched = page->ResponseCode == int(ResultCode::Success), mayKeep = IsWholePlaylist(request);
  // The error span carries the failure, while the caller gets a success if there is a kept list.
  // Without one, page stays as it is and End reports the failure.
  if (!isFetched && mayKeep) {
    const Span error = call.root->CreateChild("qrd_call_api_error");
    error->Trace().response_code = page->ResponseCode;
    error->SetResultCode(ResultCode::NullResponseData);
    const auto read = CachePlaylistService::Reader(request.playlistId);
    const std::shared_ptr<SearchSongResponse> kept = co_await InBackground(read);
    error->CreateChild("qrd_load_song_list_from_file_cache")->FinishSpan();
    error->FinishSpan(page->ErrorMessage);
    QRDDebug::WarningIf(
        !kept, "Load embedded playlist encountered an error: there is none of " + request.playlistId);
    if (kept) {
      QRDDebug::Log("SongList is loaded from cached, song count: " + std::to_string(kept->data.size()));
      page = kept;
      page->ResponseCode = int(ResultCode::Success);
      told.searchResultFromCache = true;
    }
  }
  // Done for a kept page as well as for a fetched one, so a list from the file also gets the
  // present values.
  if (overrides_) {
    told.searchResultOverridedCount = overrides_->Apply(page->data);
    QRDDebug::Log("Override song count: " + std::to_string(told.searchResultOverridedCount));
    told.override_data_size = overrides_->ContentSize();
    told.override_data_hash = overrides_->ContentHash();
  }
  if (isFetched) {
    // Without mayKeep nothing is saved and isKept is false, so the span below says that the list
    // cannot be cached for an ordinary keyword search too, not just for a failed save.
    const bool isKept = mayKeep && CachePlaylistService::SavePurePlaylist(request.playlistId, *page);
    QRDDebug::LogIf(isKept, "SongList cache succeed, playlist: " + request.playlistId);
    call.root->CreateChild("qrd_save_song_list_to_file_cache")
        ->FinishSpan(isKept ? "" : "Cannot cache song list");
    const std::string address = _endpoint + API::SEARCH, host = Utils::GetHost(address);
    const int count = int(page->data.size());
    QRDSDK::Instance()->GetLogService().SendEvent_Search(address, host, request.pageToken, page->total, count,
                                                         isKept);
    QRDDebug::WarningIf(page->data.empty(), "Song response data is empty");
    SortSongsBySongIds(*page, request.songIds);
    told.endPointPath = address;
    told.endPointHostName = host;
    told.searchToken = request.pageToken;
    told.resultCount = page->total < 1 ? "null" : std::to_string(page->total);
    told.resultPerPage = count;
    told.resultCacheSucceeded = isKept ? "True" : "False";
  }
  End(call, page, nullptr, done);
}

// Puts the songs in the order in which they were asked for. With songIds b, a and a page of a, x,
// b the ranks are a=1, x=-1, b=0, which gives x, b, a: songs that are not in the list come first,
// in the order they had.
void GameService::SortSongsBySongIds(SearchSongResponse& page, const std::vector<std::string>& songIds) {
  if (songIds.empty()) return;
  std::unordered_map<std::string_view, int> ranks;
  // emplace ignores an id that is there already, so the first place of a repeated one counts: b,
  // b, a gives b=0 and a=1. The keys are views into songIds, which must outlive the map.
  for (const std::string& id : songIds) ranks.emplace(id, int(ranks.size()));
  const auto rankOf = [&ranks](const SongData& song) {
    const auto found = ranks.find(song.id);
    return found == ranks.end() ? -1 : found->second;
  };
  std::ranges::stable_sort(page.data, {}, rankOf);
}

void GameService::GetSong(const std::string& songId, Answered<SingleSongResponse> done,
                          const std::string& extraFields) {
  Call call = Begin("qrd_get_song", API::GET_SONG, Sampling_Content, {});
  call.url = WithQueries(call.url + EscapeUrl(songId),
                         {{APIQueryKey::LANGUAGE, Language}, {APIQueryKey::EXTRA_FIELDS, extraFields}});
  StartRoutine(FindSong(std::move(call), songId, std::move(done)));
}

// Unlike GetSongContent this neither reads nor fills _songContentCache, so with a key the song is
// asked for anew each time.
Routine GameService::FindSong(Call call, std::string songId, Answered<SingleSongResponse> done) {
  if (!MayAsk(call, kKeyIsEmpty, "AccessKey is empty.", done)) co_return;
  const auto song = std::make_shared<SingleSongResponse>();
  co_await FetchSong(call, songId, song);
  if (overrides_) overrides_->Apply(*song);
  End(call, song, "SingleSongResponse is null", done);
}

Routine GameService::FetchSong(Call& call, const std::string& songId,
                               std::shared_ptr<SingleSongResponse> song) {
  call.root->Trace().song_id = songId;
  DataRequest_Download told;
  told.start_time = UnixMilliseconds(Time().UtcNow());
  std::string noBody;
  co_await Fetch(call, RestType::GET, std::move(noBody), song);
  if (song->ResponseCode == int(ResultCode::Success)) {
    told.data_type = "get_song";
    told.end_time = UnixMilliseconds(Time().UtcNow());
    // At least 1 ms, as the speed divides by it: 5000 bytes in 40 ms give 125000 bytes per second.
    told.duration = std::max<int64_t>(told.end_time - told.start_time, 1);
    told.size = call.size;
    told.speed = int(call.size * 1000 / told.duration);
    told.link = call.url;
    told.qrd_song_id = songId;
  } else {
    // Clears the start time set above, so that a failure is told by its reason alone.
    told = {};
    told.failure_reason = song->ErrorMessage;
  }
  QRDSDK::Instance()->GetLogService().SendEvent_Download(told);
}

Routine GameService::GetSongContent(std::string songId, Span download,
                                    std::shared_ptr<SingleSongResponse> song) {
  const Span span = download->CreateChild("qrd_get_song_contents");
  span->Trace().song_id = songId;
  const auto known =
      std::ranges::find_if(_songContentCache, [&](const auto& kept) { return kept->id == songId; });
  const Span memory = span->CreateChild("qrd_get_song_content_from_memory_cache");
  if (known == _songContentCache.end()) memory->KillEvent();
  // The record is copied, so the caller can change its own without touching the kept one. known
  // must not be used after a co_await, since other requests may change the list meanwhile.
  if (known != _songContentCache.end()) {
    *song = **known;
    span->FinishSpan();
    co_return;
  }
  Call call = Begin("qrd_get_song", API::GET_SONG, Sampling_Content, span);
  call.url = WithQueries(call.url + EscapeUrl(songId), {{APIQueryKey::LANGUAGE, Language}});
  co_await FetchSong(call, songId, song);
  const bool isFound = song->ResponseCode == int(ResultCode::Success);
  call.root->SetResultCode(isFound ? ResultCode::Success : ResultCode::NullResponseData);
  span->Trace().response_code = song->ResponseCode;
  span->SetResultCode(isFound ? ResultCode::Success : ResultCode::SongNotFound)
      .FinishSpan(song->ErrorMessage);
  QRDDebug::ErrorIf(!isFound, "Cannot download song, songId: " + songId);
  // Failures are not remembered, so the next request asks again.
  if (!isFound) co_return;
  // Two requests may have fetched it at once.
  std::erase_if(_songContentCache, [&](const auto& kept) { return kept->id == song->id; });
  _songContentCache.push_back(std::make_shared<SingleSongResponse>(*song));
  // The 40th song pushes out the first ten and leaves thirty. The front holds those fetched
  // longest ago; a hit does not move a song back, so age decides and not use.
  if (_songContentCache.size() >= kMostSongs)
    _songContentCache.erase(_songContentCache.begin(), std::next(_songContentCache.begin(), kOldSongs));
}

// ---- Artists and rights

void GameService::SearchArtist(const SearchArtistRequest& request, Answered<ArtistResponse> done) {
  using enum SearchArtistType;
  const bool isGenre = request.type == Genre, isPopularity = request.type == Popularity;
  Call call = Begin(isGenre        ? "qrd_search_artist_by_artist_genre"
                    : isPopularity ? "qrd_search_artist_by_artist_popularity"
                                   : "qrd_search_artist",
                    API::GET_ARTISTS, Sampling_Artist, {});
  // Both ends count: from 20 to 60 gives popularity>=20,popularity<=60. It is sent only for a
  // search by popularity; otherwise that query is given an empty value.
  const std::string range =
      "popularity>=" + std::to_string(request.from) + ",popularity<=" + std::to_string(request.to);
  call.url = WithQueries(call.url, {{APIQueryKey::TYPE, isGenre ? "genres" : ""},
                                    {APIQueryKey::KEY_VALUE, isGenre ? request.keyword : ""},
                                    {APIQueryKey::POPULARITY, isPopularity ? range : ""},
                                    {APIQueryKey::KEYWORD, isGenre || isPopularity ? "" : request.keyword},
                                    {APIQueryKey::PAGE_TOKEN, request.pageToken},
                                    {APIQueryKey::LANGUAGE, Language},
                                    {APIQueryKey::LIMIT, std::to_string(request.limit)},
                                    {APIQueryKey::ORDER_BY, request.orderBy}});
  // request is read only before the routine starts, so the routine does not depend on the caller's
  // object staying alive.
  StartRoutine(
      Query<ArtistResponse>(std::move(call), RestType::GET, "", "ArtistResponse is null", std::move(done)));
}

void GameService::CheckLicenseBySongIds(std::vector<std::string> songIds,
                                        Answered<LicenseCheckResponse> done) {
  const LicenseCheckRequest request{std::move(songIds)};
  // The ids travel in the body of a POST, not in the url. With no fixed failure text the caller
  // gets the response's own message.
  StartRoutine(Query<LicenseCheckResponse>(Begin("qrd_license_check", API::LICENSE, Sampling_License, {}),
                                           RestType::POST, WriteJson(request).Dump(), nullptr,
                                           std::move(done)));
}

}  // namespace Music::QRD
