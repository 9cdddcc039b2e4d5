#pragma once

#include <optional>
#include <string>
#include <vector>

// What the content service is told and answers. The members have the names of their JSON keys, in the order
// in which they are written.

namespace Music::QRD {

enum class ResultCode : int32_t {
  Success = 1000,
  UnknownError = 2000,  // from here on it is a failure
  ExceptionFlow,
  InvalidAccessKey,
  DownloadFailure,
  TaskIsCanceled,
  TaskIsFaulted,
  InvalidUrl,
  DownloadTimeOut,
  DownloadFullDisk,
  DownloadSharingViolation,
  DownloadFileAlreadyExist,
  LicenseOfflineRestriction = 3001,
  ContentNotFound,
  HttpResponseError,
  HttpIsUnauthorized,
  NullResponseData,
  SongNotFound,
  ServerUnknownError,
};
enum class ErrorCode : int32_t { INVALID_ACCESS_KEY = 1, LICENSE_OFFLINE_RESTRICTION = 10 };
enum class InitState : int32_t { Entry, Failed, Initializing, Successful };

// What became of an operation.
template <class T>
struct SdkResponse {
  ResultCode code = ResultCode::Success;
  std::string ErrorMessage;
  T Data;

  bool IsSuccess() const { return int(code) < int(ResultCode::UnknownError); }
};
template <class T>
SdkResponse<T> Failed(ResultCode code, std::string message) {
  return {code, std::move(message), {}};
}

// Of every answer: 1000, or what went wrong.
struct Response {
  int ResponseCode = 0;
  std::string ErrorMessage;
};

struct InitRequest {
  std::string access_key, device_id, region;
};
struct RefreshRequest {
  std::string refresh_token;
};
struct LicenseCheckRequest {
  std::vector<std::string> song_ids;
};

enum class Sort_Type : int32_t { None, ASC, DESC };
enum class SearchArtistType : int32_t { Name, Genre, Popularity };
// What a search is about. It goes into the address; what is empty doesn't.
struct SearchSongRequest {
  std::string keyword, type, songParamKey, songParamValue;
  std::vector<std::string> songIds;
  std::string playlistId;
  bool isOnlyPlaylist = false;
  std::string where;
  std::vector<std::string> contentIds;
  std::string extraFields, sortBy;
  Sort_Type sortType = Sort_Type::None;
  std::string orderBy, pageToken;
  int limit = 50;
};
// Artists of that name or genre, or with a popularity from - to.
struct SearchArtistRequest {
  std::string keyword;
  SearchArtistType type = SearchArtistType::Name;
  int from = 0, to = 0;
  std::string pageToken, orderBy;
  int limit = 50;
};

struct Cursor {
  std::string after, before;
};
struct Paging {
  Cursor cursors;
  std::string next, previous;
};
struct SongParam {
  std::string key, value;
};
struct SongName {
  std::string name, romanized_name;
};
struct ArtistContent {
  std::string id, content_url, file_type, content_type, slot_id;
};
struct Artist {
  std::string id, name, romanized_name;
  int spotifyPopularity = 0;
  std::vector<std::string> genres;
  std::vector<ArtistContent> contents;
};
// One file of a song; its address is below that of the media.
struct Content {
  std::string id, name, content_url, file_type, content_type, slot_id;
};
struct SongData {
  std::vector<Artist> artist, artists;
  SongName song_name;
  int bit_rates = 0;
  int speed = 0;
  std::string duration, file_type, id, name, thumbnail_url, version, length;
  std::vector<std::string> genres;
  bool disable_offline_cache = false;
  std::vector<SongParam> song_params;
  std::vector<Content> contents;
};
struct InitResponse : Response {
  std::string game, media, refresh_token, token, game_id, product_code;
};
struct RefreshResponse : Response {
  std::string game, media, refresh_token, token;
};
struct SearchSongResponse : Response {
  std::vector<SongData> data;
  Paging paging;
  int total = 0;
};
struct SingleSongResponse : Response {
  std::vector<Artist> artists;
  std::optional<std::vector<Content>> contents;  // none where the answer has no such list
  std::string duration, id, name;
  SongName song_name;
  int bitRates = 0;
  int speed = 0;
  std::string version, length;
  std::vector<std::string> genres;
  std::string fileType, thumbnailUrl;
  bool disable_offline_cache = false;
  std::vector<SongParam> song_params;
};
struct ArtistResponse : Response {
  std::vector<Artist> data;
  Paging paging;
  int total = 0;
};
struct LicenseCheckResponse : Response {
  int total = 0;
  std::optional<std::vector<std::string>> data;  // the songs with rights; none: the answer says nothing
};
struct Error {
  int code = 0;
  std::string message, detail;
};
struct ErrorResponse {
  Error error;
};
// Parameters that take the place of a song's own.
struct ParamConfig {
  std::string id;
  std::vector<SongParam> song_params;
};
struct SongParamConfig {
  std::vector<ParamConfig> configs;
};

// What other services answer.
struct TopicResponse {
  std::vector<std::string> data;
};
struct MusicDataModel {
  std::string songname, mid, bin;
};
struct RiveZodApiResponse {
  int code = 0;
  std::string msg;
  std::vector<MusicDataModel> data;
};

}  // namespace Music::QRD
