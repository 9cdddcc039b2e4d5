#pragma once

#include "catalogue/assets/bundles/published_bundle.h"
#include "catalogue/assets/r2_routines.h"

// An opened bundle. Its assets are resources whose paths begin with `folder`.
class AssetBundle : public Asset {
 public:
  std::string folder;

  static AssetBundle& Make(std::string_view name, std::string_view folder);
};

// One bundle on its way from the player's folder, else from the web. Who has it open has it for the run.
class R2_AssetBundle : public R2_Routines::R2_Loader<Ref<AssetBundle>, R2_AssetBundle> {
 public:
  using Mode = BundleMode;
  static Mode mode();
  static void SetMode(Mode mode);

  // `needed`: the bundles in which its files look for what they name. `silence`: seconds after which nobody
  // waits for a server that says nothing; 0: it isn't asked.
  R2_AssetBundle(const ListedBundle& listed, const std::vector<ListedBundle>& needed,
                 const std::string& basePath, float silence);
  const std::string bundleName, bundleURL, bundleCacheFileName;
  float progress = 0;

  static std::string GetBundleURL(std::string_view basePath, std::string_view name, std::string_view suffix);
  // Files of the player's folder that can be fetched again: archives by their hash, still masked.
  static std::string GetBundleCachePath(std::string_view hash);
  static const char* GetCacheExtension(Mode mode);
  static bool HasCache(std::string_view hash);
  // Where the files of an opened bundle are.
  static std::string OpenFolder(std::string_view hash);

 private:
  struct Sight {
    std::string name, folder;
  };
  static std::string Find(const std::vector<Sight>& bundles, std::string_view path,
                          std::span<const std::string_view> extensions);
  bool canStartRoutine() const override { return true; }
  void Start() override;
  Routine Load(std::shared_ptr<R2_AssetBundle> self);
  void Open();
  void GiveUp(std::string reason);  // unless it is done

  std::string basePath_;
  std::vector<Sight> sees_;  // itself first
  float silence_;
};
