/*
 * Plays a content service for one game, from requests already taken apart to answers ready to
 * send. Answer lets Choose pick what to say, then adds the delay, the headers and the packing.
 * Below "/v4/", signing in trades a key for an access token and a refresh token, and the other
 * addresses want that access token; recommendations and media are given without one. The tokens
 * are kept in memory, so a new Library knows none of the old ones.
 */
#include "kit/library/library.h"

#include <random>

#include "content/records.h"
#include "engine/data/compress.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/files.h"

using engine::HttpPeer;
using engine::Json;

namespace {

constexpr const char* kSampling = "10";  // one trace in so many

std::string DrawSecret(size_t length) {
  // Both ends of the distribution count, hence the "- 1": 36 signs are drawn as 0 to 35.
  constexpr std::string_view kSigns = "abcdefghijklmnopqrstuvwxyz0123456789";
  std::random_device device;
  std::uniform_int_distribution<size_t> sign(0, kSigns.size() - 1);
  std::string secret;
  while (secret.size() < length) secret += kSigns[sign(device)];
  return secret;
}

HttpPeer::Answer Refuse(int status, const char* message) {
  Music::QRD::ErrorResponse said;
  // The body of a 401 carries code 1, while the other refusals repeat their status there, as 404
  // does.
  said.error = {status == 401 ? 1 : status, message, ""};
  return {.status = status, .body = engine::WriteJson(said).Dump()};
}

}  // namespace

Library::Keys Library::Keys::In(const std::string& folder) {
  const std::string path = folder + "/keys.json";
  // A missing file counts as an empty object, and so does one that holds something else, such as a
  // list; all four keys are then drawn anew.
  Json kept = Json::Parse(engine::ReadFile(path).value_or("{}")).value;
  if (!kept.IsObject()) kept = Json::Object();
  const auto keyOf = [&kept](const char* name, size_t length) {
    // A key that is there stays as it is, so keys handed out earlier go on working from run to
    // run.
    if (kept[name].AsText().empty()) kept.Set(name, DrawSecret(length));
    return kept[name].AsText();
  };
  const Keys keys{keyOf("content", 12), keyOf("approval", 12), keyOf("backEnd", 13), keyOf("password", 6)};
  // This has to follow the four calls of keyOf, which put freshly drawn keys into `kept`.
  engine::WriteFile(path, kept.Dump(2));
  return keys;
}

HttpPeer::Answer Library::Answer(const HttpPeer::Asked& asked) {
  // Taken before Choose does its work, so that the time of receipt can't come after the time of
  // sending.
  const std::string received = std::to_string(options_.now());
  // The route is chosen without the query; `asked` goes along whole, because the handlers read the
  // query from it.
  HttpPeer::Answer answer = Choose(asked, asked.path.substr(0, asked.path.find('?')));
  answer.delay = options_.delay;
  answer.headers.emplace_back("x-honeycomb-timestamp-client-sent",
                              engine::FindHeader(asked.headers, "x-honeycomb-timestamp-client-sent"));
  answer.headers.emplace_back("x-honeycomb-timestamp-server-received", received);
  answer.headers.emplace_back("x-honeycomb-timestamp-server-sent", std::to_string(options_.now()));
  answer.headers.emplace_back("x-honeycomb-sampling-status", "true");
  answer.headers.emplace_back("x-honeycomb-sampling-value", kSampling);
  // Packing comes last, when the body is final, and covers refusals as well.
  if (engine::FindHeader(asked.headers, "Accept-Encoding").find("gzip") != std::string::npos) {
    answer.headers.emplace_back("Content-Encoding", "gzip");
    answer.body = engine::Pack(answer.body, engine::Packing::Gzip);
  }
  return answer;
}

HttpPeer::Answer Library::Choose(const HttpPeer::Asked& asked, const std::string& path) {
  // These two come before the check of the token below, as whoever signs in or refreshes may have
  // no live one.
  if (asked.method == "POST" && path == "/v4/init") return SignIn(asked.body);
  if (asked.method == "POST" && path == "/v4/refresh") return Refresh(asked.body);
  if (path.starts_with("/v4/")) {
    const bool isKnown = IsKnown(engine::FindHeader(asked.headers, "x-access-token"));
    // Cutting three characters leaves the slash: "/v4/search" becomes "/search".
    return isKnown ? FindSongs(asked, path.substr(3)) : Refuse(401, "Unauthorized");
  }
  if (path == "/recommend") {
    const std::string ids = Shelf::ReadQuery(asked.path)["ids"];
    Json found = Json::Array();
    for (const std::string& id : options_.shelf.Recommend(engine::Split(ids, ','))) found.Add(id);
    const Json data = Json::Object({{"song_ids", found}});
    // Finding nothing is told by "success" being false, not by a refusal.
    return {.body = Json::Object({{"success", !found.empty()}, {"data", data}}).Dump()};
  }
  for (const std::string media : {"/media/", "/backup/"}) {
    if (!path.starts_with(media)) continue;
    // Only "/media/" closes; "/backup/" goes on to serve the same files, so a game can be seen to
    // change over.
    if (options_.isMediaDead && media == "/media/") return Refuse(503, "Closed");
    return GetFile(engine::UnescapeUrl(path.substr(media.size())));
  }
  return Refuse(404, "Not found");
}

HttpPeer::Answer Library::FindSongs(const HttpPeer::Asked& asked, const std::string& path) const {
  const Shelf& shelf = options_.shelf;
  const Shelf::Query query = Shelf::ReadQuery(asked.path);
  if (path == "/search") return {.body = engine::WriteJson(shelf.Search(query)).Dump()};
  if (path == "/artists") return {.body = engine::WriteJson(shelf.SearchArtists(query)).Dump()};
  if (path == "/license" && asked.method == "POST") {
    Music::QRD::LicenseCheckRequest request;
    if (!engine::ReadJsonText(asked.body, request)) return Refuse(400, "No list of songs");
    // Find hides withdrawn songs, so these lose their license along with unknown ones.
    std::erase_if(request.song_ids, [&shelf](const std::string& id) { return !shelf.Find(id); });
    Music::QRD::LicenseCheckResponse allowed;
    // Counted before the list is moved away on the next line.
    allowed.total = int(request.song_ids.size());
    allowed.data = std::move(request.song_ids);
    return {.body = engine::WriteJson(allowed).Dump()};
  }
  constexpr std::string_view kSong = "/song/";
  const auto* const found =
      path.starts_with(kSong) ? shelf.Find(engine::UnescapeUrl(path.substr(kSong.size()))) : nullptr;
  // An unknown address, an unknown song and a withdrawn one all end here.
  if (!found) return Refuse(404, "Not found");
  Music::QRD::SingleSongResponse song;
  song.id = found->id;
  song.name = found->name;
  song.song_name = found->song_name;
  song.artists = found->artists;
  song.contents = found->contents;
  song.genres = found->genres;
  song.version = found->version;
  song.length = found->length;
  song.song_params = found->song_params;
  return {.body = engine::WriteJson(song).Dump()};
}

HttpPeer::Answer Library::GetFile(std::string name) const {
  // The list is made in memory and lies in no folder, so its name is compared first. For files,
  // the first folder that has the name wins.
  if (name == options_.shelf.SongListName()) return {.body = options_.shelf.SongList()};
  for (const std::string& folder : options_.folders) {
    if (auto bytes = engine::ReadFileIn(folder, name)) return {.body = std::move(*bytes)};
  }
  return Refuse(404, "Not found");
}

HttpPeer::Answer Library::SignIn(const std::string& body) {
  Music::QRD::InitRequest request;
  const std::string keys[] = {options_.keys.content, options_.keys.approval, options_.keys.backEnd};
  // An empty key is refused even if one of the service's own keys is empty. The password isn't
  // among the keys that sign in.
  const bool isKnown = engine::ReadJsonText(body, request) && !request.access_key.empty() &&
                       std::ranges::find(keys, request.access_key) != std::end(keys);
  return isKnown ? Tokens() : Refuse(401, "Invalid access key");
}

HttpPeer::Answer Library::Refresh(const std::string& body) {
  Music::QRD::RefreshRequest request;
  // Erasing is both the check and the use: a token sent a second time erases nothing and is
  // refused. A body that can't be read uses up no token.
  if (!engine::ReadJsonText(body, request) || refreshTokens_.erase(request.refresh_token) == 0)
    return Refuse(401, "Invalid refresh token");
  return Tokens();
}

HttpPeer::Answer Library::Tokens() {
  constexpr size_t kLength = 32;
  Music::QRD::InitResponse said;
  said.game = "Brasswick";
  said.game_id = said.product_code = "brasswick";
  said.media = options_.address + "/media/";
  said.token = DrawSecret(kLength);
  said.refresh_token = DrawSecret(kLength);
  // Kept in milliseconds like now(): 3600 s are 3600000 ms from here. Tokens given earlier keep
  // their own end.
  tokens_[said.token] = options_.now() + int64_t(options_.tokenSeconds * 1000);
  refreshTokens_.insert(said.refresh_token);
  return {.body = engine::WriteJson(said).Dump()};
}

bool Library::IsKnown(const std::string& token) {
  const auto found = tokens_.find(token);
  // At the very millisecond of its end a token is no longer good.
  return found != tokens_.end() && options_.now() < found->second;
}
