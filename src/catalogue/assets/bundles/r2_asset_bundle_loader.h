#pragma once

#include "catalogue/assets/bundles/r2_asset_bundle_manifest.h"

// Finds what a request for an asset of a bundle means: "[group:]bundle[|asset[|sub-asset]]". Whatever the web
// has, the game's own bundle of that name is the last resort.
class R2_AssetBundleLoader {
 public:
  explicit R2_AssetBundleLoader(std::shared_ptr<R2_Asset> asset);
  std::string bundleGroup, bundleName, assetName, subAssetName;

  Routine Load(std::shared_ptr<R2_AssetBundleLoader> self);
  // Then either of these: why there is none, or the asset's path.
  std::string error, path;
  Ref<AssetBundle> bundle;           // none for one of the game's
  std::string MissingAsset() const;  // why, when nothing could be loaded from that path

  // While the list of bundles is on its way a request waits outside, and takes no other's place.
  static bool CanStart(const std::shared_ptr<R2_Asset>& asset);
  // Whether the archive it needs lies in the player's folder.
  static bool IsCached(const std::shared_ptr<R2_Asset>& asset);
  // That, or the game has the bundle itself.
  static bool IsOnDevice(const std::shared_ptr<R2_Asset>& asset);

 private:
  std::shared_ptr<R2_AssetBundleManifest> Manifest(bool create = true) const;
  Routine LoadFromWeb(std::shared_ptr<R2_AssetBundleManifest> manifest, const ListedBundle* listed);
  void Choose();
  bool IsOfGame() const;

  const std::shared_ptr<R2_Asset> asset_;
  const std::string basePath_;
};
