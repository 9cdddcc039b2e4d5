/*
 * Hands each document to the callback, from the kept copies where it can and over HTTP otherwise,
 * and keeps a fetched one once the callback has read it.
 */
#include "liveops/cards/cs_config_downloader.h"

#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "engine/net/http.h"

namespace {

constexpr int64_t kLargestDocument = 256 << 10;

// In which earlier versions kept it.
std::string OlderFile(const std::string& url) {
  // From news/summer.json this takes summer.
  const std::string file = url.substr(url.find_last_of('/') + 1);
  return FileUtilities::OutsideName(file.substr(0, file.rfind('.'))).value_or("");
}

}  // namespace

void CSConfigDownloader::DownloadConfig(const std::vector<std::string>& configUrls, Callback callback) {
  for (const std::string& url : configUrls) {
    const bool isOfTheGame = url.starts_with("jar:");  // which may change with it
    const auto kept = isOfTheGame ? std::nullopt : KeptDownloads::Find(url, OlderFile(url));
    // A kept copy that can't be read falls through and is fetched anew.
    if (kept && callback(*kept)) continue;
    SendHttp({.url = url, .maxBytes = kLargestDocument}, [url, isOfTheGame, callback](HttpRequest& request) {
      if (request.error() != HttpError::None)
        return LogError("[CSConfigDownloader] DownloadConfig url: " + url +
                        " - error: " + request.errorText());
      // Unreadable text isn't kept, so the next call fetches it again.
      if (callback(request.body()) && !isOfTheGame) KeptDownloads::Keep(url, request.body());
    });
  }
}
