#pragma once

#include <functional>
#include <string>
#include <unordered_map>

#include "game.h"

namespace engine {
class HttpRequest;
}

namespace Orvane {

// Files that are fetched once and kept in the player's folder under a given name.
class Downloader : public Component {
 public:
  using Bytes = std::function<void(const std::string&)>;
  using Error = std::function<void(const std::string&)>;

  // A second download of one address waits for the first.
  void DownloadFile(const std::string& url, const std::string& fileName, Bytes onComplete, Error onError = {},
                    std::function<void(float)> onProgress = {});
  bool IsDownloading(const std::string& url) const { return requests_.contains(url); }
  void CancelDownload(const std::string& url);  // it ends with an error

 private:
  Routine Download(std::string url, std::string fileName, Bytes onComplete, Error onError,
                   std::function<void(float)> onProgress);
  std::unordered_map<std::string, std::shared_ptr<engine::HttpRequest>> requests_;
};

}  // namespace Orvane
