/*
 * Gathers the options of a song search in one request, which Run passes to the client. The option
 * methods return the action itself, so they can be chained in any order, and a later call for the
 * same option replaces the earlier value. Nothing is sent before Run, so options and callbacks
 * have to be set by then. An action that is destroyed without Run logs an error.
 */
#pragma once

#include "content/records.h"
#include "game.h"

namespace Music::QRD {

class QRDSDK;

// What the words of a search are compared with, and what songs can be sorted by.
struct QRDSearchType {
  static constexpr const char *NAME = "name", *ARTIST_NAME = "artist", *GENRE = "music_genres", *TAG = "tag",
                              *MOOD = "mood", *INSTRUMENT = "instrument", *ARTIST_ID = "artist_id";
};
struct QRDSortBy {
  static constexpr const char *NAME = "name", *DURATION = "duration", *SPEED = "speed",
                              *BIT_RATES = "bit_rates", *SONG_PARAMS = "song_params";
};

// A search in the making: say what it is about, then Run it.
//
//   client.SearchPlaylist(id).Limit(20).OnSuccess(show).OnError(tell).Run();
class QRDSearchAction {
 public:
  using Texts = std::vector<std::string>;
  QRDSearchAction(QRDSDK& client, SearchSongRequest request);
  // A copy would have its own _executed and, if not run, would log an error when it goes.
  QRDSearchAction(const QRDSearchAction&) = delete;
  ~QRDSearchAction();

  QRDSearchAction& Keyword(std::string text) { return Set(&SearchSongRequest::keyword, std::move(text)); }
  QRDSearchAction& ParamKey(std::string key) { return Set(&SearchSongRequest::songParamKey, std::move(key)); }
  QRDSearchAction& ParamValue(std::string value) {
    return Set(&SearchSongRequest::songParamValue, std::move(value));
  }
  QRDSearchAction& InPlaylist(std::string id) { return Set(&SearchSongRequest::playlistId, std::move(id)); }
  QRDSearchAction& IsOnlyPlaylist(bool flag) { return Set(&SearchSongRequest::isOnlyPlaylist, flag); }
  QRDSearchAction& Type(std::string type) { return Set(&SearchSongRequest::type, std::move(type)); }
  QRDSearchAction& PageToken(std::string token) {
    return Set(&SearchSongRequest::pageToken, std::move(token));
  }
  QRDSearchAction& SongIds(Texts ids) { return Set(&SearchSongRequest::songIds, std::move(ids)); }
  QRDSearchAction& IncludeContentIds(Texts ids) {
    return Set(&SearchSongRequest::contentIds, std::move(ids));
  }
  QRDSearchAction& ExtraFields(std::string names) {
    return Set(&SearchSongRequest::extraFields, std::move(names));
  }
  QRDSearchAction& Limit(int limit) { return Set(&SearchSongRequest::limit, limit); }
  QRDSearchAction& OrderBy(std::string order) { return Set(&SearchSongRequest::orderBy, std::move(order)); }
  QRDSearchAction& Where(std::string condition) {
    return Set(&SearchSongRequest::where, std::move(condition));
  }
  // Sets both halves of the sorting together, so the direction can't be left over from an earlier
  // call.
  QRDSearchAction& SortBy(std::string by, Sort_Type type) {  // one of QRDSortBy
    return Set(&SearchSongRequest::sortBy, std::move(by)).Set(&SearchSongRequest::sortType, type);
  }
  // Key "bpm" sorts by "song_params.bpm". The brackets make a std::string first; without them two
  // plain character pointers would be added, which doesn't compile.
  QRDSearchAction& SortBy_SongParam(Sort_Type type, const std::string& key) {
    return SortBy(QRDSortBy::SONG_PARAMS + ("." + key), type);
  }
  // The comma stores the callback first and then returns the action; a second call replaces the
  // first callback.
  QRDSearchAction& OnError(std::function<void(const std::string&)> tell) {
    return searchError_ = std::move(tell), *this;
  }
  QRDSearchAction& OnSuccess(std::function<void(const SearchSongResponse&)> take) {
    return searchSuccess_ = std::move(take), *this;
  }

  void Run();

 private:
  // T is deduced from the member and from the value, and the two must agree exactly. That is why
  // the methods above take std::string and not a view or a literal.
  template <class T>
  QRDSearchAction& Set(T SearchSongRequest::*option, T value) {
    request_.*option = std::move(value);
    return *this;
  }

  // Not owned: the client has to outlive the action at least until Run, which calls it.
  QRDSDK& client_;
  SearchSongRequest request_;
  std::function<void(const std::string&)> searchError_;
  std::function<void(const SearchSongResponse&)> searchSuccess_;
  // Set by Run and read by the destructor, to tell an action that was forgotten.
  bool _executed = false;
  std::string _code;  // names it in the log
};

}  // namespace Music::QRD
