#pragma once

#include <deque>
#include <list>
#include <unordered_map>

#include "catalogue/assets/r2_asset.h"

namespace engine {
class HttpRequest;
}

class R2_AssetUpdater;

// Through which screens ask for pictures, sounds, texts and templates. An asset is named by a path or an
// address; a few are loaded at once, the others wait by their priority. Failures come as texts, nothing is
// tried twice.
class Resources2 : public Component {
 public:
  // None while the app isn't playing.
  static Ref<Resources2> Api();
  void SetConfig(const R2_Config& config, bool applyUrls);
  const R2_Config& config() const { return config_; }

  template <class T>
  static R2_AssetT<T> Load(std::string id, R2_AssetLocation location) {
    std::replace(id.begin(), id.end(), '\\', '/');
    const auto asset = std::make_shared<R2_TypedAsset<T>>(std::move(id), location);
    Ask(asset);
    return R2_AssetT<T>(asset);
  }
  template <class T>
  static R2_AssetT<T> Load_Resources(std::string id) {
    return Load<T>(std::move(id), R2_AssetLocation::Resources);
  }
  template <class T>
  static R2_AssetT<T> Load_StreamingAssets(std::string id) {
    return Load<T>(std::move(id), R2_AssetLocation::StreamingAssets);
  }
  template <class T>
  static R2_AssetT<T> Load_Web(std::string id) {
    return Load<T>(std::move(id), R2_AssetLocation::Web);
  }
  template <class T>
  static R2_AssetT<T> Load_AssetBundle(std::string id) {
    return Load<T>(std::move(id), R2_AssetLocation::AssetBundle);
  }
  template <class T>
  static R2_AssetT<T> Load_Local(std::string id) {
    return Load<T>(std::move(id), R2_AssetLocation::Local);
  }
  template <class T>
  static R2_AssetT<T> Load_WebCache(std::string id) {
    return Load<T>(std::move(id), R2_AssetLocation::WebCache);
  }
  template <class T>
  static R2_AssetT<T> Load_UpdatableResources(std::string id) {
    return Load<T>(std::move(id), R2_AssetLocation::Updatable_Resources);
  }
  template <class T>
  static R2_AssetT<T> Load_UpdatableStreamingAssets(std::string id) {
    return Load<T>(std::move(id), R2_AssetLocation::Updatable_StreamingAsset);
  }

  static bool IsAbsoluteURL(std::string_view text);

  // For bundles: hides what a file is, or shows it again. Its first bytes change by those of the key.
  static void Crypt(std::string& bytes, std::string_view key);
  static std::string Compress(std::string_view bytes);
  static std::optional<std::string> DeCompress(std::string bytes);  // none for damaged bytes
  // One download is unpacked a frame, on another thread: true for the first who asks.
  static bool TakesUnpackingTurn();

  // What a finished request brought under its key, or none.
  std::shared_ptr<R2_Asset> GetAsset(const std::string& globalId) const;
  template <class T>
  typename R2_Result<T>::Type GetLoadedData(const std::string& globalId) const {
    const std::shared_ptr<R2_Asset> asset = GetAsset(globalId);
    return asset && asset->typeT == typeid(T) ? R2_Result<T>::Of(*asset->loadedData())
                                              : typename R2_Result<T>::Type();
  }
  // Forgets all keys. What is under way still comes.
  void ClearGlobalList();
  void Forget(const std::string& globalId) { finished_.erase(globalId); }

  // The newest 200.
  const std::deque<std::shared_ptr<R2_Log>>& logs() const { return logs_; }

  void OnCreated() override;
  void OnFrame() override;

  // For loads of one address at the same time: they share the download.
  std::unordered_map<std::string, std::weak_ptr<engine::HttpRequest>> downloads;

 private:
  enum class R2_GlobalId { None, NotFound, Invalid, Valid };
  static void Ask(std::shared_ptr<R2_Asset> asset);
  R2_GlobalId ValidateGlobalId(const R2_Asset& asset) const;
  static void BridgeLoad(R2_Asset& copy, const R2_Asset& source);
  void CheckQueue();
  void CheckLoadingList();

  R2_Config config_;
  bool canDecompress_ = true;
  std::vector<std::shared_ptr<R2_Asset>> pending_;  // not looked at yet, or not allowed to start
  std::vector<std::shared_ptr<R2_Asset>> queue_;    // the next one first
  std::list<std::shared_ptr<R2_AssetUpdater>> loading_;
  std::unordered_map<std::string, std::shared_ptr<R2_Asset>> finished_;  // by key
  // Who asked for a key that loads already. Shared with its load: it answers them even if the key is
  // forgotten.
  using Waiting = std::shared_ptr<std::vector<std::shared_ptr<R2_Asset>>>;
  std::unordered_map<std::string, Waiting> loadingGlobalIds_;
  std::unordered_map<const R2_Asset*, Waiting> waiting_;  // by the request that loads
  std::deque<std::shared_ptr<R2_Log>> logs_;
};
