#pragma once

#include <map>
#include <optional>

#include "catalogue/assets/r2_config.h"
#include "catalogue/assets/r2_log.h"
#include "engine/files/resources.h"

// Where an asset may come from.
enum class R2_AssetLocation : int32_t {
  Unknown = 0,
  Resources = 1,        // the game's own, by name without extension
  StreamingAssets = 2,  // the game's own files
  Web = 4,
  AssetBundle = 8,
  Local = 32,                // the player's folder
  WebCache = 36,             // Local, else Web, which leaves a local copy
  Updatable_Resources = 37,  // Local, else Resources while a newer one is fetched for the next time
  Updatable_StreamingAsset = 38,
};
constexpr bool Has(R2_AssetLocation location, R2_AssetLocation part) {
  return int(location) & int(part);
}

enum class R2_ProcessStatus : int32_t {
  Idle,
  Validate,
  Start,
  Download,
  Dependency,
  Wait4Retry,
  Error,
  Cancel,
  Complete
};

// What was loaded: a text (or any bytes), or something of the engine's.
struct R2_Data {
  const std::type_info* type;  // as it was asked for
  std::shared_ptr<const std::string> text;
  Ref<Asset> asset;

  bool IsThere() const { return *type == typeid(std::string) || asset; }
};

// One request. Its settings stand once it has begun to load; a later change says so in the log.
class R2_Asset {
 public:
  R2_Asset(std::string id, R2_AssetLocation location, const std::type_info& type);
  virtual ~R2_Asset() = default;

  const std::string assetId;
  const R2_AssetLocation location;
  const std::type_info& typeT;
  // Requests with one key are one load. What it brought is kept under the key.
  std::string globalId;

  R2_ProcessStatus status() const { return status_; }
  bool IsDone() const { return status_ == R2_ProcessStatus::Complete || status_ == R2_ProcessStatus::Error; }
  bool isComplete() const { return status_ == R2_ProcessStatus::Complete; }
  float progress() const { return total_ ? float(double(loaded_) / double(total_)) : 0; }
  const std::string& error() const { return error_; }
  const std::shared_ptr<const R2_Data>& loadedData() const { return loadedData_; }
  std::string ToString() const;

  // ---- For who serves it

  // Whether settings may still change; else it is logged.
  bool IsOpen() const;
  void TriggerOnStart();
  void TriggerProgress(uint64_t loaded, uint64_t total);
  void TriggerOnComplete(std::shared_ptr<const R2_Data> data);
  void TriggerOnError(const std::string& message);
  // `done` gets the asset of this kind among the game's own, or none.
  virtual void LoadFromGame(std::string_view path, std::function<void(Ref<Asset>)> done) const = 0;
  // The paths of all of this kind in a folder.
  virtual std::vector<std::string> ListOfGame(std::string_view folder) const = 0;

  bool validated = false;  // it has begun
  bool needsWeb = false;   // for what its caller waits for
  bool preferLocalContent = true;
  int priority = 0;
  std::function<bool()> canStart;  // it waits until this holds
  std::optional<R2_CustomURL> customURL;
  std::string url;      // that was asked last
  std::string localId;  // under which its result stands among others
  std::shared_ptr<R2_Log> log;
  Event<float> _onProgress;
  Event<std::string> _onError;

 private:
  virtual void Deliver(const R2_Data& data) = 0;

  R2_ProcessStatus status_ = R2_ProcessStatus::Idle;
  uint64_t loaded_ = 0, total_ = 0;  // bytes
  std::optional<double> lastProgress_;
  std::string error_;
  std::shared_ptr<const R2_Data> loadedData_;
};

// What callbacks get for a T: a text as it is, all else as a Ref.
template <class T>
struct R2_Result {
  using Type = Ref<T>;
  using Told = Type;
  static Type Of(const R2_Data& data) { return static_cast<T*>(data.asset.Get()); }
};
template <>
struct R2_Result<std::string> {
  using Type = std::string;
  using Told = const std::string&;  // it may have many megabytes
  static Told Of(const R2_Data& data) { return *data.text; }
};

template <class T>
class R2_TypedAsset : public R2_Asset {
 public:
  using Type = typename R2_Result<T>::Type;
  using Cache = std::shared_ptr<std::map<std::string, Type>>;
  using File = std::conditional_t<std::is_same_v<T, std::string>, TextAsset, T>;

  R2_TypedAsset(std::string id, R2_AssetLocation location) : R2_Asset(std::move(id), location, typeid(T)) {}

  void LoadFromGame(std::string_view path, std::function<void(Ref<Asset>)> done) const override {
    LoadResourceLater<File>(path, [done = std::move(done)](Ref<File> asset) { done(asset); });
  }
  std::vector<std::string> ListOfGame(std::string_view folder) const override {
    return ListResources<File>(folder);
  }

  Event<typename R2_Result<T>::Told> _onCompleteT;
  Cache cacheT;

 private:
  void Deliver(const R2_Data& data) override {
    typename R2_Result<T>::Told result = R2_Result<T>::Of(data);
    if (cacheT) cacheT->try_emplace(localId, result);
    _onCompleteT(result);
  }
};

// The request as its caller has it: Resources2 gives it, and loads nothing before the next frame. Callbacks
// are called on the main thread; one with an owner goes with it, and a method is held once.
//
//   Resources2::Load_WebCache<Texture>(link).Set_OnComplete(this, &Banner::Show).Set_GlobalId(link);
template <class T>
class R2_AssetT {
 public:
  using Asset = R2_TypedAsset<T>;
  explicit R2_AssetT(std::shared_ptr<Asset> asset) : asset_(std::move(asset)) {}

  template <class... What>
  R2_AssetT Set_OnComplete(What... what) const {
    return AddOnce(asset_->_onCompleteT, std::move(what)...);
  }
  template <class... What>
  R2_AssetT Set_OnError(What... what) const {
    return AddOnce(asset_->_onError, std::move(what)...);
  }
  template <class... What>
  R2_AssetT Set_OnProgress(What... what) const {
    return AddOnce(asset_->_onProgress, std::move(what)...);
  }
  R2_AssetT Set_GlobalId(std::string key) const {
    return Set([&] { asset_->globalId = std::move(key); });
  }
  R2_AssetT Set_Priority(int priority) const {
    return Set([&] { asset_->priority = priority; });
  }
  R2_AssetT Set_CustomURL(R2_CustomURL urls) const {
    return SetNew(asset_->customURL, std::move(urls), "customURL already set!");
  }
  // The result is put there too, unless something stands under that id.
  R2_AssetT Set_Cache(typename Asset::Cache cache, std::string localId) const {
    if (asset_->cacheT) return SetNew(asset_->cacheT, std::move(cache), "CacheT already set!");
    return Set([&] {
      asset_->cacheT = std::move(cache);
      asset_->localId = std::move(localId);
    });
  }
  // The web before a local copy. Counts until the first source is asked.
  R2_AssetT PreferWebContent() const {
    asset_->preferLocalContent = false;
    return *this;
  }

  Asset* operator->() const { return asset_.get(); }
  const std::shared_ptr<Asset>& asset() const { return asset_; }  // for Until

 private:
  template <class Change>
  R2_AssetT Set(Change change) const {
    if (asset_->IsOpen()) change();
    return *this;
  }
  template <class Member, class Value>
  R2_AssetT SetNew(Member& member, Value value, const char* refusal) const {
    return Set([&] {
      if (member) return LogWarning(refusal);
      member = std::move(value);
    });
  }
  template <class Callbacks, class... What>
  R2_AssetT AddOnce(Callbacks& callbacks, What... what) const {
    return Set([&] {
      if constexpr (sizeof...(What) == 2) {
        if constexpr (std::is_member_function_pointer_v<std::tuple_element_t<1, std::tuple<What...>>>)
          callbacks.Remove(what...);
      }
      callbacks.Add(std::move(what)...);
    });
  }

  std::shared_ptr<Asset> asset_;
};
