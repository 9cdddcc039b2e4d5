/*
 * Loads assets by key or label and reports through a handle, through callbacks, or both. The
 * public loads all go through Load, which makes sure that the index is being read, starts the
 * routine LoadAll and returns the handle at once. LoadAll waits for the index, turns the word into
 * paths, loads them side by side and fills the handle when the last has answered. Callbacks for
 * one asset are wrapped by First, so that there is one path for single assets and sets.
 */
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/bus/singletons.h"
#include "engine/files/resources.h"

// The values are indexes into the names in WordOf, so the order must be the same there.
enum class AddressablesLabel : int32_t { Default, Avatars, ThemeIcons, CountryFlags, DiscoveryGenreBanners };

// Assets on their way by a key, or all under a label. They stay until the handle is released.
struct AddressablesHandle {
  std::string debugName;
  // True after a failure too; the error tells the two apart.
  bool isDone = false;
  std::string error;  // empty after success
  // Filled in one go at the end of the load, in the order in which the assets arrived, which
  // needn't be that of the folder.
  std::vector<Ref<Asset>> assets;

  bool IsDone() const { return isDone; }  // for Until
};

// The game's assets by names that its index gives them: a key stands for one, a label for all in a folder.
class AddressablesLoader : public MonoSingleton<AddressablesLoader> {
 public:
  using Handle = std::shared_ptr<AddressablesHandle>;
  using Failure = std::function<void(const Handle&)>;

  // Reads the index, once: with the start, so that nobody waits for it. Without one every load fails.
  void Initialize();
  // False while the index is being read, and also after that failed.
  bool IsInitialized() const {
    return initialization_ && initialization_->isDone && initialization_->error.empty();
  }
  // Null until Initialize or the first load was called.
  const Handle& InitializationHandle() const { return initialization_; }

  template <class T>
  Handle LoadAssetAsync(const std::string& key, std::function<void(Ref<T>)> completed = {},
                        Failure failed = {}) {
    return Load<T>({key, false}, {}, First<T>(std::move(completed)), std::move(failed));
  }
  // Loads everything under the label, though the callback gets only the asset that arrived first.
  template <class T>
  Handle LoadAssetAsync(AddressablesLabel label, std::function<void(Ref<T>)> completed = {},
                        Failure failed = {}) {
    return Load<T>(WordOf(label), {}, First<T>(std::move(completed)), std::move(failed));
  }
  template <class T>
  Handle LoadAssetsAsync(AddressablesLabel label, std::function<void(Ref<T>)> each = {},
                         std::function<void(std::vector<Ref<T>>)> completed = {}, Failure failed = {}) {
    return Load<T>(WordOf(label), std::move(each), std::move(completed), std::move(failed));
  }
  template <class T>
  Handle LoadAssetsAsync(const std::string& key, std::function<void(Ref<T>)> each = {},
                         std::function<void(std::vector<Ref<T>>)> completed = {}, Failure failed = {}) {
    return Load<T>({key, false}, std::move(each), std::move(completed), std::move(failed));
  }

  void ReleaseAllHandles();
  void OnDestroyed() override { ReleaseAllHandles(); }

 private:
  struct Word {
    std::string text;
    // Chooses the map that PathOf searches, so a key and a label may have the same text.
    bool isLabel;
  };
  static Word WordOf(AddressablesLabel label);
  std::string PathOf(const Word& word) const;  // of the asset or the folder; "" for one without
  void End(const Handle& handle, const Failure& failed);

  template <class T>
  static std::function<void(std::vector<Ref<T>>)> First(std::function<void(Ref<T>)> completed) {
    return [completed = std::move(completed)](const std::vector<Ref<T>>& all) {
      // There is a first one, because LoadAll calls this only when End set no error, and that
      // takes at least one asset.
      if (completed) completed(all.front());
    };
  }

  template <class T>
  Handle Load(Word word, std::function<void(Ref<T>)> each, std::function<void(std::vector<Ref<T>>)> completed,
              Failure failed) {
    // LoadAll waits on initialization_, which is null before this call.
    Initialize();
    const auto handle = std::make_shared<AddressablesHandle>();
    handle->debugName = word.text;
    StartRoutine(
        LoadAll<T>(handle, std::move(word), std::move(each), std::move(completed), std::move(failed)));
    return handle;
  }
  template <class T>
  Routine LoadAll(Handle handle, Word word, std::function<void(Ref<T>)> each,
                  std::function<void(std::vector<Ref<T>>)> completed, Failure failed) {
    co_await Until(initialization_);
    const std::string path = PathOf(word);
    // A label's path is a folder, whose files are listed; a key's path is the asset itself.
    const std::vector<std::string> paths = word.isLabel ? ListResources<T>(path) : std::vector{path};
    const auto loaded = std::make_shared<std::vector<Ref<T>>>();
    // Counts the answers still to come. It is shared with the callbacks, which outlive this step.
    // Without a path it starts at 0, so nothing is requested and the load ends as a failure.
    const auto missing = std::make_shared<size_t>(path.empty() ? 0 : paths.size());
    for (size_t i = 0; i < *missing; ++i) {
      LoadResourceLater<T>(paths[i], [=](Ref<T> asset) {
        // Counted down for a missing asset as well, or one bad file would leave the load waiting
        // for ever.
        --*missing;
        if (!asset) return;
        loaded->push_back(asset);
        if (each) each(asset);
      });
    }
    const auto isLoaded = [missing] { return *missing == 0; };
    // Even a load with nothing to wait for ends a frame later, so the caller has its handle before
    // the callbacks for success or failure run.
    co_await NextFrame();
    co_await Until(isLoaded);
    for (const Ref<T>& asset : *loaded) handle->assets.push_back(asset);
    End(handle, failed);
    if (handle->error.empty() && completed) completed(*loaded);
  }

  Handle initialization_;
  std::map<std::string, std::string> keys_, labels_;  // to paths
  // Handles that got something. They hold their assets until ReleaseAllHandles, even when the
  // caller has dropped its own.
  std::vector<Handle> inUsedHandles_;
};
