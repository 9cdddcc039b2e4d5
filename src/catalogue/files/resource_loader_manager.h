#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/bus/singletons.h"
#include "base/net/www.h"
#include "engine/draw/sprite.h"

// Downloaded pictures and files by their address, kept until somebody frees them. Pictures may be kept on
// disk too.
class ResourceLoaderManager : public Cantrel::Singleton<ResourceLoaderManager> {
 public:
  using WWW = quillet::WebRequest::WWW;
  using SpriteCallback = std::function<void(Ref<Sprite>)>;
  using TextureCallback = std::function<void(Ref<Texture>)>;

  // The middle square of a picture, or all of it; none when it can't be had. One download answers all who
  // ask.
  void DownloadSprite(const std::string& url, SpriteCallback callback, bool keepSize = false);
  // The whole picture. Nobody is called when it can't be had.
  void DownloadSpriteDefault(std::string url, SpriteCallback callback, bool cacheLocal);
  // `error` is called only with `needRetry`, after so many more rounds.
  void DownLoadTexture(const std::string& url, TextureCallback callback, std::function<void()> error = {},
                       bool needRetry = false, int maxRetry = 0, float wait = 0);

  // Finished downloads without an error.
  std::optional<WWW> GetWWW(const std::string& url) const;
  void AddWWW(const std::string& url, const WWW& www);
  void ClearWWW(const std::string& url) { loaders_.erase(url); }
  const std::unordered_map<std::string, WWW>& GetLoader() const { return loaders_; }

  void FreeAudioAndAssetBundle();
  void DisposeWWW(const std::string& url, WWW www);
  void FreeMemory();
  void RemoveTexture(const std::string& url);

 private:
  std::unordered_map<std::string, WWW> loaders_;
  std::unordered_map<std::string, Ref<Texture>> textures_;
  std::unordered_map<std::string, Ref<Sprite>> sprites_;
  std::unordered_map<std::string, std::vector<SpriteCallback>> waiting_;
};
