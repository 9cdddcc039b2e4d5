// What the game asks the content service for.

#include "bridge/bridge_questions.h"
#include "bridge/qrd_helper.h"
#include "catalogue/songs/content_song.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"

using namespace Music::QRD;

namespace {

constexpr const char *kExtraFields = "songParams,version,length", *kPopularFirst = "song_popularity:DESC",
                     *kRecommended = "reco_song_ids", *kOtherGenre = "other", *kNoInternet = "no internet";
constexpr int kMostRecommended = 100, kRecommendedPage = 20;
constexpr double kPatience = 15;  // seconds: somebody may be looking at a spinner

// Calls the answer before it returns, so callers must be ready to hear of a failure while they are
// still asking.
void Fail(const QRDHelper::Answer& answer, const std::string& error, const std::string& keyword = {}) {
  SongPage page;
  page.keyword = keyword;
  page.error = error;
  answer(page);
}

}  // namespace

BridgeQuestions& AskedByBridge() {
  return PerRun<BridgeQuestions>();
}

// ---- Answers as rows

SongPage QRDHelper::ReadPage(const SearchSongResponse& response, const std::string& genre) {
  SongPage page;
  page.total = response.total;
  page.next = response.paging.cursors.after;
  for (const SongData& found : response.data) {
    Song song = genre.empty() ? RowOfContentSong(found, !UseKVB) : RowOfContentSong(found, genre, !UseKVB);
    // Rows that can't be read are counted, because a page with gaps isn't whole: of a total of 20,
    // 19 songs and 1 unread make IsWhole false.
    if (song) page.songs.push_back(std::move(song));
    else ++page.unread;
  }
  CheckSongSearchForCache(page.songs);
  return page;
}

// Every search in this file ends here. A failure is told at most once and never after a success,
// but a success is passed on even after the patience has run out. So an answer may be called
// twice: first with "no answer yet", then with the songs. Callers have to bear that.
void QRDHelper::Ask(QRDSearchAction& search, Answer answer, const std::string& keyword,
                    const std::string& genre, bool isByIds) {
  // Shared, because both callbacks and the timer hold copies of the lambdas and must see the same
  // flag.
  const auto isTold = std::make_shared<bool>(false);
  const auto take = [=, this](const SearchSongResponse& response) {
    *isTold = true;
    SongPage page = ReadPage(response, genre);
    page.keyword = keyword;
    // A request by ids goes on with paging.next, the others with the cursor that ReadPage has put
    // there.
    if (isByIds) page.next = response.paging.next;
    answer(page);
  };
  const auto fail = [=](const std::string& error) {
    if (std::exchange(*isTold, true)) return;
    LogWarning("The content service found nothing: " + error);
    SongPage page;
    page.keyword = keyword;
    // An empty error means success in a SongPage, so a failure without words is given some.
    page.error = error.empty() ? "no answer" : error;
    answer(page);
  };
  search.ExtraFields(kExtraFields).OnSuccess(take).OnError(fail).Run();
  // Run may have answered already, and then no timer is needed.
  if (!*isTold) CallLater(kPatience, [fail] { fail("no answer yet"); }, {.owner = this});
}

// ---- Songs by their ids

void QRDHelper::GetSong(const std::string& id, Answer answer) {
  // A page without error and without songs becomes "no data", also when the one row couldn't be
  // read. So whoever gets no error here can rely on a song being there.
  const auto take = [answer = std::move(answer)](const SongPage& page) {
    if (!page.error.empty() || !page.songs.empty()) return answer(page);
    Fail(answer, "no data");
  };
  GetSongsByIds({id}, 1, take);
}

void QRDHelper::GetSongsByIds(const std::vector<std::string>& ids, int limit, Answer answer) {
  if (!IsOnline()) return Fail(answer, kNoInternet);
  QRDSearchAction search = QRDSDK::Instance()->SearchSong_ByIds(ids);
  Ask(search.Limit(limit), std::move(answer), {}, {}, true);
}

// Takes two requests: the first reads the song's own parameters, the second fetches the songs that
// are named there. The answer comes from whichever step ends the chain.
void QRDHelper::GetRecommendSongsById(const std::string& id, Answer answer) {
  if (!IsOnline()) return Fail(answer, kNoInternet);
  const auto take = [this, answer](const SingleSongResponse& song) {
    const auto found = std::ranges::find(song.song_params, kRecommended, &SongParam::key);
    // The ids are parted by semicolons, so "a;b;c" asks for three songs. A value of blanks alone
    // counts as none.
    if (found == song.song_params.end() || Trim(found->value).empty()) return Fail(answer, "no data");
    GetSongsByIds(Split(found->value, ';'), kMostRecommended, answer);
  };
  const auto fail = [answer](const std::string& error) { Fail(answer, error); };
  QRDSDK::Instance()->GetSong(id, fail, take, kExtraFields);
}

// ---- Playlists and artists

void QRDHelper::GetSongByPlaylist(const std::string& playlistId, int limitPerPage, Answer answer) {
  const QRDCache& known = CachePlaylists[playlistId];
  // Tested before the connection, so a complete playlist is answered offline too, as one page with
  // all its songs.
  if (known.isCompleted) {
    SongPage page;
    page.songs = known.songs;
    page.total = int(known.songs.size());
    return answer(page);
  }
  if (!IsOnline()) return Fail(answer, kNoInternet);
  QRDSearchAction search = QRDSDK::Instance()->SearchPlaylist(playlistId);
  search.IsOnlyPlaylist(true).PageToken(known.nextPageToken).Limit(limitPerPage);
  Ask(search,
      [this, playlistId, token = known.nextPageToken, answer = std::move(answer)](const SongPage& page) {
        // Looked up again by its id, since the answer may come long after the request.
        QRDCache& cache = CachePlaylists[playlistId];
        // Two may have asked for one page.
        if (page.error.empty() && !cache.isCompleted && cache.nextPageToken == token) {
          // A page is added only if the cache still stands at the token it was asked with. If two
          // calls ask for the first page, the first answer moves the token on and the second adds
          // nothing, though its caller still gets the songs. A completed cache has an empty token
          // again, the same as at the beginning, which is why isCompleted is tested as well.
          cache.songs.insert(cache.songs.end(), page.songs.begin(), page.songs.end());
          cache.failedParseItemCount += page.unread;
          // Must come after the songs and the unread ones are added, and before the token, which
          // depends on it.
          cache.isCompleted = cache.Total() >= page.total;
          cache.nextPageToken = cache.isCompleted ? "" : page.next;
        }
        answer(page);
      });
}

void QRDHelper::GetRecommendPlaylistBySong(const ConfigSongDataItem& song, Answer answer) {
  const std::string playlist = song.reco_playlist_global_v1.value_or("");
  if (Trim(playlist).empty()) return Fail(answer, "no data");
  // The time is taken when the lambda is made, before the request, so the log shows how long the
  // answer took.
  const auto take = [this, playlist, begun = Time().RealTime(),
                     answer = std::move(answer)](const SongPage& page) {
    if (page.error.empty())
      LogInfo("dovik: " + std::to_string(CachePlaylists[playlist].Total()) + " - " +
              ToText(Time().RealTime() - begun));
    answer(page);
  };
  GetSongByPlaylist(playlist, kRecommendedPage, take);
}

// Answers all songs of the artist that are there, also where the next ones can't be had.
void QRDHelper::GetSongsByArtistId(const std::string& id, int limit, Answer answer) {
  // Tells what the cache holds and not just the new page: with a limit of 20, the second call can
  // answer 40 songs. An error may come together with songs from earlier pages, so callers
  // shouldn't drop the songs because of it. Artists share CachePlaylists with the playlists.
  const auto tell = [this, id, answer = std::move(answer)](int total, const std::string& error = {}) {
    const QRDCache& cache = CachePlaylists[id];
    SongPage page;
    page.songs = cache.songs;
    page.total = total;
    page.next = cache.nextPageToken;
    page.unread = cache.failedParseItemCount;
    page.error = error;
    answer(page);
  };
  const QRDCache& known = CachePlaylists[id];
  if (known.isCompleted) return tell(known.Total());
  if (!IsOnline()) return tell(known.Total(), kNoInternet);
  QRDSearchAction search = QRDSDK::Instance()->SearchSong_ByArtistId(id);
  search.OrderBy(kPopularFirst).Limit(limit).PageToken(known.nextPageToken);
  Ask(search, [this, id, tell, token = known.nextPageToken](const SongPage& page) {
    QRDCache& cache = CachePlaylists[id];
    // The same guard as for playlists: an answer to a token that the cache has left behind would
    // add its songs twice.
    if (page.error.empty() && !cache.isCompleted && cache.nextPageToken == token) {
      cache.songs.insert(cache.songs.end(), page.songs.begin(), page.songs.end());
      cache.failedParseItemCount += page.unread;
      cache.nextPageToken = page.next;
      cache.isCompleted = cache.Total() >= page.total;
    }
    tell(page.total, page.error);
  });
}

// ---- Searches

void QRDHelper::SearchSong(const std::string& keyword, const std::string& page, Answer answer) {
  // Only the latest wish is kept. If "lo", "lov" and "love" come while another search is running,
  // "love" alone is sent, and the answers of the other two are never called.
  currentSearch = {keyword, page, std::move(answer)};
}

void QRDHelper::OnFrame() {
  if (!currentSearch || isSearching) return;
  // Emptied before the search starts: offline the answer is called at once, and if it asks for a
  // new search, that one must not be wiped out.
  Search search = *std::exchange(currentSearch, std::nullopt);
  C_SearchSong(std::move(search));
}

void QRDHelper::C_SearchSong(Search search) {
  if (!IsOnline()) return Fail(search.answer, kNoInternet, search.keyword);
  // Set only after the offline return, which would otherwise leave it set and block every later
  // search.
  isSearching = true;
  QRDSearchAction action = QRDSDK::Instance()->SearchSong(search.keyword);
  action.PageToken(search.page).OrderBy(kPopularFirst);
  // The number tells a late answer from the current one. If search 1 runs out of patience and
  // search 2 has begun, the songs of 1 still reach their own caller, but don't mark 2 as finished.
  const auto take = [this, run = ++searchRun_, answer = std::move(search.answer)](const SongPage& page) {
    if (run == searchRun_) isSearching = false;
    answer(page);
  };
  Ask(action, take, search.keyword);
}

void QRDHelper::SearchByGenre(const std::string& genre, const std::string& pageToken, Answer answer) {
  const auto take = [this, genre, pageToken, answer = std::move(answer)](SongPage page) {
    if (page.error.empty()) CheckSongSearchDiscovery(page.songs, genre);
    else if (pageToken.empty()) page.songs = GetSongsForDiscovery(genre);  // those of earlier days, at least
    answer(page);
  };
  // Fails through `take` and not through `answer`, so the kept songs are offered offline too.
  if (!IsOnline()) return Fail(take, kNoInternet, genre);
  if (genre == kOtherGenre) return SearchExcludeGenres(pageToken, take);
  QRDSearchAction search = QRDSDK::Instance()->SearchSong_ByGenre(genre);
  Ask(search.PageToken(pageToken).OrderBy(kPopularFirst), take, genre, genre);
}

// Songs of no genre that the game lists.
void QRDHelper::SearchExcludeGenres(const std::string& pageToken, Answer answer) {
  std::vector<std::string> conditions;
  for (std::string genre : AskedByBridge().genres()) {
    if (genre == kOtherGenre || genre.empty()) continue;
    // The service's spelling is needed: "pop" becomes "music_genres!=Pop", while "rnb" and "edm"
    // become "RnB" and "EDM". The cast is there because toupper isn't defined for negative chars.
    genre[0] = char(std::toupper(static_cast<unsigned char>(genre[0])));
    conditions.push_back("music_genres!=" + (genre == "Rnb" ? "RnB" : genre == "Edm" ? "EDM" : genre));
  }
  QRDSearchAction search = QRDSDK::Instance()->SearchSong("");
  search.Where(Utils::ArrayToString(conditions, ',', false)).PageToken(pageToken).OrderBy(kPopularFirst);
  // No genre is handed on, so the rows are made without one; "other" serves only as the keyword of
  // the answer.
  Ask(search, std::move(answer), kOtherGenre);
}

// ---- Recommendations

void QRDHelper::RequestRecommendation(const std::string& address, const std::vector<std::string>& played,
                                      std::function<void(const std::vector<std::string>&)> onComplete) {
  std::vector<std::string> escaped;
  for (const std::string& id : played) escaped.push_back(EscapeUrl(id));
  // The ids are put straight behind the address, so it has to end where a list can begin. Each id
  // is escaped by itself, which leaves the commas between them as they are.
  const std::string url = address + Utils::ArrayToString(escaped, ',', false);
  LogInfo("Tollen Url: " + url);
  SendHttp({.url = url}, [onComplete](HttpRequest& request) {
    // Failures are silent: after an HTTP error, unreadable JSON, a false "success" or a missing
    // list, onComplete isn't called. An empty list does call it, with no ids.
    if (request.error() != HttpError::None) return;
    const Json::Parsed reply = Json::Parse(request.body());
    const Json* const ids =
        reply && reply.value["success"].AsBool() ? reply.value["data"].Find("song_ids") : nullptr;
    if (!ids || !ids->IsArray() || !onComplete) return;
    std::vector<std::string> found;
    for (const Json& id : ids->items()) found.push_back(id.AsText());
    LogInfo("Tollen response: " + Utils::ArrayToString(found, ',', false));
    onComplete(found);
  });
}
