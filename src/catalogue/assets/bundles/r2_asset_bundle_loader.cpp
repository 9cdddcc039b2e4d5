/*
 * Turns the id of a request into a path inside an opened bundle or among the game's own resources.
 * Load waits for the list of the group, has LoadFromWeb fetch a listed bundle that the game
 * doesn't have in the same state, falls back to the game's own where it can, and leaves the path
 * to Choose. The steps report failure through `error`, and a set `bundle` tells the later ones
 * that the web has delivered.
 */
#include "catalogue/assets/bundles/r2_asset_bundle_loader.h"

#include "catalogue/assets/resources2.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/object/type_name.h"

namespace {

constexpr uint64_t kAssumedSize = 102400;  // bytes, half of them the bundle's, half of those that it needs
constexpr double kBundleWeight = 0.5;

std::string BundlesAddress(const R2_Asset& asset) {
  std::string address = asset.customURL ? asset.customURL->assetBundlePath : "";
  return address.empty() ? Resources2::Api()->config().urlConfig.assetBundlePath : address;
}

std::string LastPart(const std::string& path) {
  return path.substr(path.rfind('/') + 1);
}

}  // namespace

R2_AssetBundleLoader::R2_AssetBundleLoader(std::shared_ptr<R2_Asset> asset)
    : asset_(std::move(asset)), basePath_(BundlesAddress(*asset_)) {
  // "ev:themes/a|icon|face" gives the group "ev", the bundle "themes/a", the asset "icon" and the
  // sub-asset "face". The first colon ends the group, and a sub-asset counts only beside an asset.
  std::string id = asset_->assetId;
  if (const size_t colon = id.find(':'); colon != id.npos) {
    bundleGroup = Trim(id.substr(0, colon));
    id.erase(0, colon + 1);
  }
  const std::vector<std::string> parts = Split(id, '|');
  if (!parts.empty()) bundleName = parts[0];
  if (parts.size() > 1) assetName = parts[1];
  if (parts.size() > 2 && !assetName.empty()) subAssetName = parts[2];
}

// Without an address there are only the game's own bundles, and no list is needed to find them.
std::shared_ptr<R2_AssetBundleManifest> R2_AssetBundleLoader::Manifest(bool create) const {
  if (basePath_.empty() && bundleGroup.empty()) return nullptr;
  // The group becomes part of a file name and of an address, so one that isn't fit for a file name
  // gets no list.
  if (!bundleGroup.empty() && !IsSafeFileName(bundleGroup)) return nullptr;
  return R2_AssetBundleManifest::Get(basePath_, bundleGroup, create);
}

bool R2_AssetBundleLoader::CanStart(const std::shared_ptr<R2_Asset>& asset) {
  // This also begins to load the list if nobody has yet, so the wait can end. Where there is no
  // list to wait for, the answer is yes.
  const auto manifest = R2_AssetBundleLoader(asset).Manifest();
  return !manifest || manifest->IsDone();
}

bool R2_AssetBundleLoader::IsCached(const std::shared_ptr<R2_Asset>& asset) {
  const R2_AssetBundleLoader loader(asset);
  // Asking mustn't begin the download of a list.
  const auto manifest = loader.Manifest(false);
  const ListedBundle* const listed = manifest ? manifest->Find(loader.bundleName) : nullptr;
  return listed && R2_AssetBundle::HasCache(listed->hash);
}

bool R2_AssetBundleLoader::IsOnDevice(const std::shared_ptr<R2_Asset>& asset) {
  const R2_AssetBundleLoader loader(asset);
  const auto manifest = loader.Manifest(false);
  const ListedBundle* const listed = manifest ? manifest->Find(loader.bundleName) : nullptr;
  // A bundle that isn't listed counts as on the device, also while the list isn't there yet.
  return !listed || listed->isOwn || R2_AssetBundle::HasCache(listed->hash);
}

Routine R2_AssetBundleLoader::Load(std::shared_ptr<R2_AssetBundleLoader> /*self*/) {
  if (bundleName.empty() || (!bundleGroup.empty() && !IsSafeFileName(bundleGroup))) {
    error = "Invalid AssetBundle id, should in format [group:]bundleName[|subAssetName] <" + asset_->assetId +
            ">";
    co_return;
  }
  // A bundle of a group is taken for the game's own only if the list says so.
  bool mayBeOwn = bundleGroup.empty();
  const std::shared_ptr<R2_AssetBundleManifest> manifest = Manifest();
  if (manifest) {
    co_await Until(manifest);
    if (manifest->isError()) error = "Load Manifest error <" + manifest->error + ">\n" + asset_->ToString();
    const ListedBundle* const listed = manifest->Find(bundleName);
    if (listed && !listed->isOwn) co_await LoadFromWeb(manifest, listed);
    mayBeOwn |= listed && listed->isOwn;
  }
  if (!bundle) {
    // A sprite of an atlas has no file: whether it is there shows when it is loaded.
    const bool mayBeInAtlas = error.empty() && !assetName.empty();
    // After an error the game must really have the bundle if it is to stand in. Without an error
    // an asset's name is enough: "ui|star" passes even if the game has nothing called "ui".
    if (!mayBeOwn || !(mayBeInAtlas || IsOfGame())) {
      if (error.empty()) error = "Bundle does not exist: " + asset_->assetId;
      co_return;
    }
    if (!error.empty()) LogWarning("The game's own " + bundleName + " stands in: " + error);
    error.clear();
  }
  if (asset_->typeT != typeid(AssetBundle)) Choose();
}

Routine R2_AssetBundleLoader::LoadFromWeb(std::shared_ptr<R2_AssetBundleManifest> manifest,
                                          const ListedBundle* listed) {
  // The bundle and those it needs are all begun before the first wait, so they can load side by
  // side.
  const std::shared_ptr<R2_AssetBundle> own = manifest->LoadBundle(*listed);
  const std::vector<std::shared_ptr<R2_AssetBundle>> needed = manifest->LoadDependencies(*listed);
  asset_->url = own->bundleURL;
  const auto tell = [&](double share) {
    asset_->TriggerProgress(uint64_t(share * double(kAssumedSize)), kAssumedSize);
  };
  while (!own->IsDone()) {
    tell(own->progress * kBundleWeight);
    co_await NextFrame();
  }
  if (own->isError()) {
    error = "Load Bundle error <" + own->error + ">\n" + asset_->ToString();
    co_return;
  }
  for (size_t i = 0; i < needed.size(); ++i) {
    // The second of four (i = 1) gives 0.5 + 0.5 * 1 / 4 = 0.625, told as 64000 of 102400. If none
    // is needed the loop doesn't run, so nothing is divided by zero.
    tell(kBundleWeight + (1 - kBundleWeight) * double(i) / double(needed.size()));
    co_await Until(needed[i]);
    if (!needed[i]->isError()) continue;
    error = needed[i]->error;
    co_return;
  }
  // Set last: if a needed bundle fails, `bundle` stays empty and Load can turn to the game's own.
  bundle = own->dataT;
}

void R2_AssetBundleLoader::Choose() {
  const std::string folder = bundle ? bundle->folder : bundleName;
  if (assetName.empty() && !bundle && HasResource(bundleName)) {
    path = bundleName;
  } else if (!assetName.empty() && subAssetName.empty()) {
    path = folder + "/" + assetName;
  } else {
    const std::vector<std::string> paths = asset_->ListOfGame(folder);
    const auto isMeant = [&](const std::string& each) {
      const std::string name = ToLower(LastPart(each));
      // Without an asset's name, the file is meant whose name ends the bundle's: "themes/default"
      // takes "default". Otherwise the sub-asset's name decides, whatever its case, and
      // `assetName` plays no part.
      return assetName.empty() ? ToLower(bundleName).ends_with(name) : name == ToLower(subAssetName);
    };
    const auto found = std::ranges::find_if(paths, isMeant);
    if (found != paths.end()) {
      path = *found;
    } else if (assetName.empty() && paths.size() == 1) {
      path = paths[0];
    } else if (assetName.empty()) {
      error = "Error loading assetBundle " + asset_->assetId + " : .mainAsset is null and there are " +
              std::to_string(paths.size()) + " assets found with type " + TypeName(asset_->typeT) +
              ", not sure which one is the correct one !";
    } else {
      error = MissingAsset();
    }
  }
}

bool R2_AssetBundleLoader::IsOfGame() const {
  return HasResource(bundleName) || !asset_->ListOfGame(bundleName).empty();
}

std::string R2_AssetBundleLoader::MissingAsset() const {
  // Asked again here because Load lets a request with an asset's name pass without this check.
  if (!bundle && !IsOfGame()) return "Bundle does not exist: " + asset_->assetId;
  return "Error loading asset <" + assetName + "> of type <" + TypeName(asset_->typeT) +
         ">\n(although AssetBundle <" + (asset_->url.empty() ? bundleName : asset_->url) +
         "> loaded successfully)";
}
