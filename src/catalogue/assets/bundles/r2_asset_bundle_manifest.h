#pragma once

#include "catalogue/assets/bundles/r2_asset_bundle.h"

// The list of all bundles of a group, loaded once in a run: that of the web, else the last one that came,
// else the game's own. Only one from the web lets go of what it no longer lists.
class R2_AssetBundleManifest
    : public R2_Routines::R2_Loader<std::shared_ptr<const BundleList>, R2_AssetBundleManifest> {
 public:
  // None where it isn't to be made and nobody has asked for it yet.
  static std::shared_ptr<R2_AssetBundleManifest> Get(const std::string& basePath,
                                                     const std::string& bundleGroup, bool create = true);

  R2_AssetBundleManifest(std::string basePath, std::string bundleGroup)
      : basePath(std::move(basePath)), bundleGroup(std::move(bundleGroup)) {}
  const std::string basePath, bundleGroup;
  std::string manifestName() const { return bundleGroup.empty() ? R2_Unity::PlatformName : bundleGroup; }

  // Whether the web has that bundle, as far as it is known by now.
  static bool IsKnown(std::string_view name);

  // None that isn't listed.
  const ListedBundle* Find(std::string_view name) const;
  // That bundle and those that it needs, each loaded once. One that failed is loaded anew the next time.
  std::shared_ptr<R2_AssetBundle> LoadBundle(const ListedBundle& listed);
  std::vector<std::shared_ptr<R2_AssetBundle>> LoadDependencies(const ListedBundle& listed);

  // Deletes archives of the player's folder that this list doesn't have, and what was unpacked of them. From
  // any thread.
  static void CleanOldCacheFiles(const BundleList& list, std::string_view manifestName, BundleMode mode);

 private:
  struct Opened;
  static Opened OpenNewest(std::string_view manifestName, std::string came, BundleMode mode, bool isOnWeb);
  bool canStartRoutine() const override { return true; }
  void Start() override;
  Routine Load(std::shared_ptr<R2_AssetBundleManifest> self);
  std::vector<ListedBundle> DependenciesOf(const ListedBundle& listed) const;

  std::unordered_map<std::string, std::shared_ptr<R2_AssetBundle>> bundleDict_;  // by name
  double askAgain_ = 0;  // real time: until then the server is left alone, which said nothing
};
