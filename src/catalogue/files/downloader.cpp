/*
 * Serves a file from disk when it is kept under the given name, and otherwise starts a coroutine
 * that fetches it, saves it and hands over the bytes. requests_ holds the running request of an
 * address: Download waits while its address is in there, and CancelDownload takes the entry out
 * and aborts the request.
 */
#include "catalogue/files/downloader.h"

#include "base/files/file_utilities.h"
#include "engine/data/describe.h"
#include "engine/net/http.h"

DESCRIBE(Orvane::Downloader) {}

namespace Orvane {

void Downloader::DownloadFile(const std::string& url, const std::string& fileName, Bytes onComplete,
                              Error onError, std::function<void(float)> onProgress) {
  if (const auto kept = FileUtilities::LoadFile(fileName)) {
    if (onComplete) onComplete(*kept);
    return;
  }
  StartRoutine(Download(url, fileName, std::move(onComplete), std::move(onError), std::move(onProgress)));
}

Routine Downloader::Download(std::string url, std::string fileName, Bytes onComplete, Error onError,
                             std::function<void(float)> onProgress) {
  const auto isFree = [this, url] { return !IsDownloading(url); };
  co_await Until(isFree);
  LogInfo("[Downloader] Downloading: " + url);
  const std::shared_ptr<HttpRequest> request = SendHttp({.url = url});
  requests_[url] = request;
  while (!request->IsDone()) {
    if (onProgress) onProgress(request->Progress());
    co_await NextFrame();
  }
  // A canceled request has already left the map, and another download of the address may have put
  // its own there since. So the entry goes only if it still holds this request.
  if (const auto own = requests_.find(url); own != requests_.end() && own->second == request)
    requests_.erase(own);
  if (request->error() != HttpError::None) {
    LogError("[Downloader] Error: " + request->errorText());
    if (onError) onError(request->errorText());
    co_return;
  }
  FileUtilities::SaveFile(request->body(), fileName);
  if (onComplete) onComplete(request->body());
  LogInfo("[Downloader] Downloaded: " + url);
}

void Downloader::CancelDownload(const std::string& url) {
  const auto found = requests_.find(url);
  if (found == requests_.end()) return;
  // This copy keeps the request alive for Abort after the map has let go of it.
  const std::shared_ptr<HttpRequest> request = found->second;
  requests_.erase(found);
  request->Abort();
  LogInfo("[Downloader] Download canceled: " + url);
}

}  // namespace Orvane
