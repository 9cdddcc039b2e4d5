/*
 * Stores and fetches small files by HTTP under the configured base address, or in a folder on the
 * device when none is set. Both uploads go through one helper, which takes an empty object path as
 * a refusal. Callers learn only whether it worked, or get the bytes; results of the local way are
 * put off to a later frame, as a network answer would be.
 */
#include "playerdata/cloud/firebase_storage_service.h"

#include "engine/data/compress.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/time/scheduler.h"
#include "game.h"

namespace {

// 1 MiB, or 1,048,576 bytes.
constexpr int64_t kLargestDownload = 1 << 20;

// "" for what is no id.
std::string ObjectOf(std::string_view id) {
  constexpr std::string_view kForm = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";
  const auto fits = [](char form, char c) {
    return form == '-' ? c == '-' : (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f');
  };
  // Compares length and every character, so capitals, slashes and dots are refused and the id
  // can't lead out of the playlists folder.
  if (!std::ranges::equal(kForm, id, fits)) return "";
  return "/playlists/" + std::string(id) + ".json";
}

std::string OwnFolder() {
  return PersistentFolder() + "/storage";
}

// Beside the players' files where there is no server for them.
void Upload(const std::string& object, std::string bytes, std::function<void(bool)> done) {
  // Lets the code below call done without asking whether there is one.
  if (!done) done = [](bool) {};
  const std::string base = Setting("storageBaseUrl");
  if (object.empty() || base.empty()) {
    // A refused name is never written, and reports false just as a failed write does.
    const bool isKept = !object.empty() && WriteFile(OwnFolder() + object, bytes);
    return void(CallLater(0, [done, isKept] { done(isKept); }));
  }
  SendHttp({.url = base + object, .method = "PUT", .body = std::move(bytes)},
           [done, object](HttpRequest& request) {
             if (request.error() != HttpError::None)
               LogError("Not stored: " + object + ", " + request.errorText());
             done(request.error() == HttpError::None);
           });
}

}  // namespace

bool FirebaseStorageService::ReachesOthers() {
  return !Setting("storageBaseUrl").empty();
}

void FirebaseStorageService::UploadPlaylist(const std::string& id, std::string bytes,
                                            std::function<void(bool)> done) {
  Upload(ObjectOf(id), std::move(bytes), std::move(done));
}

void FirebaseStorageService::DownloadPlaylist(const std::string& id,
                                              std::function<void(const std::string&)> done) {
  const std::string object = ObjectOf(id), base = Setting("storageBaseUrl");
  if (object.empty() || base.empty()) {
    // A refused id, a missing file and, below, a failed request all give the same empty text.
    const std::string bytes = object.empty() ? "" : ReadFile(OwnFolder() + object).value_or("");
    return void(CallLater(0, [done, bytes] { done(bytes); }));
  }
  SendHttp({.url = base + object, .maxBytes = kLargestDownload},
           [done](HttpRequest& request) { done(request.error() == HttpError::None ? request.body() : ""); });
}

std::string FirebaseStorageService::Compress(const std::string& text) {
  return Pack(text, Packing::Lzma);
}
void FirebaseStorageService::UploadRemoteLogs(const std::string& device, std::string bytes,
                                              std::function<void(bool)> done) {
  const std::string name = device + ".json";
  // An unfit device name becomes the empty path, which Upload answers with false.
  Upload(IsSafeFileName(name) ? "/remoteGmtool/" + name : "", std::move(bytes), std::move(done));
}
