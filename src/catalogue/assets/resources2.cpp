/*
 * Takes asset requests and loads a limited number at a time. Ask puts a request in pending_;
 * CheckQueue moves it to queue_ once it may start, and OnFrame hands the first ones of each kind
 * to an updater in loading_. Requests with a key that is already loading wait beside the queue,
 * and CheckLoadingList answers them when that load is done. Successful loads with a key stay in
 * finished_, from where later requests are answered without loading.
 */
#include "catalogue/assets/resources2.h"

#include "base/preference_keys.h"
#include "catalogue/assets/bundles/r2_asset_bundle_loader.h"
#include "catalogue/assets/r2_asset_updater.h"
#include "catalogue/assets/r2_group.h"
#include "catalogue/assets/r2_routines.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/object/type_name.h"
#include "engine/time/clock.h"

DESCRIBE(R2_CustomURL) {
  field("localPath", &R2_CustomURL::localPath);
  field("webPath", &R2_CustomURL::webPath);
  field("assetBundlePath", &R2_CustomURL::assetBundlePath);
}
DESCRIBE(R2_Config) {
  field("maxLoaders", &R2_Config::maxLoaders);
  field("manifestTimeOut", &R2_Config::manifestTimeOut);
  field("urlConfig", &R2_Config::urlConfig);
}
DESCRIBE(Resource2Config) {
  field("Config", &Resource2Config::Config);
}

namespace {

constexpr int kLoadersWithoutLimit = 10;  // new ones in each frame
constexpr size_t kKeptLogs = 200;

struct Api {
  Ref<Resources2> resources;
};

void EndWithSlash(std::string& url) {
  std::replace(url.begin(), url.end(), '\\', '/');
  if (!url.empty() && !url.ends_with('/')) url += '/';
}

void FillUrls(R2_CustomURL& urls) {
  if (urls.webPath.empty()) urls.webPath = Setting("webAssetsUrl");
  if (urls.assetBundlePath.empty()) urls.assetBundlePath = Setting("assetBundleUrl");
  if (!preferences().Has(PreferenceKey::kUsualBundles)) {
    // Stored only while there is none, and before the testers' address is put in, so that one
    // isn't remembered as the usual address.
    preferences().SetText(PreferenceKey::kUsualBundles, urls.assetBundlePath);
    preferences().Save();
  }
  const std::string test = preferences().GetText(PreferenceKey::kTestBundles);
  if (!Trim(test).empty()) urls.assetBundlePath = test;
}

}  // namespace

void Resource2Config::OnCreated() {
  if (const Ref<Resources2> api = Resources2::Api()) api->SetConfig(Config, true);
}

Ref<Resources2> Resources2::Api() {
  Ref<Resources2>& api = PerRun<::Api>().resources;
  if (!api && IsPlaying()) {
    SceneObject& host = SceneObject::Make("~Resources2");
    KeepAcrossScenes(host);
    api = host.Add<Resources2>();
  }
  return api;
}

void Resources2::OnCreated() {
  Ref<Resources2>& api = PerRun<::Api>().resources;
  // One instance serves the whole run: a second one removes its own object and leaves the first
  // one's settings and queues as they are.
  if (api && api != this) return Destroy(object());
  api = this;
  SetConfig({}, true);
}

void Resources2::SetConfig(const R2_Config& config, bool applyUrls) {
  config_.maxLoaders = config.maxLoaders;
  config_.manifestTimeOut = config.manifestTimeOut;
  if (!applyUrls) return;
  config_.urlConfig = config.urlConfig;
  // Comes before the slashes are added, since the addresses from settings and preferences need
  // them too. An empty address stays empty.
  FillUrls(config_.urlConfig);
  for (std::string* url :
       {&config_.urlConfig.localPath, &config_.urlConfig.webPath, &config_.urlConfig.assetBundlePath}) {
    EndWithSlash(*url);
  }
}

bool Resources2::IsAbsoluteURL(std::string_view text) {
  return text.starts_with("file://") || text.starts_with("http://") || text.starts_with("https://") ||
         text.starts_with("jar:");
}

void Resources2::Ask(std::shared_ptr<R2_Asset> asset) {
  if (asset->assetId.empty()) return LogWarning("id to load should not be null or empty !");
  const Ref<Resources2> api = Api();
  if (!api) return;
  asset->log = std::make_shared<R2_Log>();
  asset->log->id = asset->assetId;
  asset->log->typeT = TypeName(asset->typeT);
  asset->log->createTime = Time().RealTime();
  api->logs_.push_back(asset->log);
  if (api->logs_.size() > kKeptLogs) api->logs_.pop_front();
  R2_Group::Add(asset);
  // Nothing is started yet: the caller gets the handle only after this and then sets key, priority
  // and callbacks, which CheckQueue reads in a later step. A request that returned above joins no
  // group either, so no group waits for it.
  api->pending_.push_back(std::move(asset));
}

// ---- Requests with one key

std::shared_ptr<R2_Asset> Resources2::GetAsset(const std::string& globalId) const {
  const auto found = finished_.find(globalId);
  // What it brought may have been destroyed to free memory.
  return found != finished_.end() && found->second->loadedData()->IsThere() ? found->second : nullptr;
}

Resources2::R2_GlobalId Resources2::ValidateGlobalId(const R2_Asset& asset) const {
  if (asset.globalId.empty()) return R2_GlobalId::None;
  const std::shared_ptr<R2_Asset> held = GetAsset(asset.globalId);
  if (!held) return R2_GlobalId::NotFound;
  if (held->typeT == asset.typeT && held->assetId == asset.assetId) return R2_GlobalId::Valid;
  LogWarning("Duplicated globalId <" + asset.globalId + "> found with \n" + TypeName(held->typeT) +
             " url=" + held->assetId + "\n" + TypeName(asset.typeT) + " url=" + asset.assetId);
  // The key belongs to another asset or type. The request still loads, but on its own: its result
  // isn't kept under the key.
  return R2_GlobalId::Invalid;
}

// Gives copy the outcome of source as if it had loaded itself. source must be done, because
// whatever isn't complete is passed on as an error.
void Resources2::BridgeLoad(R2_Asset& copy, const R2_Asset& source) {
  copy.validated = true;
  copy.url = source.url;
  copy.TriggerOnStart();
  if (source.isComplete()) {
    copy.TriggerOnComplete(source.loadedData());
  } else {
    copy.TriggerOnError(source.error());
  }
}

void Resources2::ClearGlobalList() {
  finished_.clear();
  // waiting_ stays, so loads under way still answer those who wait for them. A request for the
  // same key after this starts a load of its own.
  loadingGlobalIds_.clear();
}

// ---- Each frame

bool Resources2::TakesUnpackingTurn() {
  return std::exchange(Api()->canDecompress_, false);
}

void Resources2::OnFrame() {
  canDecompress_ = true;
  R2_Routines::R2_Routine::StepAll();
  // Before places are counted below, so that those of ended loads can be filled in the same frame.
  CheckLoadingList();
  R2_Group::StepAll();
  CheckQueue();
  // What lies on the device doesn't wait for a slow server, and a song's theme doesn't wait for pictures.
  enum class From { Device, Bundles, Web };
  const auto placeOf = [](const auto& asset) {
    if (!asset->needsWeb) return From::Device;
    return asset->location == R2_AssetLocation::AssetBundle ? From::Bundles : From::Web;
  };
  for (const From from : {From::Device, From::Bundles, From::Web}) {
    const auto isOfKind = [&](const auto& asset) { return placeOf(asset) == from; };
    const auto loads = [&](const auto& updater) { return isOfKind(updater->asset); };
    // Each kind has its own places: with maxLoaders 5 and three web loads under way, two more
    // start from the web, whatever the device is doing. Below 1, running loads aren't counted and
    // up to ten of each kind start.
    int free = config_.maxLoaders < 1 ? kLoadersWithoutLimit
                                      : config_.maxLoaders - int(std::ranges::count_if(loading_, loads));
    for (; free > 0; --free) {
      // The queue is sorted, so the first of a kind is the one with the highest priority.
      const auto next = std::ranges::find_if(queue_, isOfKind);
      if (next == queue_.end()) break;
      const auto updater = std::make_shared<R2_AssetUpdater>(*next);
      queue_.erase(next);
      updater->asset->validated = true;
      loading_.push_back(updater);
      StartRoutine(updater->StartLoad(updater));
    }
  }
}

void Resources2::CheckQueue() {
  std::vector<std::shared_ptr<R2_Asset>> ready;
  std::erase_if(pending_, [&](const std::shared_ptr<R2_Asset>& asset) {
    if (asset->canStart && !asset->canStart()) return false;
    if (asset->location == R2_AssetLocation::AssetBundle && !R2_AssetBundleLoader::CanStart(asset))
      return false;
    ready.push_back(asset);
    return true;
  });
  // Callbacks that are called here may ask for more: that waits for the next frame.
  for (const std::shared_ptr<R2_Asset>& asset : ready) {
    constexpr int kForCached = 1000;
    if (asset->location == R2_AssetLocation::AssetBundle && R2_AssetBundleLoader::IsCached(asset))
      asset->priority += kForCached;
    asset->log->priority = asset->priority;
    asset->log->globalId = asset->globalId;
    const R2_GlobalId key = ValidateGlobalId(*asset);
    if (key == R2_GlobalId::Valid) {
      BridgeLoad(*asset, *GetAsset(asset->globalId));
      continue;
    }
    if (key == R2_GlobalId::NotFound) {
      // A new key gets an empty entry, which makes this request the one that loads. Of three
      // requests with one key, the first goes on to the queue and the other two are added to its
      // list, taking no place among the loaders.
      Waiting& waiting = loadingGlobalIds_[asset->globalId];
      if (waiting) {
        waiting->push_back(asset);
        continue;
      }
      waiting = std::make_shared<std::vector<std::shared_ptr<R2_Asset>>>();
      waiting_[asset.get()] = waiting;
    }
    asset->needsWeb = R2_AssetUpdater(asset).NeedsWeb();
    queue_.push_back(asset);
  }
  // Stable, so that requests of equal priority keep the order in which they came.
  std::stable_sort(queue_.begin(), queue_.end(),
                   [](const auto& a, const auto& b) { return a->priority > b->priority; });
}

void Resources2::CheckLoadingList() {
  std::vector<std::shared_ptr<R2_Asset>> done;
  for (const auto& updater : loading_) {
    // A request can be done while its updater goes on to fetch a newer copy. Those who wait are
    // answered now, but the place is held until the updater has ended.
    if (updater->asset->IsDone() && waiting_.contains(updater->asset.get())) done.push_back(updater->asset);
  }
  loading_.remove_if([](const auto& updater) { return updater->ended; });
  for (const std::shared_ptr<R2_Asset>& asset : done) {
    const Waiting waiting = std::move(waiting_.extract(asset.get()).mapped());
    const auto own = loadingGlobalIds_.find(asset->globalId);
    // If the key was forgotten and asked for again, the entry belongs to a newer load and must
    // stay; this load then only answers its own list.
    if (own != loadingGlobalIds_.end() && own->second == waiting) {
      loadingGlobalIds_.erase(own);
      // A failure isn't kept, so the next request with this key loads again. Stored before the
      // waiting ones are called back, so their callbacks already find it with GetAsset.
      if (asset->isComplete()) finished_[asset->globalId] = asset;
    }
    for (const std::shared_ptr<R2_Asset>& copy : *waiting) BridgeLoad(*copy, *asset);
  }
}
