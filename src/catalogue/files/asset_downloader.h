#pragma once

#include <functional>
#include <map>
#include <string>

#include "base/bus/singletons.h"
#include "base/net/www.h"

// Downloads that stop when they stand still for so many seconds. A cached one is kept on the device with the
// version that was asked for, and comes from there the next time.
class AssetDownloader : public MonoSingleton<AssetDownloader> {
 public:
  using WWW = quillet::WebRequest::WWW;
  using Progress = std::function<void(float)>;
  using Fail = std::function<void(const std::string& error)>;
  using Finished = std::function<void(WWW)>;

  struct DownloadedAssetItem {
    std::string url, localPath;
    int version = 0;
    std::string dateCreated;
  };
  struct DownloadedAssetDatabase {
    std::map<std::string, DownloadedAssetItem> assets;
  };

  // Each callback may be none. Nothing is kept where nobody asks for the result.
  void DownloadAndCacheAsset(const std::string& url, int version, Progress progress, Fail fail,
                             Finished finished, float timeout);
  // T as the result's kind: a text, a Texture, an AudioClip.
  template <class T>
  void DownloadAsset(const std::string& url, Progress progress, Fail fail, Finished finished, float timeout) {
    Begin(url, WWW::GetRequestType(typeid(T)), progress, fail, finished, timeout);
  }
  void DownloadAssetWebRequest(const std::string& url, Progress progress, Fail fail,
                               std::function<void(engine::HttpRequest&)> finished, float timeout);
  void RemoveAsset(const std::string& url);

  static std::string ExtractFileNameFromURL(std::string_view url) {
    return std::string(url.substr(std::min(url.rfind('/'), url.size())));  // with the slash
  }

 private:
  void Begin(const std::string& url, quillet::WebRequest::WWWType type, Progress progress, Fail fail,
             Finished finished, float timeout);
  Routine Download(WWW www, Progress progress, Fail fail, Finished finished, float timeout);
  DownloadedAssetDatabase& Database();

  std::unique_ptr<DownloadedAssetDatabase> db_;
};
