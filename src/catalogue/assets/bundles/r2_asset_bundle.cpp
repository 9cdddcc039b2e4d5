/*
 * Brings one bundle from its archive to a folder of loose files and adds that folder to the places
 * where resources are found. The nearest source wins: a folder that an earlier run unpacked, then
 * the archive kept in the player's folder, then the web. Start tries the first and Load the other
 * two; both end in Open or GiveUp. The hash from the list names folder and archive and is what the
 * bytes are checked against.
 */
#include "catalogue/assets/bundles/r2_asset_bundle.h"

#include <cstdio>

#include "analytics/analytics_helper.h"
#include "catalogue/assets/resources2.h"
#include "engine/data/compress.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"

namespace {

struct CurrentMode {
  BundleMode mode = BundleMode::UNC_ENCRYPT_RECOMPRESS;
};

// Archives that come later than anybody waits. They are kept for who asks next.
struct LateBundles {
  // A hash stands here from the moment its loader gives up waiting until the download ends.
  // Meanwhile no second request for it is sent.
  std::unordered_set<std::string> hashes;
};

constexpr const char* kFileList = "/.files";  // of an opened bundle: a size and a path a line

// A path inside the bundle.
bool IsInside(std::string_view path) {
  if (path.empty() || path.find_first_of(std::string_view("\\\0", 2)) != path.npos) return false;
  const std::vector<std::string> names = Split(path, '/');
  // This refuses "../x", which would leave the folder, and also ".files", which would take the
  // place of the list written below.
  return std::ranges::none_of(names, [](const std::string& name) { return name.empty() || name[0] == '.'; });
}

// The system may have cleared a part of it.
bool IsWhole(const std::string& folder) {
  const std::optional<std::string> list = ReadFile(folder + kFileList);
  if (!list) return false;
  const std::vector<std::string> lines = Split(*list, '\n');
  return std::ranges::all_of(lines, [&](const std::string& line) {
    // The first blank ends the size, so a path may have blanks itself: "120 icons/a b.png" asks
    // for 120 bytes in "icons/a b.png". A line without a blank makes the folder count as broken.
    const size_t blank = line.find(' ');
    return line.empty() || (blank != line.npos && FileSize(folder + "/" + line.substr(blank + 1)) ==
                                                      ParseInt(line.substr(0, blank)));
  });
}

// Whole or not at all.
bool UnpackInto(const std::string& folder, std::string_view archive) {
  const std::optional<std::vector<ZipEntry>> files = UnpackZip(archive, kLargestBundle);
  if (!files || !std::ranges::all_of(*files, [](const ZipEntry& file) { return IsInside(file.name); }))
    return false;
  // Everything is written beside the folder and renamed at the end, so a run that stops midway
  // leaves nothing that looks whole. What such a run left behind goes first.
  const std::string part = folder + ".part";
  DeleteFolder(part);
  std::string list;
  bool isWritten = true;
  for (const ZipEntry& file : *files) {
    isWritten = isWritten && WriteFile(part + "/" + file.name, file.bytes);
    list += std::to_string(file.bytes.size()) + " " + file.name + "\n";
  }
  // The old folder must go before the rename, which fails on one that still has files. The first
  // failure skips the steps after it.
  isWritten = isWritten && WriteFile(part + kFileList, list) && DeleteFolder(folder) &&
              !std::rename(part.c_str(), folder.c_str());
  if (!isWritten) DeleteFolder(part);
  return isWritten;
}

// Unpacks a masked archive if it is the one that the list means.
bool OpenArchive(std::string archive, const std::string& name, const std::string& hash, BundleMode mode,
                 const std::string& folder) {
  // Crypt changes the bytes in place. `archive` is a copy, so the caller still has the masked
  // bytes to keep. The hash is that of the unmasked archive and can't be compared earlier.
  if (Has(mode, MODE_ENCRYPT)) Resources2::Crypt(archive, name);
  return BundleHash(archive) == hash && UnpackInto(folder, archive);
}

}  // namespace

AssetBundle& AssetBundle::Make(std::string_view name, std::string_view folder) {
  auto bundle = std::make_unique<AssetBundle>();
  bundle->name = name;
  bundle->folder = folder;
  return KeepAsset(std::move(bundle));
}

// ---- Names

BundleMode R2_AssetBundle::mode() {
  return PerRun<CurrentMode>().mode;
}

void R2_AssetBundle::SetMode(Mode mode) {
  if (!IsPlaying()) return;
  if (int(mode) == 0)
    return LogWarning("Invalid mode: " + std::to_string(int(R2_AssetBundle::mode())) + " --> 0");
  PerRun<CurrentMode>().mode = mode;
}

std::string R2_AssetBundle::GetBundleURL(std::string_view basePath, std::string_view name,
                                         std::string_view suffix) {
  return std::string(basePath) + PublishedPath(mode(), name) + std::string(suffix);
}

const char* R2_AssetBundle::GetCacheExtension(Mode mode) {
  // Being packed once more doesn't count, since Unpublish undoes that before an archive is kept:
  // 25 & 8 gives ".c", 17 & 8 gives nothing.
  return Has(mode, MODE_ENCRYPT) ? ".c" : "";
}

std::string R2_AssetBundle::GetBundleCachePath(std::string_view hash) {
  return PersistentFolder() + "/" + std::string(hash) + GetCacheExtension(mode());
}

bool R2_AssetBundle::HasCache(std::string_view hash) {
  return FileExists(GetBundleCachePath(hash));
}

std::string R2_AssetBundle::OpenFolder(std::string_view hash) {
  return CacheFolder() + "/bundles/" + std::string(hash);
}

// ---- Life

R2_AssetBundle::R2_AssetBundle(const ListedBundle& listed, const std::vector<ListedBundle>& needed,
                               const std::string& basePath, float silence)
    : bundleName(listed.name),
      bundleURL(GetBundleURL(basePath, listed.name, "?h=" + listed.hash)),
      bundleCacheFileName(listed.hash),
      basePath_(basePath),
      sees_{{listed.name, OpenFolder(listed.hash)}},
      silence_(silence) {
  for (const ListedBundle& bundle : needed) sees_.push_back({bundle.name, OpenFolder(bundle.hash)});
}

void R2_AssetBundle::Start() {
  R2_Loader::Start();
  if (IsWhole(sees_.front().folder)) return Open();  // by an earlier run
  // The routine holds this pointer, so the object lives until Load ends, even if nobody waits for
  // it any more.
  const auto self = std::static_pointer_cast<R2_AssetBundle>(shared_from_this());
  Resources2::Api()->StartRoutine(Load(self));
}

Routine R2_AssetBundle::Load(std::shared_ptr<R2_AssetBundle> self) {
  const std::string folder = OpenFolder(bundleCacheFileName), file = GetBundleCachePath(bundleCacheFileName);
  // This runs in the background, so it takes copies and touches neither this object nor the mode
  // of the run.
  const auto openKept = [folder, file, name = bundleName, hash = bundleCacheFileName, mode = mode()] {
    const std::optional<std::string> kept = ReadFile(file);
    if (!kept) return false;
    const bool isOpen = OpenArchive(*kept, name, hash, mode, folder);
    if (!isOpen) DeleteFile(file);  // damaged: it is fetched again
    return isOpen;
  };
  if (co_await InBackground(openKept)) {
    Open();
    co_return;
  }

  std::unordered_set<std::string>& late = PerRun<LateBundles>().hashes;
  if (silence_ <= 0 || basePath_.empty() || late.contains(bundleCacheFileName)) {
    GiveUp("No answer from the server for \n" + bundleURL);
    co_return;
  }
  const std::shared_ptr<HttpRequest> request = SendHttp({.url = bundleURL, .maxBytes = kLargestBundle});
  int64_t received = 0;
  double lastMove = Time().GameTime();
  while (!request->IsDone()) {
    if (request->BytesReceived() > received) {
      received = request->BytesReceived();
      lastMove = Time().GameTime();
    }
    // Time counts from the last byte that came, not from the start: with a silence of 10, a
    // download may take a minute if something arrives every 9 seconds. After giving up the loop
    // goes on, so that the archive can still be kept.
    if (!IsDone() && Time().GameTime() - lastMove >= silence_) {
      late.insert(bundleCacheFileName);
      GiveUp("No answer in time for \n" + bundleURL);
    }
    if (!IsDone()) {
      progress = request->Progress();
      onProgress(progress);
    }
    co_await NextFrame();
  }
  if (request->error() != HttpError::None) {
    late.erase(bundleCacheFileName);
    GiveUp(request->errorText());
    co_return;
  }
  if (Has(mode(), MODE_RECOMPRESS)) co_await Until(Resources2::TakesUnpackingTurn);
  // What a lambda captures is const, but through the pointer the body can still be moved out
  // instead of copied.
  const auto came = std::make_shared<std::string>(request->TakeBody());
  const auto keep = [came, folder, file, name = bundleName, hash = bundleCacheFileName, mode = mode()] {
    const std::optional<std::string> archive = Unpublish(std::move(*came), mode);
    if (!archive || !OpenArchive(*archive, name, hash, mode, folder)) return false;
    // Written after it has opened, so bytes that fail the check don't get into the player's
    // folder.
    WriteFile(file, *archive);
    return true;
  };
  const bool isKept = co_await InBackground(keep);
  late.erase(bundleCacheFileName);
  if (isKept) {
    // Where the wait was given up, the error has been told already; the archive just stays on the
    // device.
    if (!IsDone()) Open();
    co_return;
  }
  Orvane::Utils::AnalyticsHelper::Instance().LogDevError("ab_decompress_error:" +
                                                         bundleURL.substr(basePath_.size()));
  GiveUp("Can not decompress: " + bundleURL);
}

void R2_AssetBundle::GiveUp(std::string reason) {
  if (IsDone()) return;
  error = std::move(reason);
  EndRoutine();
}

void R2_AssetBundle::Open() {
  const std::string& folder = sees_.front().folder;
  // The search gets its own copy of the list and doesn't depend on this loader living on.
  AddResourceFolder(folder,
                    [bundles = sees_](std::string_view path, std::span<const std::string_view> extensions) {
                      return Find(bundles, path, extensions);
                    });
  dataT = AssetBundle::Make(bundleName, folder);
  progress = 1;
  EndRoutine();
}

// The first of these bundles that has something of that name. "themes/MOURAVEL" is also the file MOURAVEL in
// the bundle "themes/MOURAVEL".
std::string R2_AssetBundle::Find(const std::vector<Sight>& bundles, std::string_view path,
                                 std::span<const std::string_view> extensions) {
  for (const Sight& bundle : bundles) {
    if (path.size() < bundle.name.size() ||
        !EqualsIgnoreCase(path.substr(0, bundle.name.size()), bundle.name))
      continue;
    // With the bundle "themes/default", the path "themes/default/icons/a" leaves "/icons/a",
    // "themes/default" leaves nothing and means the file "default", and "themes/default2" leaves
    // "2" and is passed over.
    std::string_view inside = path.substr(bundle.name.size());
    if (inside.empty()) {
      inside = path.substr(path.rfind('/') + 1);
    } else if (inside.starts_with('/')) {
      inside.remove_prefix(1);
    } else {
      continue;
    }
    std::string found = bundle.folder + "/" + std::string(inside);
    if (!ResourceFile(found, extensions).empty()) return found;
  }
  return "";
}
