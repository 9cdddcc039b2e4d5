/*
 * Serves one asset request by asking its possible places one after another until one gives data.
 * StartLoad derives the order from the request's location and preference, Ask runs the loader for
 * one place, and the loaders write data or an error into a shared Answer. Web, local and streaming
 * files go through LoadUrl, where loads of the same url share one HttpRequest through the
 * downloads of Resources2; resources and assets found in bundles go through LoadEmbed. The request
 * gets the first data found, or the last place's error when none gave any.
 */
#include "catalogue/assets/r2_asset_updater.h"

#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "base/net/www.h"
#include "catalogue/assets/bundles/r2_asset_bundle_loader.h"
#include "catalogue/assets/resources2.h"
#include "engine/files/files.h"
#include "engine/object/type_name.h"

using quillet::WebRequest::WWW;
using quillet::WebRequest::WWWType;

namespace {

// What a download of that kind becomes; none for kinds that don't come over the web.
std::optional<WWWType> WebType(const std::type_info& type) {
  if (type == typeid(std::string)) return WWWType::Bytes;
  if (type == typeid(Texture)) return WWWType::Texture;
  if (type == typeid(AudioClip)) return WWWType::AudioClip;
  return std::nullopt;
}

R2_Data DataOf(const WWW& www, const std::type_info& type) {
  switch (www.type()) {
    case WWWType::Texture: return {&type, {}, www.texture()};
    case WWWType::AudioClip: return {&type, {}, www.GetAudioClip()};
    // The text points into the request's body and shares ownership of the request, so nothing is
    // copied and the body lives as long as the text.
    default: return {&type, {www.webRequest(), &www.webRequest()->body()}, {}};
  }
}

R2_LogLocation LogLocation(R2_AssetLocation place) {
  switch (place) {
    case R2_AssetLocation::Resources: return R2_LogLocation::Resources;
    case R2_AssetLocation::StreamingAssets: return R2_LogLocation::StreamingAssets;
    case R2_AssetLocation::Local: return R2_LogLocation::Local;
    case R2_AssetLocation::AssetBundle: return R2_LogLocation::AssetBundle;
    default: return R2_LogLocation::Web;
  }
}

struct MissingPath {
  bool isLogged = false;
};

std::string WithoutExtension(const std::string& path) {
  // A point before the last slash belongs to a folder: ui.v2/button stays, ui/button.png becomes
  // ui/button.
  const size_t point = path.rfind('.'), slash = path.rfind('/');
  return point == path.npos || (slash != path.npos && point < slash) ? path : path.substr(0, point);
}

}  // namespace

// ---- The order of the places

Routine R2_AssetUpdater::StartLoad(std::shared_ptr<R2_AssetUpdater> /*self*/) {
  // The self parameter lives in the coroutine's frame and keeps this object alive across the
  // waits.
  const R2_AssetLocation from = asset->location;
  const bool isLocal = Has(from, R2_AssetLocation::Local), isWeb = Has(from, R2_AssetLocation::Web);
  const bool prefersWeb = isWeb && !(isLocal && asset->preferLocalContent);
  R2_AssetLocation embedded = R2_AssetLocation::Unknown;
  for (const R2_AssetLocation place : {R2_AssetLocation::StreamingAssets, R2_AssetLocation::Resources}) {
    if (Has(from, place)) embedded = place;
  }
  // WebCache gives Local, Web, or Web, Local when the web is preferred; Updatable_Resources gives
  // Local, Resources, Web, or Web, Local, Resources.
  std::vector<R2_AssetLocation> places;
  if (prefersWeb) places.push_back(R2_AssetLocation::Web);
  if (isLocal) places.push_back(R2_AssetLocation::Local);
  if (embedded != R2_AssetLocation::Unknown) places.push_back(embedded);
  if (isWeb && !prefersWeb) places.push_back(R2_AssetLocation::Web);
  if (from == R2_AssetLocation::AssetBundle) places = {from};

  const auto answer = std::make_shared<Answer>();
  asset->TriggerOnStart();
  for (const R2_AssetLocation place : places) {
    *answer = {};
    co_await Ask(place, answer, true);
    if (!answer->data) continue;
    // After a shipped copy has been delivered the web may still be asked, with tells false: the
    // finished request's url, log and progress stay as they are, and LoadUrl keeps the download
    // for the next Local.
    asset->TriggerOnComplete(answer->data);
    // The player has the copy that came with the game; the next time there is a newer one.
    if (place == embedded && isWeb && !prefersWeb) co_await Ask(R2_AssetLocation::Web, answer, false);
    break;
  }
  if (!asset->IsDone()) asset->TriggerOnError(answer->error);
  ended = true;
}

bool R2_AssetUpdater::NeedsWeb() const {
  const R2_AssetLocation from = asset->location;
  if (from == R2_AssetLocation::AssetBundle) return !R2_AssetBundleLoader::IsOnDevice(asset);
  const bool isOfDevice = Resources2::IsAbsoluteURL(asset->assetId) && !asset->assetId.starts_with("http");
  if (!Has(from, R2_AssetLocation::Web) || isOfDevice) return false;
  if (!Has(from, R2_AssetLocation::Local) || !asset->preferLocalContent) return true;
  // A shipped copy can be delivered without the web, so only a request without one depends on the
  // local file.
  const bool isShipped =
      Has(from, R2_AssetLocation::Resources) || Has(from, R2_AssetLocation::StreamingAssets);
  return !isShipped && !FileExists(LocalPath());
}

// An exception becomes the place's error, so that StartLoad goes on to the next place.
Routine R2_AssetUpdater::Ask(R2_AssetLocation place, std::shared_ptr<Answer> answer, bool tells) {
  if (asset->log && tells) asset->log->location = LogLocation(place);
  try {
    switch (place) {
      case R2_AssetLocation::Local: co_await LoadLocal(answer); break;
      case R2_AssetLocation::Resources: co_await LoadEmbed(WithoutExtension(asset->assetId), answer); break;
      case R2_AssetLocation::StreamingAssets:
        co_await LoadUrl("jar:" + asset->assetId, false, tells, answer);
        break;
      case R2_AssetLocation::AssetBundle: co_await LoadAssetBundle(answer); break;
      default:
        // Web results are kept only for locations with a Local part: WebCache, 36, contains 32;
        // plain Web, 4, doesn't.
        co_await LoadUrl(FullUrl(&R2_CustomURL::webPath), Has(asset->location, R2_AssetLocation::Local),
                         tells, answer);
    }
  } catch (const std::exception& error) {
    answer->error = error.what();
  }
}

// ---- Addresses

std::string R2_AssetUpdater::FullUrl(std::string R2_CustomURL::*base) const {
  if (Resources2::IsAbsoluteURL(asset->assetId)) return asset->assetId;
  std::string path = asset->customURL ? (*asset->customURL).*base : "";
  if (path.empty()) path = Resources2::Api()->config().urlConfig.*base;
  if (path.empty() && !std::exchange(PerRun<MissingPath>().isLogged, true)) {
    LogWarning(
        "Default Web path not configured, you wont' be able to load resources from the web using "
        "relative links");
  }
  return path + asset->assetId;
}

// Where the copy of an earlier download lies, or may lie.
std::string R2_AssetUpdater::LocalPath() const {
  const std::string url = FullUrl(&R2_CustomURL::webPath);
  const std::string path = FileUtilities::GetWritablePath(KeptDownloads::NameOf(url));
  // The older name is tried only when the new file is missing, and its path is returned unchecked;
  // callers test FileExists.
  const std::string older = FileExists(path) ? "" : OlderFile();
  return older.empty() ? path : FileUtilities::GetWritablePath(older);
}

// In which earlier versions kept it, "" for an address that leads elsewhere.
std::string R2_AssetUpdater::OlderFile() const {
  const std::string& id = asset->assetId;
  const size_t scheme = id.find("://");
  const bool isRelative = scheme == id.npos;
  if (!isRelative && !id.starts_with("http")) return "";
  std::string base = asset->customURL ? asset->customURL->localPath : "";
  if (base.empty()) base = Resources2::Api()->config().urlConfig.localPath;
  // For https the mark stands at 5 and the rest begins at 8, so scheme and rest become folders; an
  // address with a query gets one name under queries/ instead.
  const std::string path = isRelative ? UnescapeUrl(id)
                           : id.find('?') != id.npos
                               ? "queries/" + FileUtilities::WebName(id)
                               : UnescapeUrl(id.substr(0, scheme) + "/" + id.substr(scheme + 3));
  const bool isOfTheGame = isRelative && !FileUtilities::OutsideName(path.substr(path.rfind('/') + 1));
  // The unescaped path is tested, since an escape such as %00 shows only then.
  return isOfTheGame || LeadsOut(path) || path.find('\0') != path.npos ? "" : base + path;
}

// ---- The places

Routine R2_AssetUpdater::LoadLocal(std::shared_ptr<Answer> answer) {
  const std::string path = LocalPath();
  if (!FileExists(path)) {
    answer->error = " File not found !\n" + path + "\n" + asset->ToString();
  } else {
    co_await LoadUrl("file://" + path, false, true, answer);
  }
}

Routine R2_AssetUpdater::LoadUrl(std::string url, bool keeps, bool tells, std::shared_ptr<Answer> answer) {
  if (tells) asset->url = url;
  if (asset->log && tells) asset->log->url = url;
  const std::optional<WWWType> type = WebType(asset->typeT);
  if (!type) {
    answer->error = "Unsupported load type <" + TypeName(asset->typeT) + "> \n" + url;
    co_return;
  }
  auto& downloads = Resources2::Api()->downloads;
  // The map holds weak pointers: loads of one url share a request while somebody waits for it, and
  // a dead entry is simply replaced.
  std::shared_ptr<HttpRequest> request = downloads[url].lock();
  if (!request) downloads[url] = request = SendHttp({.url = url});
  const WWW www(request, *type);
  while (!www.isDone()) {
    const float progress = www.progress();
    // The total is estimated: 300 bytes at 0.25 make 1200. At zero there is nothing to divide by.
    if (tells && progress > 0)
      asset->TriggerProgress(www.bytesDownloaded(), uint64_t(double(www.bytesDownloaded()) / progress));
    co_await NextFrame();
  }
  downloads.erase(url);
  answer->error = www.error();
  if (!answer->error.empty()) co_return;
  // IsThere holds for every text, so a page has to be caught here.
  if (*type == WWWType::Bytes && KeptDownloads::IsPage(request->body())) {
    answer->error = "A web page came instead of " + url;  // or was kept by an earlier version
    co_return;
  }
  R2_Data data = DataOf(www, asset->typeT);
  if (!data.IsThere()) {
    answer->error = "Loaded is null (might because type mismatched)! " + TypeName(asset->typeT);
    co_return;
  }
  // The data is handed over before a copy is kept; the background task holds the request so that
  // its body outlives this routine.
  answer->data = std::make_shared<R2_Data>(std::move(data));
  // The game's own files need no second copy.
  if (keeps && url.starts_with("http"))
    RunInBackground([url, request] { KeptDownloads::Keep(url, request->body()); });
}

Routine R2_AssetUpdater::LoadEmbed(std::string path, std::shared_ptr<Answer> answer) {
  // Empty until the callback came, then a Ref that may be null; shared, so a late callback still
  // finds it.
  const auto loaded = std::make_shared<std::optional<Ref<Asset>>>();
  asset->LoadFromGame(path, [loaded](Ref<Asset> asset) { *loaded = asset; });
  const auto isLoaded = [loaded] { return loaded->has_value(); };
  co_await Until(isLoaded);
  R2_Data data{&asset->typeT, {}, **loaded};
  // IsThere would be true for a missing text, so the asset itself is checked.
  if (!data.asset) {
    answer->error =
        "Resource <" + path + "> does not exist or not of requested type <" + TypeName(asset->typeT) + ">";
    co_return;
  }
  // R2_TypedAsset loads a std::string as a TextAsset, which makes the cast valid.
  if (asset->typeT == typeid(std::string))
    data.text = std::make_shared<std::string>(static_cast<TextAsset&>(*data.asset).text);
  answer->data = std::make_shared<R2_Data>(std::move(data));
}

Routine R2_AssetUpdater::LoadAssetBundle(std::shared_ptr<Answer> answer) {
  const auto found = std::make_shared<R2_AssetBundleLoader>(asset);
  co_await found->Load(found);
  answer->error = found->error;
  if (!answer->error.empty()) co_return;
  if (asset->typeT == typeid(AssetBundle)) {
    // A request for the bundle itself gets an object even when the loader made none.
    if (!found->bundle) found->bundle = AssetBundle::Make(found->bundleName, found->bundleName);
    answer->data = std::make_shared<R2_Data>(R2_Data{&asset->typeT, {}, found->bundle});
    co_return;
  }
  co_await LoadEmbed(found->path, answer);
  if (!answer->data) answer->error = found->MissingAsset();
}
