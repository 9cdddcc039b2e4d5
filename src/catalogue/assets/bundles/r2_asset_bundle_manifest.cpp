/*
 * Loads the list of a group's bundles once in a run and hands out the loaders of the bundles on
 * it. Load asks the web within a time limit, OpenNewest picks the best list there is in the
 * background, and that one then holds for the run. Loaders are kept in bundleDict_, so those who
 * need the same bundle share one. A server that misses the limit is noted in askAgain_, which
 * LoadBundle heeds. Lists lie beside the archives in the player's folder and decide which of them
 * stay.
 */
#include "catalogue/assets/bundles/r2_asset_bundle_manifest.h"

#include "catalogue/assets/resources2.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"

namespace {

constexpr double kSilence = 30;  // seconds for which a server that didn't answer isn't asked again

// It stands beside the archives, so no other download may take its name.
[[maybe_unused]] const bool manifestNameReserved =
    (ReserveFileName(R2_Unity::PlatformName), ReserveFileName(std::string(R2_Unity::PlatformName) + ".c"),
     true);

struct Manifests {
  // The address isn't part of the key: the Get that makes the manifest of a group sets it for the
  // run. An entry may be null, left by a Get that wasn't to create one.
  std::unordered_map<std::string, std::shared_ptr<R2_AssetBundleManifest>> byGroup;
};

std::string KeptList(std::string_view manifestName, BundleMode mode) {
  return PersistentFolder() + "/" + std::string(manifestName) + R2_AssetBundle::GetCacheExtension(mode);
}

std::optional<BundleList> ReadMasked(std::optional<std::string> bytes, std::string_view name,
                                     BundleMode mode) {
  if (!bytes) return std::nullopt;
  if (Has(mode, MODE_ENCRYPT)) Resources2::Crypt(*bytes, name);
  return ReadBundleList(*bytes);
}

// What came from the web, if it is a list. One that comes late is for the next start.
std::optional<BundleList> KeepList(std::string came, std::string_view name, BundleMode mode) {
  const std::optional<std::string> masked = Unpublish(std::move(came), mode);
  std::optional<BundleList> list = ReadMasked(masked, name, mode);
  // Written once it has proved to be a list, so damaged bytes don't replace the last good one.
  if (list) WriteFile(KeptList(name, mode), *masked);
  return list;
}

// The game's own bundles need not come again.
void MarkOwn(BundleList& list, const BundleList& own) {
  const auto isSame = [&](const std::string& name) {
    const auto here = list.find(ToLower(name));
    const auto there = own.find(ToLower(name));
    // A needed bundle that isn't listed can't be fetched, so it doesn't stop the others from being
    // the game's own.
    return here == list.end() || (there != own.end() && there->second.hash == here->second.hash);
  };
  // If "a" is the same but needs "b", whose hash differs, then "a" isn't own and both come from
  // the web. The dependencies already include the deeper ones, so one pass in any order is enough.
  for (auto& [name, bundle] : list)
    bundle.isOwn = isSame(name) && std::ranges::all_of(bundle.dependencies, isSame);
}

}  // namespace

std::shared_ptr<R2_AssetBundleManifest> R2_AssetBundleManifest::Get(const std::string& basePath,
                                                                    const std::string& bundleGroup,
                                                                    bool create) {
  std::shared_ptr<R2_AssetBundleManifest>& manifest = PerRun<Manifests>().byGroup[bundleGroup];
  if (!manifest && create) manifest = R2_Routines::R2_Begin<R2_AssetBundleManifest>(basePath, bundleGroup);
  return manifest;
}

// ---- Its way here

void R2_AssetBundleManifest::Start() {
  R2_Loader::Start();
  const auto self = std::static_pointer_cast<R2_AssetBundleManifest>(shared_from_this());
  Resources2::Api()->StartRoutine(Load(self));
}

struct R2_AssetBundleManifest::Opened {
  std::shared_ptr<const BundleList> list;
  bool isDamaged = false;  // what came is no list
};

Routine R2_AssetBundleManifest::Load(std::shared_ptr<R2_AssetBundleManifest> self) {
  const BundleMode mode = R2_AssetBundle::mode();
  std::string url, came;
  if (!basePath.empty()) {
    // The random number varies the address, so that a cache on the way is unlikely to answer with
    // an old list.
    url = R2_AssetBundle::GetBundleURL(basePath, manifestName(),
                                       "?rnd=" + std::to_string(Dice().Range(0, 100000)));
    const double latest = Time().GameTime() + Resources2::Api()->config().manifestTimeOut;
    const std::shared_ptr<HttpRequest> request = SendHttp({.url = url, .maxBytes = kLargestBundle});
    // This limits the whole answer, unlike the silence of a bundle, which begins anew with what
    // arrives.
    const auto isOver = [request, latest] { return request->IsDone() || Time().GameTime() >= latest; };
    co_await Until(isOver);
    if (!request->IsDone()) {
      // Until then new bundle loaders get a silence of 0 and make do with what is on the device.
      askAgain_ = Time().RealTime() + kSilence;
      // A late list is written to the player's folder, but dataT isn't touched: this run keeps the
      // list it has chosen. `self` holds the manifest until the answer comes.
      request->OnDone([self, mode](HttpRequest& late) {
        if (late.error() != HttpError::None) return;
        self->askAgain_ = 0;  // it is only slow
        RunInBackground(
            [name = self->manifestName(), mode, came = late.TakeBody()] { KeepList(came, name, mode); });
      });
    } else if (request->error() == HttpError::None) {
      came = request->TakeBody();
    }
  }
  // `came` is copied, not moved, because the warning below still tells its size.
  const auto open = [name = manifestName(), came, mode, isOnWeb = !basePath.empty()] {
    return OpenNewest(name, came, mode, isOnWeb);
  };
  const Opened opened = co_await InBackground(open);
  if (opened.isDamaged) {
    LogWarning("ManifestError : AssetBundle Manifest should not be null! - " + url +
               " bytes: " + std::to_string(came.size()) + "\n" + url);
  }
  dataT = opened.list;
  // A damaged answer alone is no error; it becomes one when neither the kept list nor the game's
  // can be read.
  if (!dataT) error = "manifestBA should not be null!";
  EndRoutine();
}

R2_AssetBundleManifest::Opened R2_AssetBundleManifest::OpenNewest(std::string_view name, std::string came,
                                                                  BundleMode mode, bool isOnWeb) {
  const std::string kept = KeptList(name, mode), own = ResourceFile("ab/" + std::string(name));
  std::optional<BundleList> list;
  Opened opened;
  if (!came.empty()) {
    list = KeepList(std::move(came), name, mode);
    opened.isDamaged = !list;
    if (list) CleanOldCacheFiles(*list, name, mode);
  }
  if (!list && isOnWeb) list = ReadMasked(ReadFile(kept), name, mode);
  // Read even if a newer list is there, because MarkOwn compares the two. The game's copy has this
  // one mode, whatever the current mode is.
  const std::optional<BundleList> ofGame =
      own.empty() ? std::nullopt : ReadMasked(ReadFile(own), name, BundleMode::UNC_ENCRYPT_RECOMPRESS);
  if (!list) list = ofGame;
  if (!list) return opened;
  // This has to happen before the list is shared, since it is const from then on.
  if (ofGame) MarkOwn(*list, *ofGame);
  opened.list = std::make_shared<BundleList>(std::move(*list));
  return opened;
}

void R2_AssetBundleManifest::CleanOldCacheFiles(const BundleList& list, std::string_view manifestName,
                                                BundleMode mode) {
  std::unordered_set<std::string> listed;
  const auto keep = [&](const BundleList& bundles) {
    for (const auto& [name, bundle] : bundles) listed.insert(bundle.hash);
  };
  keep(list);
  const std::string extension = R2_AssetBundle::GetCacheExtension(mode);
  std::vector<std::string> archives;
  for (const std::string& file : ListFolder(PersistentFolder())) {
    if (!file.ends_with(extension)) continue;
    const std::string name = file.substr(0, file.size() - extension.size());
    if (IsBundleHash(name)) {
      // Only collected for now: a list that still names this archive may come later in the folder.
      archives.push_back(name);
    } else if (name != manifestName && !extension.empty()) {
      // Other groups have their own lists.
      if (const auto other = ReadMasked(ReadFile(PersistentFolder() + "/" + file), name, mode)) keep(*other);
    }
  }
  for (const std::string& hash : archives) {
    if (!listed.contains(ToLower(hash))) DeleteFile(PersistentFolder() + "/" + hash + extension);
  }
  const std::string unpacked = CacheFolder() + "/bundles";
  for (const std::string& name : ListFolder(unpacked)) {
    // Cutting at the dot also finds "<hash>.part", which an interrupted unpacking leaves behind.
    const std::string hash = name.substr(0, name.find('.'));
    if (IsBundleHash(hash) && !listed.contains(hash)) DeleteFolder(unpacked + "/" + name);
  }
}

// ---- Its bundles

bool R2_AssetBundleManifest::IsKnown(std::string_view name) {
  const auto manifest = Get("", "", false);
  return manifest && manifest->Find(name);
}

const ListedBundle* R2_AssetBundleManifest::Find(std::string_view name) const {
  if (!dataT) return nullptr;
  const auto found = dataT->find(ToLower(name));
  return found == dataT->end() ? nullptr : &found->second;
}

std::vector<ListedBundle> R2_AssetBundleManifest::DependenciesOf(const ListedBundle& listed) const {
  std::vector<ListedBundle> needed;
  for (const std::string& name : listed.dependencies) {
    const ListedBundle* const bundle = Find(name);
    // The game's own bundles need no loader, and what isn't listed is passed over in silence.
    if (bundle && !bundle->isOwn) needed.push_back(*bundle);
  }
  return needed;
}

std::shared_ptr<R2_AssetBundle> R2_AssetBundleManifest::LoadBundle(const ListedBundle& listed) {
  std::shared_ptr<R2_AssetBundle>& bundle = bundleDict_[listed.name];
  if (bundle) return bundle;
  const float silence = Time().RealTime() < askAgain_ ? 0 : Resources2::Api()->config().manifestTimeOut;
  const auto made = std::make_shared<R2_AssetBundle>(listed, DependenciesOf(listed), basePath, silence);
  // The entry and the error handler must be in place before the start. A failure erases the entry,
  // and `bundle` then refers to nothing, which is why `made` is used from here on.
  bundle = made;
  made->SetOnError([this, name = listed.name](const std::string& error) {
    LogWarning("Bundle error:: " + name + ":" + error);
    bundleDict_.erase(name);
  });
  made->StartRoutine();
  return made;
}

std::vector<std::shared_ptr<R2_AssetBundle>> R2_AssetBundleManifest::LoadDependencies(
    const ListedBundle& listed) {
  std::vector<std::shared_ptr<R2_AssetBundle>> bundles;
  // All are begun before the caller waits for the first, and a bundle that others need too keeps
  // its one loader.
  for (const ListedBundle& needed : DependenciesOf(listed)) bundles.push_back(LoadBundle(needed));
  return bundles;
}
