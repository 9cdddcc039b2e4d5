/*
 * Turns a playlist into a short JSON text and back. On the way out the playlist becomes inner
 * JSON, then Deflate, then Base64 in data; on the way in FromJson reads just the outer JSON, and
 * DecompressV1 undoes the inner layers and checks the fields. Text that does not hold a playlist
 * ends as a null pointer.
 */
#include "playlists/model/compressed_playlist.h"

#include "engine/data/compress.h"
#include "engine/data/crypto.h"
#include "engine/data/json.h"

namespace Orvane::Playlist {
namespace {

// 4 << 20 is 4,194,304 bytes. The text comes from outside, and a small Deflate stream can unpack
// to a huge one.
constexpr size_t kLargestPlaylist = size_t(4) << 20;  // unpacked

Json AddressToJson(const std::string& address) {
  return address.empty() ? Json() : Json(address);
}

}  // namespace

CompressedPlaylist::CompressedPlaylist(const Playlist& playlist) : version(CURRENT_COMPRESS_VER) {
  Json songs = Json::Array();
  for (const std::string& song : playlist.songIds) songs.Add(song);
  const Json json = Json::Object({{"name", playlist.name},
                                  {"songIds", std::move(songs)},
                                  {"iconUrl", AddressToJson(playlist.iconUrl)},
                                  {"widecardUrl", AddressToJson(playlist.widecardUrl)}});
  data = ToBase64(Pack(json.Dump(), Packing::Deflate));
}

std::string CompressedPlaylist::ToJson() const {
  return Json::Object({{"Version", version}, {"Data", data}}).Dump();
}

CompressedPlaylist CompressedPlaylist::FromJson(std::string_view text) {
  CompressedPlaylist packed;
  const Json::Parsed parsed = Json::Parse(text);
  if (!parsed) return packed;
  packed.version = int(parsed.value["Version"].AsInt());
  packed.data = parsed.value["Data"].AsText();
  return packed;
}

std::shared_ptr<Playlist> CompressedPlaylist::DecompressV1() const {
  const std::optional<std::string> packed = FromBase64(data);
  const std::optional<std::string> text =
      packed ? Unpack(*packed, Packing::Deflate, kLargestPlaylist) : std::nullopt;
  const Json::Parsed parsed = Json::Parse(text.value_or(""));
  // Both pointers look into parsed, which has to outlive them.
  const Json &json = parsed.value, *const icon = json.Find("iconUrl"), *const wide = json.Find("widecardUrl");
  if (!parsed || !json["name"].IsText() || !json["songIds"].IsArray()) return nullptr;
  // An older game wrote a place in its table.
  if (icon ? !wide : !json["iconIndex"].IsNumber()) return nullptr;

  const auto playlist = std::make_shared<Playlist>();
  playlist->name = json["name"].AsText();
  // Ids are taken as they come; ImportPlaylist drops blanks, repeats and those over the limit.
  for (const Json& song : json["songIds"].items()) playlist->songIds.push_back(song.AsText());
  if (icon) {
    playlist->iconUrl = icon->AsText();
    playlist->widecardUrl = wide->AsText();
  } else {
    playlist->iconIndex = int(json["iconIndex"].AsInt());
  }
  return playlist;
}

}  // namespace Orvane::Playlist
