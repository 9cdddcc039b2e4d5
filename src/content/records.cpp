/*
 * Ties the members of the content service's records, and the values of two enums, to the names
 * they have as text. Each block lists one type, and larger records are built from smaller ones
 * that have blocks of their own, as a search answer holds songs, which hold artists and contents.
 * A name here has to match the service's key letter for letter, while the member beside it can be
 * renamed freely. A new member needs a line here as well as in its struct.
 */
#include "content/records.h"

#include "engine/data/describe.h"

using namespace Music::QRD;

// Names stand beside the enumerators, not their numbers, so the numbers can't be read off here.
// Success is 1000, the group from UnknownError runs from 2000 to 2010 and the one from
// LicenseOfflineRestriction from 3001 to 3007. SdkResponse takes everything below 2000 as success.
// A code added to the enum needs its line here too.
DESCRIBE_ENUM(ResultCode) {
  value("Success", ResultCode::Success);
  value("UnknownError", ResultCode::UnknownError);
  value("ExceptionFlow", ResultCode::ExceptionFlow);
  value("InvalidAccessKey", ResultCode::InvalidAccessKey);
  value("DownloadFailure", ResultCode::DownloadFailure);
  value("TaskIsCanceled", ResultCode::TaskIsCanceled);
  value("TaskIsFaulted", ResultCode::TaskIsFaulted);
  value("InvalidUrl", ResultCode::InvalidUrl);
  value("DownloadTimeOut", ResultCode::DownloadTimeOut);
  value("DownloadFullDisk", ResultCode::DownloadFullDisk);
  value("DownloadSharingViolation", ResultCode::DownloadSharingViolation);
  value("DownloadFileAlreadyExist", ResultCode::DownloadFileAlreadyExist);
  value("LicenseOfflineRestriction", ResultCode::LicenseOfflineRestriction);
  value("ContentNotFound", ResultCode::ContentNotFound);
  value("HttpResponseError", ResultCode::HttpResponseError);
  value("HttpIsUnauthorized", ResultCode::HttpIsUnauthorized);
  value("NullResponseData", ResultCode::NullResponseData);
  value("SongNotFound", ResultCode::SongNotFound);
  value("ServerUnknownError", ResultCode::ServerUnknownError);
}
// None is the default of a search request, which has no block here because it goes into the
// address.
DESCRIBE_ENUM(Sort_Type) {
  value("None", Sort_Type::None);
  value("ASC", Sort_Type::ASC);
  value("DESC", Sort_Type::DESC);
}
DESCRIBE(InitRequest) {
  field("access_key", &InitRequest::access_key);
  field("device_id", &InitRequest::device_id);
  field("region", &InitRequest::region);
}
DESCRIBE(RefreshRequest) {
  field("refresh_token", &RefreshRequest::refresh_token);
}
DESCRIBE(LicenseCheckRequest) {
  field("song_ids", &LicenseCheckRequest::song_ids);
}
DESCRIBE(Cursor) {
  field("after", &Cursor::after);
  field("before", &Cursor::before);
}
// The cursors are a record of their own, while next and previous are plain texts beside them.
DESCRIBE(Paging) {
  field("cursors", &Paging::cursors);
  field("next", &Paging::next);
  field("previous", &Paging::previous);
}
DESCRIBE(SongParam) {
  field("key", &SongParam::key);
  field("value", &SongParam::value);
}
DESCRIBE(SongName) {
  field("name", &SongName::name);
  field("romanized_name", &SongName::romanized_name);
}
DESCRIBE(ArtistContent) {
  field("id", &ArtistContent::id);
  field("content_url", &ArtistContent::content_url);
  field("file_type", &ArtistContent::file_type);
  field("content_type", &ArtistContent::content_type);
  field("slot_id", &ArtistContent::slot_id);
}
DESCRIBE(Artist) {
  field("id", &Artist::id);
  field("name", &Artist::name);
  field("romanized_name", &Artist::romanized_name);
  // Written in camel case, unlike romanized_name above it; the spelling belongs to the key and
  // must stay.
  field("spotifyPopularity", &Artist::spotifyPopularity);
  field("genres", &Artist::genres);
  field("contents", &Artist::contents);
}
DESCRIBE(Content) {
  field("id", &Content::id);
  field("name", &Content::name);
  field("content_url", &Content::content_url);
  field("file_type", &Content::file_type);
  field("content_type", &Content::content_type);
  field("slot_id", &Content::slot_id);
}
DESCRIBE(SongData) {
  // Two separate lists under similar keys, both of artists; filling one doesn't fill the other.
  field("artist", &SongData::artist);
  field("artists", &SongData::artists);
  field("song_name", &SongData::song_name);
  field("bit_rates", &SongData::bit_rates);
  field("speed", &SongData::speed);
  // Duration and length are texts, while bit_rates and speed are whole numbers.
  field("duration", &SongData::duration);
  field("file_type", &SongData::file_type);
  field("id", &SongData::id);
  field("name", &SongData::name);
  field("thumbnail_url", &SongData::thumbnail_url);
  field("version", &SongData::version);
  field("length", &SongData::length);
  field("genres", &SongData::genres);
  field("disable_offline_cache", &SongData::disable_offline_cache);
  field("song_params", &SongData::song_params);
  field("contents", &SongData::contents);
}
// ResponseCode and ErrorMessage, which come from the base Response, are not listed, so they are no
// part of the described fields. The same holds for the other answers derived from it.
DESCRIBE(InitResponse) {
  field("game", &InitResponse::game);
  field("media", &InitResponse::media);
  field("refresh_token", &InitResponse::refresh_token);
  field("token", &InitResponse::token);
  field("game_id", &InitResponse::game_id);
  field("product_code", &InitResponse::product_code);
}
// The same first four fields as in InitResponse, but without game_id and product_code.
DESCRIBE(RefreshResponse) {
  field("game", &RefreshResponse::game);
  field("media", &RefreshResponse::media);
  field("refresh_token", &RefreshResponse::refresh_token);
  field("token", &RefreshResponse::token);
}
DESCRIBE(SearchSongResponse) {
  field("data", &SearchSongResponse::data);
  field("paging", &SearchSongResponse::paging);
  field("total", &SearchSongResponse::total);
}
// Holds much the same as SongData, but some keys differ: bitRates, fileType and thumbnailUrl here
// are bit_rates, file_type and thumbnail_url there. Copying lines from one block to the other
// would break the match.
DESCRIBE(SingleSongResponse) {
  field("artists", &SingleSongResponse::artists);
  // Optional here but not in SongData, so a missing list can be told from an empty one.
  field("contents", &SingleSongResponse::contents);
  field("duration", &SingleSongResponse::duration);
  field("id", &SingleSongResponse::id);
  field("name", &SingleSongResponse::name);
  field("song_name", &SingleSongResponse::song_name);
  field("bitRates", &SingleSongResponse::bitRates);
  field("speed", &SingleSongResponse::speed);
  field("version", &SingleSongResponse::version);
  field("length", &SingleSongResponse::length);
  field("genres", &SingleSongResponse::genres);
  field("fileType", &SingleSongResponse::fileType);
  field("thumbnailUrl", &SingleSongResponse::thumbnailUrl);
  field("disable_offline_cache", &SingleSongResponse::disable_offline_cache);
  field("song_params", &SingleSongResponse::song_params);
}
DESCRIBE(ArtistResponse) {
  field("data", &ArtistResponse::data);
  field("paging", &ArtistResponse::paging);
  field("total", &ArtistResponse::total);
}
DESCRIBE(LicenseCheckResponse) {
  field("total", &LicenseCheckResponse::total);
  // Optional as well: an empty list means that no song has rights, which is not the same as no
  // statement at all.
  field("data", &LicenseCheckResponse::data);
}
DESCRIBE(Error) {
  field("code", &Error::code);
  field("message", &Error::message);
  field("detail", &Error::detail);
}
// Wraps the error one level down, so its code is found under error and then code.
DESCRIBE(ErrorResponse) {
  field("error", &ErrorResponse::error);
}
// Pairs an id with parameters of the same type as a song's own, so they can stand in for them
// directly.
DESCRIBE(ParamConfig) {
  field("id", &ParamConfig::id);
  field("song_params", &ParamConfig::song_params);
}
DESCRIBE(SongParamConfig) {
  field("configs", &SongParamConfig::configs);
}
