#include "liveops/cards/cs_config_downloader.h"

#include "base/files/file_utilities.h"
#include "engine/net/http.h"

namespace {

constexpr int64_t kLargestDocument = 256 << 10;

// "" for one that isn't kept: a file of the game, which may change with it, or a name that isn't for others.
std::string NameOfDocument(const std::string& url) {
  if (url.starts_with("jar:")) return "";
  const std::string file = url.substr(url.find_last_of('/') + 1);
  return FileUtilities::OutsideName(file.substr(0, file.rfind('.'))).value_or("");
}

}  // namespace

void CSConfigDownloader::DownloadConfig(const std::vector<std::string>& configUrls, Callback callback) {
  for (const std::string& url : configUrls) {
    const std::string name = NameOfDocument(url);
    if (IsCached(name)) {
      callback(LoadFileFromCache(name));
      continue;
    }
    SendHttp({.url = url, .maxBytes = kLargestDocument}, [url, name, callback](HttpRequest& request) {
      if (request.error() != HttpError::None)
        return LogError("[CSConfigDownloader] DownloadConfig url: " + url + " - error: " + request.errorText());
      SaveFileToCache(name, request.body());
      callback(request.body());
    });
  }
}

bool CSConfigDownloader::IsCached(const std::string& fileName) {
  return !fileName.empty() && FileUtilities::IsFileExist(fileName);
}
std::string CSConfigDownloader::LoadFileFromCache(const std::string& fileName) {
  return FileUtilities::LoadFile(fileName).value_or("");
}
void CSConfigDownloader::SaveFileToCache(const std::string& fileName, const std::string& data) {
  if (!fileName.empty()) FileUtilities::SaveFile(data, fileName);
}
